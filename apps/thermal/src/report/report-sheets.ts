import type { EnvelopeInput, EnvelopeResult } from '@marlox/thermal-core'
import type { WoodSpecies } from '../texts/wood-species.ts'
import { continuationSheets } from './continuation-sheets.ts'
import { detailSheet } from './detail-sheet.ts'
import { mainSheet } from './main-sheet.ts'
import { reportNotes } from './notes.ts'
import { buildReportModel, type ReportModel } from './report-model.ts'
import { PAGE_COUNT_MARK } from './sheet-parts.ts'

/** Every sheet of the report as an SVG document. */
export function reportSheets(
  input: EnvelopeInput,
  result: EnvelopeResult,
  woodSpecies?: WoodSpecies,
): { model: ReportModel; pages: string[] } {
  const model = buildReportModel(input, result, woodSpecies)
  // The sources alone are longer than the place for them on the second sheet: continuation sheets always follow.
  const sheets = [mainSheet(model), detailSheet(model), ...continuationSheets(model, reportNotes(model))]
  return { model, pages: sheets.map(sheet => sheet.replaceAll(PAGE_COUNT_MARK, String(sheets.length))) }
}
