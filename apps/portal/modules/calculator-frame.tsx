'use client'

import { useEffect, useRef } from 'react'

/** What the calculators are laid out for, in px. A narrower sheet of paper has the browser scale them. */
const PRINT_WIDTH = 1250

/** A calculator in one frame that fills the window; the calculator reads and writes the page's own address. */
export function CalculatorFrame({ source, title }: { source: string; title: string }) {
  const frame = useRef<HTMLIFrameElement>(null)

  // On paper nobody can scroll: the frame becomes as tall as what it holds.
  useEffect(() => {
    const { style } = frame.current!
    const unfold = () => {
      style.width = `${PRINT_WIDTH}px`
      style.height = '0'
      style.height = `${frame.current!.contentDocument!.documentElement.scrollHeight}px`
    }
    const fold = () => {
      style.width = ''
      style.height = ''
    }
    addEventListener('beforeprint', unfold)
    addEventListener('afterprint', fold)
    return () => {
      removeEventListener('beforeprint', unfold)
      removeEventListener('afterprint', fold)
    }
  }, [])

  return (
    <main id="main-content" className="qvr-calculator">
      <iframe ref={frame} src={source} title={title} />
    </main>
  )
}
