import { writePdf } from '@marlox/pdf/writer'
import type { EnvelopeInput, EnvelopeResult } from '@marlox/thermal-core'
import { downloadFile } from '@marlox/ui'
import { safeFileName } from '@marlox/ventilation-core'
import { wallReport } from './wall-report.ts'

/** Rejects when the writer cannot be loaded or the document cannot be made. */
export async function downloadWallReportPdf(input: EnvelopeInput, result: EnvelopeResult): Promise<void> {
  const bytes = await writePdf(wallReport({ input, result }))
  downloadFile(new Blob([bytes], { type: 'application/pdf' }), `${wallReportFileName(input.name)}.pdf`)
}

function wallReportFileName(name: string): string {
  return safeFileName(name, 'quenvar-thermal')
}
