/** A calculator in one frame that fills the window; the calculator reads and writes the page's own address. */
export function CalculatorFrame({ source, title }: { source: string; title: string }) {
  return (
    <main id="main-content" className="qvr-calculator">
      <iframe src={source} title={title} />
    </main>
  )
}
