'use client'

import { useEffect, useRef } from 'react'

/** A calculator in one frame that fills the window; the calculator reads and writes the page's own address. */
export function CalculatorFrame({ source, title }: { source: string; title: string }) {
  const frame = useRef<HTMLIFrameElement>(null)
  useEffect(() => showWholeOnPaper(frame.current!), [])
  return (
    <main id="main-content" className="qvr-calculator">
      <iframe ref={frame} src={source} title={title} />
    </main>
  )
}

/** The width that the calculators are laid out for, and its share that fits on a sheet with its margins. */
const WIDTH = 1250
const SHEET = 0.57

/** Nobody can scroll on paper: while it is printed, the frame is as tall as what it holds. */
function showWholeOnPaper(frame: HTMLIFrameElement): () => void {
  const ending = new AbortController()
  const page = frame.parentElement!
  const unfold = () => {
    frame.style.cssText = `width: ${WIDTH}px; height: 0; transform: scale(${SHEET}); transform-origin: 0 0`
    const height = frame.contentDocument!.documentElement.scrollHeight
    frame.style.height = `${height}px`
    page.style.cssText = `width: ${WIDTH * SHEET}px; height: ${height * SHEET}px; overflow: hidden`
  }
  const fold = () => {
    frame.removeAttribute('style')
    page.removeAttribute('style')
  }
  addEventListener('beforeprint', unfold, ending)
  addEventListener('afterprint', fold, ending)
  return () => ending.abort()
}
