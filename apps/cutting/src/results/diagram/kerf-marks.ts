import { type CuttingBoard, partCopies } from '@marlox/cutting-core'

/** A saw cut, or the cuts of a run of equal pieces. */
export interface KerfMark {
  startMm: number
  widthMm: number
  copies: number
  /** From one cut of a run to the next. */
  spacingMm: number
  /** From the start of the first cut to the end of the last. */
  spanMm: number
}

export function kerfMarks({ stock: { trimMm, kerfMm }, parts }: CuttingBoard): KerfMark[] {
  const marks: KerfMark[] = []
  // The first cut is part of the trim.
  const trimCutMm = Math.min(trimMm, kerfMm)
  if (trimCutMm > 0) {
    marks.push({
      startMm: trimMm - trimCutMm,
      widthMm: trimCutMm,
      copies: 1,
      spacingMm: 0,
      spanMm: trimCutMm,
    })
  }
  for (const part of parts) {
    const copies = partCopies(part)
    const spacingMm = part.lengthMm + kerfMm
    if (part.cutAfterMm > 0 || (copies > 1 && kerfMm > 0)) {
      marks.push({
        startMm: part.endMm,
        widthMm: copies > 1 ? kerfMm : part.cutAfterMm,
        copies,
        spacingMm,
        spanMm: (copies - 1) * spacingMm + part.cutAfterMm,
      })
    }
  }
  return marks
}
