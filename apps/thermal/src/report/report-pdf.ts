import { type PdfDefinition, writePdf } from '@marlox/pdf/writer'
import type { EnvelopeInput, EnvelopeResult } from '@marlox/thermal-core'
import type { WoodSpecies } from '../texts/wood-species.ts'
import { reportSheets } from './report-sheets.ts'

export async function renderReportPdf(
  input: EnvelopeInput,
  result: EnvelopeResult,
  woodSpecies?: WoodSpecies,
): Promise<Blob> {
  const { REPORT_FONTS } = await import('./report-fonts.ts')
  const bytes = await writePdf(reportDocument(reportSheets(input, result, woodSpecies).pages), REPORT_FONTS)
  return new Blob([bytes], { type: 'application/pdf' })
}

/** Each sheet fills a page. */
function reportDocument(sheets: string[]): PdfDefinition {
  return {
    pageSize: 'A4',
    pageOrientation: 'portrait',
    pageMargins: 0,
    compress: true,
    content: sheets.map((svg, index) => ({
      svg,
      width: 594,
      height: 840,
      pageBreak: index < sheets.length - 1 ? 'after' : undefined,
    })),
  }
}
