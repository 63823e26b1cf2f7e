import { type RefObject, useCallback, useRef, useState } from 'react'

export type AnalysisTab = 'thermal' | 'moisture' | 'loss' | 'mass'

interface AnalysisView {
  tab: AnalysisTab
  select: (tab: AnalysisTab) => void
  /** Selects the tab and leads the user to the panel. */
  open: (tab: AnalysisTab) => void
  panel: RefObject<HTMLElement | null>
}

/** The scrolling would stop if the focus came at once. */
const FOCUS_DELAY_MS = 80

export function useAnalysisView(): AnalysisView {
  const [tab, select] = useState<AnalysisTab>('thermal')
  const panel = useRef<HTMLElement>(null)
  const open = useCallback((next: AnalysisTab) => {
    select(next)
    requestAnimationFrame(() => {
      const still = matchMedia('(prefers-reduced-motion: reduce)').matches
      panel.current?.scrollIntoView({ behavior: still ? 'instant' : 'smooth', block: 'start' })
      setTimeout(() => panel.current?.focus({ preventScroll: true }), FOCUS_DELAY_MS)
    })
  }, [])
  return { tab, select, open, panel }
}
