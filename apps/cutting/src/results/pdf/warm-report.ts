import { loadPdfClient, loadPreviewModule } from './pdf-chunks.ts'

/** Prepares what the first export needs, while the page is idle. The result cancels that and ends the unused worker. */
export function warmReport(): () => void {
  let cancelled = false
  let releaseWorker: (() => void) | undefined

  async function warm() {
    const { warmPdfWorker } = await loadPdfClient()
    if (cancelled) return
    releaseWorker = warmPdfWorker()
    const { preloadPdfRenderer } = await loadPreviewModule()
    await preloadPdfRenderer()
  }

  // Whatever fails here is made again when it is needed.
  warm().catch(() => {})
  return () => {
    cancelled = true
    releaseWorker?.()
  }
}
