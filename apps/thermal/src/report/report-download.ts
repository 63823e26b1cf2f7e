import type { EnvelopeInput, EnvelopeResult } from '@marlox/thermal-core'
import { downloadFile } from '@marlox/ui'
import type { WoodSpecies } from '../texts/wood-species.ts'
import { renderReportPdf } from './report-pdf.ts'
import { renderReportPng } from './report-png.ts'

/** Saves the whole report. */
export async function downloadEnvelopePdf(
  input: EnvelopeInput,
  result: EnvelopeResult,
  woodSpecies?: WoodSpecies,
): Promise<void> {
  downloadFile(await renderReportPdf(input, result, woodSpecies), `${reportFileName(input.name)}.pdf`)
}

/** Saves the first sheet as an image. */
export async function downloadEnvelopePng(
  input: EnvelopeInput,
  result: EnvelopeResult,
  woodSpecies?: WoodSpecies,
): Promise<void> {
  downloadFile(await renderReportPng(input, result, woodSpecies), `${reportFileName(input.name)}.png`)
}

/** The construction's name without the signs that file names may not hold. */
export function reportFileName(constructionName: string): string {
  return constructionName.replace(/[\\/:*?"<>|]+/g, '-').trim() || 'quenvar-thermal'
}
