import type { EnvelopeInput, EnvelopeResult } from '@marlox/thermal-core'
import type { WoodSpecies } from '../texts/wood-species.ts'
import { reportSheets } from './report-sheets.ts'

export async function renderReportPdf(
  input: EnvelopeInput,
  result: EnvelopeResult,
  woodSpecies?: WoodSpecies,
): Promise<Blob> {
  const [{ default: pdfmake }, { reportFonts }] = await Promise.all([
    import('pdfmake'),
    import('./report-fonts.ts'),
  ])
  pdfmake.addFontContainer(reportFonts)
  return pdfmake.createPdf(reportDocument(reportSheets(input, result, woodSpecies).pages)).getBlob()
}

/** Each sheet fills a page. */
function reportDocument(sheets: string[]): object {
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
