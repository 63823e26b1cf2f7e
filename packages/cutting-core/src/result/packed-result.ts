/*
 * Converts a cutting result between three forms: one entry for each board, one entry for each
 * distinct layout, and a compact form for storage. Packing first merges equal neighbouring pieces
 * into runs, then groups boards whose stock, runs and remnant match. The packed form keeps the
 * original ids, numbers and parts beside each layout, which lets unpacking restore them. The
 * storage form drops those lists and keeps running offsets instead, so its pieces get new
 * identities.
 */
import { toTenths } from '../order/lengths.ts'
import {
  boardCopies,
  partCopies,
  partRunEnd,
  physicalBoards,
  singlePieces,
  summarizeBoards,
} from './boards.ts'
import type { CuttingBoard, CuttingResult, PlacedPart } from './result.ts'

/** Consecutive equal pieces, one kerf apart, become one run. */
function mergePartRuns(board: CuttingBoard): PlacedPart[] {
  const runs: PlacedPart[] = []
  const kerf = toTenths(board.stock.kerfMm)
  for (const part of board.parts) {
    const run = runs.at(-1)
    // With a 3 mm kerf, a 100 mm piece ending at 100 is joined by an equal one starting at 103.
    // The sum is compared in tenths, not in raw millimetres.
    if (
      run &&
      run.partId === part.partId &&
      run.label === part.label &&
      run.lengthMm === part.lengthMm &&
      toTenths(partRunEnd(board, run)) + kerf === toTenths(part.startMm)
    ) {
      run.copies = partCopies(run) + partCopies(part)
      run.cutAfterMm = part.cutAfterMm
    } else {
      // A copy, because later pieces change the run, while the board's own parts are kept in
      // physicalParts.
      runs.push({ ...part })
    }
  }
  return runs
}

/** Stores boards of equal stock and equal cuts once, with the identity of every copy beside it. */
export function packResult(result: CuttingResult): CuttingResult {
  if (result.packing) return result
  const packed = new Map<string, CuttingBoard>()
  for (const board of result.boards) {
    const runs = mergePartRuns(board)
    // Without instanceId, boards that differ only in which pieces they hold share a key.
    const cuts = runs.map(({ instanceId: _, copies = 1, ...run }) => ({ ...run, copies }))
    const key = JSON.stringify([board.stock, cuts, board.remnantMm, board.reusable])
    const first = packed.get(key)
    if (first) {
      first.copies!++
      first.physicalIds!.push(board.id)
      first.physicalNumbers!.push(board.number)
      first.physicalParts!.push(board.parts)
    } else {
      packed.set(key, {
        ...board,
        parts: runs,
        copies: 1,
        physicalIds: [board.id],
        physicalNumbers: [board.number],
        physicalParts: [board.parts],
      })
    }
  }
  return { ...result, packing: 1, boards: [...packed.values()] }
}

/** One board for each physical board, one part for each piece. */
export function unpackResult(result: CuttingResult): CuttingResult {
  const { packing: _, ...unpacked } = result
  const boards = Array.from(physicalBoards(result.boards), board => {
    const { copies: _copies, physicalParts: _parts, partOffsets: _offsets, ...single } = board
    return { ...single, parts: singlePieces(board) }
  })
  return { ...unpacked, boards }
}

/** Renumbers boards and pieces under a stored calculation, so that no list of copies needs to be kept. */
export function packForStorage(result: CuttingResult, calculationId: string): CuttingResult {
  const packed = packResult(result)
  const placed = new Map<string, number>()
  let number = 1
  const boards = packed.boards.map((board, index) => {
    const { physicalIds: _ids, physicalNumbers: _numbers, physicalParts: _parts, ...stored } = board
    const copies = boardCopies(board)
    // Read before this layout's own pieces are added, so the offsets count earlier layouts only.
    // After two boards with two pieces of a part each, the next layout starts at 4.
    const partOffsets = Object.fromEntries(
      board.parts.map(part => [part.partId, placed.get(part.partId) ?? 0]),
    )
    const firstNumber = number
    for (const part of board.parts) {
      placed.set(part.partId, (placed.get(part.partId) ?? 0) + partCopies(part) * copies)
    }
    number += copies
    return { ...stored, id: `${calculationId}:${index + 1}`, number: firstNumber, partOffsets }
  })
  return { ...packed, boards, summary: summarizeBoards(boards) }
}
