import { printable } from '@marlox/pdf/printable'
import { formatMm } from '../language/number-formats.ts'
import ROBOTO_METRICS from './roboto-metrics.json' with { type: 'json' }

const WIDTHS = new Map(Object.entries(ROBOTO_METRICS.widths))

/** In points, as the writer sets the text without kerning and ligatures. Asking the writer would be far slower. */
export function reportTextWidth(text: string, size: number): number {
  let units = 0
  for (const character of text) units += WIDTHS.get(character) ?? ROBOTO_METRICS.fallback
  return (units * size) / ROBOTO_METRICS.unitsPerEm
}

export function reportMm(lengthMm: number): string {
  return printable(formatMm(lengthMm))
}
