import { type CuttingBoard, fromTenths, partCopies, toTenths } from '@marlox/cutting-core'

/** Where a worker marks the cuts of a board, measured from the end of the trim: 0, then each piece's end. */
export function* stepMarks(board: CuttingBoard): Generator<number> {
  yield 0
  const trim = toTenths(board.stock.trimMm)
  const kerf = toTenths(board.stock.kerfMm)
  for (const part of board.parts) {
    const pitch = toTenths(part.lengthMm) + kerf
    const first = toTenths(part.endMm) - trim
    for (let piece = 0; piece < partCopies(part); piece++) yield fromTenths(first + piece * pitch)
  }
}
