/**
 * Cutting orders of a workshop's kind, and kinds that are hard to plan: how close the plan comes to the proven
 * least number of boards, beside the greedy plan that the user sees first, and how fast the exact search steps
 * at growing depth.
 */

import type { CuttingInput } from '@marlox/cutting-core'
import { improvePlan, quickPlan, type SearchHost } from '@marlox/cutting-core/optimiser'
import { CompletionSearch } from '../../packages/cutting-core/src/small-order/completion-search.ts'
import { multiStartGreedy } from '../../packages/cutting-core/src/small-order/greedy/multi-start.ts'
import { expandPieces, resolveStocks } from '../../packages/cutting-core/src/small-order/greedy/pieces.ts'
import { MaterialSearch } from '../../packages/cutting-core/src/small-order/material-search.ts'

/**
 * Shared by host.turn, which raises it, and the loop over the orders, which sets it to zero before
 * each improvePlan. It is sampled just when the search calls turn, so a peak between two calls
 * goes unseen.
 */
let peakBytes = 0
const host: SearchHost = {
  now: () => performance.now(),
  turn: async () => {
    const { heapUsed, arrayBuffers } = process.memoryUsage()
    peakBytes = Math.max(peakBytes, heapUsed + arrayBuffers)
  },
}

function seededRandom(seed: number): (from: number, to: number) => number {
  let state = seed
  return (from, to) => {
    // Math.imul keeps the low 32 bits and >>> 0 makes them unsigned, so the fraction below stays
    // under 1 and both ends of the range can come up. Seed 50 gives the state 1097130473, a
    // fraction of 0.2554, and for 250 to 2900 the length 250 + 677 = 927.
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0
    return from + Math.floor((state / 2 ** 32) * (to - from + 1))
  }
}

/** So many pieces of at most so many sizes. */
function randomOrder(pieces: number, sizes: number, shortest: number, longest: number, board: number) {
  // The piece count is the seed, so an order is the same in every run. Each drawn size is used at
  // least once and the other pieces repeat them, so pieces must not be fewer than sizes. Two draws
  // may give the same size.
  const random = seededRandom(pieces)
  const lengths = Array.from({ length: sizes }, () => random(shortest, longest))
  const others = Array.from({ length: pieces - sizes }, () => lengths[random(0, sizes - 1)]!)
  return orderOf([...lengths, ...others], [board])
}

function inTenths(order: CuttingInput): CuttingInput {
  return { ...order, parts: order.parts.map(part => ({ ...part, lengthMm: part.lengthMm / 10 })) }
}

/** Three pieces a board and no waste at all. */
function tripletOrder(boards: number) {
  const random = seededRandom(boards)
  // The third piece is what the first two leave of 1000. With a long piece of 400 the short one is
  // 250 to 300 and the third 300 to 350. As the total is exactly 1000 a board and the kerf is 0,
  // no plan can use fewer boards than were drawn here.
  const lengths = Array.from({ length: boards }, () => {
    const long = random(380, 490)
    const short = random(250, Math.floor((1000 - long) / 2))
    return [long, short, 1000 - long - short]
  })
  return orderOf(lengths.flat(), [1000], 0)
}

/**
 * Equal lengths become one part with a quantity, so the number of parts is the number of different
 * sizes, which the table prints as such.
 */
function orderOf(pieces: number[], boards: number[], kerfMm = 3): CuttingInput {
  return {
    schemaVersion: 1,
    materials: [{ id: 'm', name: 'Доска', kerfMm, minRemnantMm: 300 }],
    stocks: boards.map(lengthMm => ({
      id: `s${lengthMm}`,
      label: 'Доска',
      materialId: 'm',
      lengthMm,
      quantity: null,
      trimMm: 0,
      origin: 'new',
    })),
    parts: [...Map.groupBy(pieces, length => length)].map(([lengthMm, { length: quantity }], index) => ({
      id: `p${index}`,
      label: 'Деталь',
      materialId: 'm',
      lengthMm,
      quantity,
    })),
  }
}

const columns = (name: string, cells: (string | number)[]) =>
  console.log(name.padEnd(24) + cells.map(cell => String(cell).padStart(15)).join(''))

