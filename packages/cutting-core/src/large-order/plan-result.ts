/*
 * Turns a plan of counted patterns into boards with named pieces at exact positions. planToResult
 * splits each entry into groups of identical boards, and layoutPattern lays out one such group,
 * drawing pieces from a cursor per size group. The cursors and the placed map are shared by all
 * boards and moved on by each layout, so the boards have to be laid out one after another.
 * Positions are reckoned in tenths of a millimetre and turned back for the result.
 */
import type { PartInput } from '../order/input.ts'
import { fromTenths, toTenths } from '../order/lengths.ts'
import { summarizeBoards } from '../result/boards.ts'
import { unmetParts } from '../result/build-result.ts'
import type { CuttingBoard, CuttingResult, PlacedPart } from '../result/result.ts'
import type { PatternProblem, PlanEntry, SizeGroup } from './problem.ts'

/** Hands out the pieces of a size group from one part row after another. */
class RowCursor {
  readonly #rows: PartInput[]
  #index = 0
  /**
   * Pieces taken from the current row, not from the whole group.
   */
  used = 0

  constructor({ rows }: SizeGroup) {
    this.#rows = rows
  }

  get row(): PartInput {
    return this.#rows[this.#index]!
  }

  get left(): number {
    return this.row.quantity - this.used
  }

  /**
   * Takes at most what is left of the row, since an excess would not carry over to the next one.
   */
  take(pieces: number): void {
    this.used += pieces
    // The last row stays current when it is used up, so that row never reads past the end.
    if (this.left > 0 || this.#index === this.#rows.length - 1) return
    this.#index++
    this.used = 0
  }
}

/** The packed result of a plan; all copies of one packed board carry pieces of the same part rows. */
export function planToResult(problem: PatternProblem, plan: PlanEntry[], iterations = 0): CuttingResult {
  const cursors = problem.groups.map(group => new RowCursor(group))
  const placed = new Map<string, number>()
  const boards: CuttingBoard[] = []
  let number = 1
  for (const { stock, counts, copies } of plan) {
    for (let left = copies; left > 0; ) {
      // Boards are alike only while each group can serve them all from its current row: 12 pieces
      // left at 3 a board allow 4. When a row holds less than one board needs, the floor gives 0
      // and a single board is laid out across rows.
      const alike = Math.min(
        left,
        ...counts.map(([group, pieces]) => Math.max(1, Math.floor(cursors[group]!.left / pieces))),
      )
      boards.push(layoutPattern(problem, { stock, counts, copies: alike }, number, cursors, placed))
      number += alike
      left -= alike
    }
  }
  return {
    schemaVersion: 1,
    engineVersion: '1.0.0',
    packing: 1,
    boards,
    unmet: unmetParts(problem.input, placed),
    summary: summarizeBoards(boards),
    quality: 'searched',
    stopped: false,
    elapsedMs: 0,
    iterations,
  }
}

function layoutPattern(
  problem: PatternProblem,
  { stock: stockIndex, counts, copies }: PlanEntry,
  number: number,
  cursors: RowCursor[],
  placed: Map<string, number>,
): CuttingBoard {
  const stock = problem.stocks[stockIndex]!
  const stockLength = toTenths(stock.lengthMm)
  const kerf = toTenths(stock.kerfMm)
  const trim = toTenths(stock.trimMm)
  const parts: PlacedPart[] = []
  const partOffsets: Record<string, number> = {}
  let position = trim
  let kerfLoss = 0
  // The groups stand from the longest pieces down.
  for (const [group, pieces] of counts.toSorted(([a], [b]) => a - b)) {
    const cursor = cursors[group]!
    for (let wanted = pieces; wanted > 0; ) {
      const { row } = cursor
      // Read before placed is raised below, so it counts the row's pieces on earlier boards only.
      partOffsets[row.id] ??= placed.get(row.id) ?? 0
      // With several copies this is all that is wanted, as planToResult chose their number to fit;
      // a single board may empty the row and loop on to the next. The plan must not exceed the
      // group's pieces, or run would stay 0 and the loop would not end.
      const run = Math.min(wanted, Math.floor(cursor.left / copies))
      const length = toTenths(row.lengthMm)
      const end = position + run * length + (run - 1) * kerf
      // The last cut may run off the board: a piece that ends at its very end needs none.
      const cut = Math.min(kerf, stockLength - end)
      parts.push({
        partId: row.id,
        instanceId: `${row.id}#${cursor.used + 1}`,
        label: row.label,
        lengthMm: row.lengthMm,
        startMm: fromTenths(position),
        endMm: fromTenths(position + length),
        cutAfterMm: fromTenths(cut),
        copies: run,
        ...(row.sourceRef !== undefined && { sourceRef: row.sourceRef }),
      })
      kerfLoss += (run - 1) * kerf + cut
      position = end + cut
      placed.set(row.id, (placed.get(row.id) ?? 0) + run * copies)
      cursor.take(run * copies)
      wanted -= run
    }
  }
  const remnant = stockLength - position
  // A remnant of 0 is not reusable even when the minimum is 0.
  const reusable = remnant > 0 && remnant >= toTenths(stock.minRemnantMm)
  return {
    id: `board-${number}`,
    number,
    stock,
    parts,
    copies,
    partOffsets,
    remnantMm: fromTenths(remnant),
    reusable,
    kerfLossMm: fromTenths(kerfLoss),
    wasteMm: fromTenths(trim + kerfLoss + (reusable ? 0 : remnant)),
  }
}
