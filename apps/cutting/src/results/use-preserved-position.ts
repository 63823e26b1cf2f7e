import { type RefObject, useEffect } from 'react'

/** The least height of the panel at which the page can stay scrolled as it is. */
function heightToStay(panel: HTMLElement): number {
  const { top, bottom } = panel.getBoundingClientRect()
  const contentBelow = document.documentElement.scrollHeight - (bottom + window.scrollY)
  return Math.ceil(Math.max(0, window.innerHeight - top - contentBelow))
}

/**
 * A view that shortens the panel would make the page jump. Call the result before such a change: it holds the
 * height that the page needs, and gives it up as the user scrolls away.
 */
export function usePreservedPosition(panel: RefObject<HTMLElement | null>): () => void {
  useEffect(() => {
    const element = panel.current!
    const release = () => {
      const held = Number.parseFloat(element.style.minHeight)
      if (held > 0 && element.checkVisibility())
        element.style.minHeight = `${Math.min(held, heightToStay(element))}px`
    }
    window.addEventListener('scroll', release)
    window.addEventListener('resize', release)
    return () => {
      window.removeEventListener('scroll', release)
      window.removeEventListener('resize', release)
    }
  }, [panel])

  return () => {
    const element = panel.current!
    element.style.minHeight = `${heightToStay(element)}px`
  }
}
