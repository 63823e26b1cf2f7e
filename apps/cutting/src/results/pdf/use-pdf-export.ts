import type { CuttingMaterial } from '@marlox/cutting-core'
import { useCallback, useEffect, useRef, useState } from 'react'
import { currentLanguage } from '../../language/current-language.ts'
import type { CuttingOrder } from '../../model/order.ts'
import { EXPORT_FAILURE, type PdfBundle, type PdfExportProgress } from '../../report/export-messages.ts'
import type { ReportOptions } from '../../report/report-options.ts'
import { loadPdfClient, loadPreviewModule } from './pdf-chunks.ts'

export interface PdfExport {
  loading: boolean
  /** Of the export under way. */
  progress?: PdfExportProgress
  /** The finished export, while its preview is open. */
  bundle?: PdfBundle
  /** Ends quietly when it is cancelled; any other failure is the caller's to show. */
  start(order: CuttingOrder, materials: CuttingMaterial[], options: ReportOptions): Promise<void>
  cancel(): void
  closePreview(): void
}

/** The report tells of the tables that were calculated, which a transfer to the warehouse has changed since. */
function asCalculated(order: CuttingOrder): CuttingOrder {
  const { resultInput: input, resultDraft: draft } = order
  return input && draft ? { ...order, input, draft } : order
}

export function usePdfExport(): PdfExport {
  const [progress, setProgress] = useState<PdfExportProgress>()
  const [bundle, setBundle] = useState<PdfBundle>()
  const running = useRef<AbortController>(undefined)

  const start = useCallback<PdfExport['start']>(async (order, materials, options) => {
    if (running.current) return
    running.current = new AbortController()
    const { signal } = running.current
    const request = { order: asCalculated(order), materials, options, language: currentLanguage() }
    setProgress({ pages: 0, parts: 0, large: false })
    try {
      const { exportPdf } = await loadPdfClient().catch(cause => {
        throw new Error(EXPORT_FAILURE, { cause })
      })
      // A report that cannot be previewed can still be saved: its dialog says so.
      const [finished] = await Promise.all([
        exportPdf(request, setProgress, signal),
        loadPreviewModule().catch(() => {}),
      ])
      if (!signal.aborted) setBundle(finished)
    } catch (error) {
      if (!signal.aborted) throw error
    } finally {
      running.current = undefined
      setProgress(undefined)
    }
  }, [])

  const cancel = useCallback(() => running.current?.abort(), [])
  const closePreview = useCallback(() => setBundle(undefined), [])
  useEffect(() => cancel, [cancel])

  return { loading: progress !== undefined, progress, bundle, start, cancel, closePreview }
}
