/*
 * Turns a plan that only counts pieces per stock row into bins with actual pieces, one bin for
 * each copy.
 */
import type { PlannedBoards } from '../column-generation/planned-boards.ts'
import type { CuttingBin } from '../result/build-result.ts'
import type { MaterialModel } from './material-model.ts'

/** Fills the boards of a plan with the material's pieces, each group's in turn. */
export function toBins(model: MaterialModel, plan: PlannedBoards[]): CuttingBin[] {
  const { groups, sizes, stocks, trims, kerfs } = model
  // Shared by all boards, so no piece is handed out twice.
  const cursors = new Int32Array(groups.length)
  return plan.flatMap(({ row, counts, copies }) =>
    Array.from({ length: copies }, () => {
      // Starting one kerf short offsets the kerf added with the first piece: trim 10, kerf 3 and
      // two pieces of 100 end at 213.
      const bin: CuttingBin = { stock: stocks[row]!, pieces: [], end: trims[row]! - kerfs[row]! }
      for (const [group, pieces] of counts) {
        bin.pieces.push(...groups[group]!.slice(cursors[group]!, cursors[group]! + pieces))
        bin.end += pieces * (sizes[group]! + kerfs[row]!)
        cursors[group]! += pieces
      }
      return bin
    }),
  )
}
