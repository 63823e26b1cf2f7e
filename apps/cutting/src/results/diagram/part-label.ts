import { type PlacedPart, partCopies } from '@marlox/cutting-core'
import { formatMm } from '../../language/number-formats.ts'

/** The part's label; that of a run begins with the number of its pieces. */
export function runLabel(part: PlacedPart): string {
  return partCopies(part) > 1 ? `${partCopies(part)}× ${part.label}` : part.label
}

/** The text with the length, or the length alone, or nothing: the most that fits into the width. */
export function fitPartLabel(text: string, lengthMm: number, width: number, fontSize = 13): string {
  const length = formatMm(lengthMm)
  const fits = (label: string) => width >= ((label.length * 7.2 + 12) * fontSize) / 13
  return [`${text} · ${length}`, length].find(fits) ?? ''
}
