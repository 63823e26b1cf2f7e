'use client'

import { useEffect, useRef } from 'react'

interface CalculatorFrameProps {
  source: string
  title: string
  /** Drawn here, so that the page knows when its title has been written. */
  pageTitle: string
}

/** A calculator in one frame that fills the window; the calculator reads and writes the page's own address. */
export function CalculatorFrame({ source, title, pageTitle }: CalculatorFrameProps) {
  const frame = useRef<HTMLIFrameElement>(null)
  useEffect(() => showWholeOnPaper(frame.current!), [])
  useEffect(() => {
    // A calculator that started first has named frame and page in its language; coming alive undid the page's name.
    const given = frame.current!.title
    if (given !== title) document.title = given
  }, [title])
  return (
    <main id="main-content" className="qvr-calculator">
      <title>{pageTitle}</title>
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
    const fitHeight = () => {
      frame.style.height = `${frame.contentDocument!.documentElement.scrollHeight}px`
    }
    fitHeight()
    // A tall window shows more rows of a table than a low one did.
    fitHeight()
    page.style.cssText = `width: ${WIDTH * SHEET}px; height: ${frame.offsetHeight * SHEET}px; overflow: hidden`
  }
  const fold = () => {
    frame.removeAttribute('style')
    page.removeAttribute('style')
  }
  addEventListener('beforeprint', unfold, ending)
  addEventListener('afterprint', fold, ending)
  return () => ending.abort()
}
