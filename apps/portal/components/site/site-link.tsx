'use client'

import { useRouter } from 'next/navigation'
import type { ComponentProps, MouseEvent } from 'react'

/**
 * A link that moves to another portal page without a reload.
 *
 * It follows the address that the element has when it is clicked, because the language is written into it during
 * the click. Next's own link follows the one it was drawn with, and asks for pages before anybody wants them.
 */
export function SiteLink({ href, children, ...attributes }: ComponentProps<'a'> & { href: string }) {
  const router = useRouter()

  function follow(event: MouseEvent<HTMLAnchorElement>) {
    if (event.button !== 0 || event.ctrlKey || event.metaKey || event.shiftKey || event.altKey) return
    event.preventDefault()
    router.push(event.currentTarget.href)
  }

  return (
    <a {...attributes} href={href} onClick={follow}>
      {children}
    </a>
  )
}
