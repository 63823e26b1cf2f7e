/*
 * Gives planners a narrow view of one material's search: standing and usage read the best plan at
 * the moment of the call, and an offered plan is kept only if strictly better.
 */
import type { MaterialShare } from '../column-generation/planned-boards.ts'
import { FIRST_REMNANT, NEW_LENGTH } from '../search/score.ts'
import type { MaterialSearch } from './material-search.ts'
import { toBins } from './to-bins.ts'

export function materialShare(search: MaterialSearch): MaterialShare {
  const { model } = search
  return {
    numbers: model,
    standing: () => ({
      pieces: search.placed,
      newBoards: search.newBoards,
      newLength: search.bestScore[NEW_LENGTH]!,
    }),
    usage() {
      const boards = new Int32Array(model.stocks.length)
      // Rows are matched by object identity, not by id.
      for (const { stock } of search.best) boards[model.stocks.indexOf(stock)]!++
      return { boards, longestRemnant: -search.bestScore[FIRST_REMNANT]! }
    },
    offer: plan => search.consider(toBins(model, plan)),
  }
}
