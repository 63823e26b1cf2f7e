/*
 * Adapts a material search to the interface the planners use: figures are read from its current
 * best at each call, and offered plans go back as bins.
 */
import type { MaterialShare } from '../linear/planned-boards.ts'
import type { MaterialSearch } from './material-search.ts'
import { toBins } from './to-bins.ts'

export function materialShare(search: MaterialSearch): MaterialShare {
  const { model } = search
  return {
    numbers: model,
    standing: () => ({ pieces: search.placed, newBoards: search.newBoards, newLength: search.bestScore[2]! }),
    usage() {
      const boards = new Int32Array(model.stocks.length)
      // Rows are found by object identity.
      for (const { stock } of search.best) boards[model.stocks.indexOf(stock)]!++
      return { boards, longestRemnant: -search.bestScore[5]! }
    },
    offer: plan => search.consider(toBins(model, plan)),
  }
}
