/**
 * Cutting orders of a workshop's kind: how close the plan comes to the proven least number of boards, beside
 * the greedy plan that the user sees first, and how fast the exact search steps at growing depth.
 */

import type { CuttingInput } from '@marlox/cutting-core'
import { improvePlan, quickPlan, type SearchHost } from '@marlox/cutting-core/optimiser'
import { CompletionSearch } from '../../packages/cutting-core/src/exact/completion-search.ts'
import { MaterialSearch } from '../../packages/cutting-core/src/exact/material-search.ts'
import { multiStartGreedy } from '../../packages/cutting-core/src/greedy/multi-start.ts'
import { expandPieces, resolveStocks } from '../../packages/cutting-core/src/greedy/pieces.ts'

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
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0
    return from + Math.floor((state / 2 ** 32) * (to - from + 1))
  }
}

function workshopOrder(pieces: number, sizes: number): CuttingInput {
  const random = seededRandom(pieces)
  const parts = Array.from({ length: sizes }, (_, index) => ({
    id: `p${index}`,
    label: 'Деталь',
    materialId: 'm',
    lengthMm: random(250, 2900),
    quantity: 1,
  }))
  for (let piece = sizes; piece < pieces; piece++) parts[random(0, sizes - 1)]!.quantity++
  return orderOf(parts, [6000])
}

function orderOf(parts: CuttingInput['parts'], lengths: number[]): CuttingInput {
  return {
    schemaVersion: 1,
    materials: [{ id: 'm', name: 'Доска', kerfMm: 3, minRemnantMm: 300 }],
    stocks: lengths.map(lengthMm => ({
      id: `s${lengthMm}`,
      label: 'Доска',
      materialId: 'm',
      lengthMm,
      quantity: null,
      trimMm: 0,
      origin: 'new',
    })),
    parts,
  }
}

const columns = (cells: (string | number)[]) =>
  console.log(cells.map(cell => String(cell).padStart(13)).join(''))

columns(['pieces', 'sizes', 'placed', 'boards', 'over bound', 'greedy over', 'best after ms', 'proven', 'MB'])
for (const [pieces, sizes] of [
  [50, 12],
  [300, 40],
  [1000, 90],
  [5000, 150],
] as const) {
  const input = workshopOrder(pieces, sizes)
  const quick = quickPlan(input, host.now)
  peakBytes = 0
  const result = await improvePlan(input, { proofBudgetMs: 20_000, refinementBudgetMs: 0 }, host)
  const { lowerBoundNewBoards, newBoardCountProven, proofElapsedMs } = result.search!
  columns([
    pieces,
    sizes,
    result.summary.partCount,
    result.summary.boardCount,
    result.summary.boardCount - lowerBoundNewBoards,
    quick.summary.boardCount - lowerBoundNewBoards,
    proofElapsedMs.toFixed(0),
    newBoardCountProven ? 'yes' : 'no',
    (peakBytes / 2 ** 20).toFixed(0),
  ])
}

columns(['boards deep', 'steps a second'])
for (const depth of [10, 100, 980]) {
  const random = seededRandom(depth)
  const lengths = Array.from({ length: depth }, () => random(3100, 3900))
  lengths.push(...Array.from({ length: 20 }, () => random(1500, 2900)))
  const parts = lengths.map((lengthMm, index) => ({
    id: `p${index}`,
    label: 'Деталь',
    materialId: 'm',
    lengthMm,
    quantity: 1,
  }))
  const input = orderOf(parts, [6000, 5300])
  const pieces = expandPieces(input)
  const stocks = resolveStocks(input)
  const search = new CompletionSearch(
    new MaterialSearch(pieces, stocks, multiStartGreedy(pieces, stocks)),
    false,
  )
  const start = performance.now()
  let steps = 0
  while (performance.now() - start < 1000 && !search.step()) steps++
  columns([depth, Math.round((steps * 1000) / (performance.now() - start))])
}
