'use client'

import { type ReactNode, useLayoutEffect, useRef } from 'react'

/** A row of links that scrolls sideways where it does not fit and keeps the current link in its middle. */
export function ProductNavigation({ active, children }: { active?: string; children: ReactNode }) {
  const bar = useRef<HTMLElement>(null)

  // biome-ignore lint/correctness/useExhaustiveDependencies: another current link is another one to follow
  useLayoutEffect(() => {
    const element = bar.current!
    const link = element.querySelector('a[aria-current="page"]')
    if (!link) return
    const sizes = new ResizeObserver(() => {
      const { left, width } = link.getBoundingClientRect()
      element.scrollLeft += left - element.getBoundingClientRect().left - (element.clientWidth - width) / 2
    })
    sizes.observe(element)
    return () => sizes.disconnect()
  }, [active])

  return (
    <nav ref={bar} className="qvr-product-nav qvr-container" aria-label="Направления Quenvar">
      {children}
    </nav>
  )
}
