import { type CuttingBoard, fromTenths, partCopies, toTenths } from '@marlox/cutting-core'

/**
 * Where a worker marks the cuts of a board, measured from the end of the trim: 0, then each piece's end.
 * `lastOfRun` leaves out all but that many pieces at the end of each run.
 */
export function* stepMarks(board: CuttingBoard, lastOfRun = Number.POSITIVE_INFINITY): Generator<number> {
  yield 0
  const trim = toTenths(board.stock.trimMm)
  const kerf = toTenths(board.stock.kerfMm)
  for (const part of board.parts) {
    const pitch = toTenths(part.lengthMm) + kerf
    const first = toTenths(part.endMm) - trim
    const copies = partCopies(part)
    for (let piece = Math.max(0, copies - lastOfRun); piece < copies; piece++)
      yield fromTenths(first + piece * pitch)
  }
}
