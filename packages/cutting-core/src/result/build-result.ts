import type { CuttingInput, PartInput, ResolvedStock } from '../order/input.ts'
import { fromTenths, toTenths } from '../order/lengths.ts'
import { compareText } from '../order/text-order.ts'
import { summarizeBoards } from './boards.ts'
import type { CuttingBoard, CuttingResult, PlacedPart } from './result.ts'

/** One piece to cut; `size` in tenths of a millimetre. */
export interface CuttingPiece {
  input: PartInput
  instanceId: string
  size: number
}

/** A board being filled; `end` is where its used material ends, in tenths of a millimetre. */
export interface CuttingBin {
  stock: ResolvedStock
  pieces: CuttingPiece[]
  end: number
}

/**
 * The parts in the order in which their pieces lie on a board: the longest first, equal ones by name. So the same
 * pieces are always cut in the same way.
 */
export function inCuttingOrder(parts: PartInput[]): PartInput[] {
  return parts.toSorted((a, b) => b.lengthMm - a.lengthMm || compareText(a.label, b.label))
}

function layoutBoard({ stock, pieces }: CuttingBin, number: number): CuttingBoard {
  const length = toTenths(stock.lengthMm)
  const kerf = toTenths(stock.kerfMm)
  const trim = toTenths(stock.trimMm)
  let cursor = trim
  let kerfLoss = 0
  const parts = pieces.map((piece): PlacedPart => {
    const { id, label, lengthMm, sourceRef } = piece.input
    const start = cursor
    const end = start + piece.size
    const cut = Math.min(kerf, length - end)
    cursor = end + cut
    kerfLoss += cut
    return {
      instanceId: piece.instanceId,
      partId: id,
      label,
      lengthMm,
      startMm: fromTenths(start),
      endMm: fromTenths(end),
      cutAfterMm: fromTenths(cut),
      ...(sourceRef !== undefined && { sourceRef }),
    }
  })
  const remnant = length - cursor
  const reusable = remnant > 0 && remnant >= toTenths(stock.minRemnantMm)
  return {
    id: `board-${number}`,
    number,
    stock: { ...stock },
    parts,
    remnantMm: fromTenths(remnant),
    reusable,
    kerfLossMm: fromTenths(kerfLoss),
    wasteMm: fromTenths(trim + kerfLoss + (reusable ? 0 : remnant)),
  }
}

function layoutBoards(bins: CuttingBin[]): CuttingBoard[] {
  return bins.map((bin, index) => layoutBoard(bin, index + 1))
}

/** The part rows that are not placed in full, with what is missing of them. */
export function unmetParts(input: CuttingInput, placed: Map<string, number>): PartInput[] {
  return input.parts.flatMap(part => {
    const missing = part.quantity - (placed.get(part.id) ?? 0)
    return missing > 0 ? [{ ...part, quantity: missing }] : []
  })
}

/** Boards by material in order of the input, the fullest first. */
export function buildResult(
  input: CuttingInput,
  bins: CuttingBin[],
  run: Pick<CuttingResult, 'quality' | 'stopped' | 'elapsedMs' | 'iterations'>,
): CuttingResult {
  const materialOrder = new Map(input.materials.map((material, index) => [material.id, index]))
  const partOrder = new Map(inCuttingOrder(input.parts).map((part, index) => [part.id, index]))
  const orderOf = (piece: CuttingPiece) => partOrder.get(piece.input.id)!
  const ordered = bins
    .map(bin => ({
      bin: { ...bin, pieces: bin.pieces.toSorted((a, b) => orderOf(a) - orderOf(b)) },
      material: materialOrder.get(bin.stock.materialId) ?? materialOrder.size,
      free: Math.max(0, toTenths(bin.stock.lengthMm) - bin.end - toTenths(bin.stock.kerfMm)),
    }))
    .sort((a, b) => a.material - b.material || a.free - b.free)
  const boards = layoutBoards(ordered.map(({ bin }) => bin))
  const placed = new Map<string, number>()
  for (const { pieces } of bins) {
    for (const { input: part } of pieces) placed.set(part.id, (placed.get(part.id) ?? 0) + 1)
  }
  return {
    schemaVersion: 1,
    engineVersion: '1.0.0',
    boards,
    unmet: unmetParts(input, placed),
    summary: summarizeBoards(boards),
    ...run,
  }
}
