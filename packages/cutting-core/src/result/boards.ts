import { fromTenths, toTenths } from '../order/lengths.ts'
import type { CuttingBoard, CuttingSummary, PlacedPart } from './result.ts'

export function boardCopies(board: CuttingBoard): number {
  return board.copies ?? 1
}

export function partCopies(part: PlacedPart): number {
  return part.copies ?? 1
}

export function boardPieceCount(board: CuttingBoard): number {
  return board.parts.reduce((count, part) => count + partCopies(part), 0)
}

/** Where the last piece of a run ends. */
export function partRunEnd(board: CuttingBoard, part: PlacedPart): number {
  const pitch = toTenths(part.lengthMm) + toTenths(board.stock.kerfMm)
  return fromTenths(toTenths(part.endMm) + (partCopies(part) - 1) * pitch)
}

export function physicalBoardId(board: CuttingBoard, copy: number): string {
  return board.physicalIds?.[copy] ?? (boardCopies(board) === 1 ? board.id : `${board.id}/${copy + 1}`)
}

function physicalParts(board: CuttingBoard, copy: number): PlacedPart[] {
  const own = board.physicalParts?.[copy]
  if (own) return own
  if (!board.partOffsets) return board.parts
  const onBoard = new Map<string, number>()
  for (const { partId, copies = 1 } of board.parts) onBoard.set(partId, (onBoard.get(partId) ?? 0) + copies)
  const next = new Map<string, number>()
  return board.parts.map(part => {
    const { partId } = part
    const instance = next.get(partId) ?? (board.partOffsets![partId] ?? 0) + copy * onBoard.get(partId)! + 1
    next.set(partId, instance + partCopies(part))
    return { ...part, instanceId: `${partId}#${instance}` }
  })
}

/** One copy of a packed board, counted from 0, as a board of its own. */
export function physicalBoard(board: CuttingBoard, copy: number): CuttingBoard {
  const { physicalIds: _ids, physicalNumbers, ...single } = board
  return {
    ...single,
    copies: 1,
    id: physicalBoardId(board, copy),
    number: physicalNumbers?.[copy] ?? board.number + copy,
    parts: physicalParts(board, copy),
  }
}

export function* physicalBoards(boards: Iterable<CuttingBoard>): Generator<CuttingBoard> {
  for (const board of boards) {
    for (let copy = 0; copy < boardCopies(board); copy++) yield physicalBoard(board, copy)
  }
}

export function summarizeBoards(boards: CuttingBoard[]): CuttingSummary {
  let boardCount = 0
  let partCount = 0
  let input = 0
  let partLength = 0
  let newLength = 0
  let offcutPartLength = 0
  let waste = 0
  let reusable = 0
  for (const board of boards) {
    const copies = boardCopies(board)
    const length = copies * toTenths(board.stock.lengthMm)
    const cut =
      board.parts.reduce((sum, part) => sum + toTenths(part.lengthMm) * partCopies(part), 0) * copies
    boardCount += copies
    partCount += copies * boardPieceCount(board)
    input += length
    partLength += cut
    if (board.stock.origin === 'new') newLength += length
    if (board.stock.origin === 'offcut') offcutPartLength += cut
    waste += copies * toTenths(board.wasteMm)
    if (board.reusable) reusable += copies * toTenths(board.remnantMm)
  }
  return {
    boardCount,
    partCount,
    inputLengthMm: fromTenths(input),
    partLengthMm: fromTenths(partLength),
    newLengthMm: fromTenths(newLength),
    offcutPartLengthMm: fromTenths(offcutPartLength),
    wasteMm: fromTenths(waste),
    reusableMm: fromTenths(reusable),
  }
}

/** The single pieces of a run, `pitch` tenths apart, each with the name that `instanceId` gives it. */
function splitRun(
  board: CuttingBoard,
  part: PlacedPart,
  instanceId: (piece: number) => string,
): PlacedPart[] {
  const { copies = 1, ...single } = part
  const kerf = toTenths(board.stock.kerfMm)
  const pitch = toTenths(part.lengthMm) + kerf
  return Array.from({ length: copies }, (_, piece) => ({
    ...single,
    instanceId: instanceId(piece),
    startMm: fromTenths(toTenths(part.startMm) + piece * pitch),
    endMm: fromTenths(toTenths(part.endMm) + piece * pitch),
    cutAfterMm: piece < copies - 1 ? fromTenths(kerf) : part.cutAfterMm,
  }))
}

/** One part record for each piece, numbered on from the run's own instance. */
export function singlePieces(board: CuttingBoard): PlacedPart[] {
  return board.parts.flatMap(part => {
    if (partCopies(part) === 1) return splitRun(board, part, () => part.instanceId)
    const first = Number(part.instanceId.slice(part.instanceId.lastIndexOf('#') + 1))
    const start = part.instanceId.includes('#') && first > 0 ? first : 1
    return splitRun(board, part, piece => `${part.partId}#${start + piece}`)
  })
}

const DRAWABLE_PIECES = 1000

/** Spreads the runs of a board into single pieces for drawing, unless there are too many to draw. */
export function expandPartCopies(board: CuttingBoard): CuttingBoard {
  const hasRuns = board.parts.some(part => partCopies(part) > 1)
  if (!hasRuns || boardPieceCount(board) > DRAWABLE_PIECES) return board
  return {
    ...board,
    parts: board.parts.flatMap(part => splitRun(board, part, piece => `${part.instanceId}/${piece}`)),
  }
}