columns('order', ['pieces', 'sizes', 'boards', 'over bound', 'greedy over', 'seconds', 'proven', 'MB'])
for (const [name, input] of [
  ['workshop', randomOrder(50, 12, 250, 2900, 6000)],
  ['workshop', randomOrder(300, 40, 250, 2900, 6000)],
  ['workshop', randomOrder(1000, 90, 250, 2900, 6000)],
  ['workshop', randomOrder(5000, 150, 250, 2900, 6000)],
  ['a fifth to a third', randomOrder(200, 200, 20_000, 35_000, 100_000)],
  ['around a third', randomOrder(500, 250, 1400, 2600, 6000)],
  ['triplets without waste', tripletOrder(167)],
  ['in tenths', inTenths(randomOrder(1050, 280, 5000, 60_000, 12_000))],
  ['a thousand sizes', randomOrder(1000, 1000, 250, 2900, 6000)],
] as const) {
  const quick = quickPlan(input, host.now)
  peakBytes = 0
  // With no time for refinement, the search has just its budget of 20 seconds for the proof.
  const result = await improvePlan(input, { proofBudgetMs: 20_000, refinementBudgetMs: 0 }, host)
  const { lowerBoundNewBoards, newBoardCountProven, proofElapsedMs } = result.search!
  const { boardCount, partCount } = result.summary
  // Both plans are held against the same lower bound: with a bound of 40, a plan of 41 and a
  // greedy plan of 43 print 1 and 3. Zero means that the plan cannot be beaten.
  columns(name, [
    partCount,
    input.parts.length,
    boardCount,
    boardCount - lowerBoundNewBoards,
    quick.summary.boardCount - lowerBoundNewBoards,
    (proofElapsedMs / 1000).toFixed(2),
    newBoardCountProven ? 'yes' : 'no',
    (peakBytes / 2 ** 20).toFixed(0),
  ])
}

columns('six stock lengths', ['pieces', 'metres bought', 'greedy metres', 'best after, s'])
for (const pieces of [300, 5000]) {
  // The parts come from the random order, but its single board length gives way to six. The empty
  // order is made just for its stocks.
  const input = {
    ...randomOrder(pieces, 40, 1500, 5000, 6000),
    stocks: orderOf([], [6000, 5500, 5000, 4500, 4000, 3000]).stocks,
  }
  const quick = quickPlan(input, host.now)
  // Starting from the greedy plan gives the row a figure even if no candidate is shorter. As only
  // a strictly shorter one replaces it, the time printed belongs to the first plan that reached
  // that length.
  let best = quick
  const onCandidate = (found: typeof quick) => {
    if (found.summary.newLengthMm < best.summary.newLengthMm) best = found
  }
  await improvePlan(input, { refinementBudgetMs: 2000, onCandidate }, host)
  const metres = [best, quick].map(({ summary }) => summary.newLengthMm / 1000)
  columns('', [pieces, ...metres, (best.elapsedMs / 1000).toFixed(2)])
}

columns('exact search', ['boards deep', 'steps a second'])
for (const depth of [10, 100, 980]) {
  const random = seededRandom(depth)
  // Two of these pieces need at least 6200 mm and fit no board, so a plan has at least as many
  // boards as the depth. The twenty shorter ones added next can share a board with them.
  const lengths = Array.from({ length: depth }, () => random(3100, 3900))
  lengths.push(...Array.from({ length: 20 }, () => random(1500, 2900)))
  const input = orderOf(lengths, [6000, 5300])
  const pieces = expandPieces(input)
  const stocks = resolveStocks(input)
  const search = new CompletionSearch(
    new MaterialSearch(pieces, stocks, multiStartGreedy(pieces, stocks)),
    false,
  )
  // The greedy start and the building of the search are over by now, so the rate covers the steps
  // alone. A search that ends within the second is divided by the time it really took.
  const start = performance.now()
  let steps = 0
  while (performance.now() - start < 1000 && !search.step()) steps++
  columns('', [depth, Math.round((steps * 1000) / (performance.now() - start))])
}
