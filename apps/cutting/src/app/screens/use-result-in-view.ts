import { useEffect, useRef } from 'react'

const MARGIN_PX = 12

/**
 * The result stands under the form, mostly below the window's edge. When one that the user has asked for arrives,
 * the page scrolls as far as shows it, but never takes the bar with the stop button out of sight.
 */
export function useResultInView(calculationId: string | undefined) {
  const steps = useRef<HTMLDivElement>(null)
  const bar = useRef<HTMLDivElement>(null)
  const expected = useRef(false)

  useEffect(() => {
    const wanted = expected.current && calculationId !== undefined
    expected.current = false
    if (!wanted) return
    const hiddenPx = steps.current!.getBoundingClientRect().bottom + MARGIN_PX - innerHeight
    const top = Math.min(hiddenPx, bar.current!.getBoundingClientRect().top - MARGIN_PX)
    const still = matchMedia('(prefers-reduced-motion: reduce)').matches
    if (top > 0) scrollBy({ top, behavior: still ? 'instant' : 'smooth' })
  }, [calculationId])

  function expectResult() {
    expected.current = true
  }
  return { steps, bar, expectResult }
}
