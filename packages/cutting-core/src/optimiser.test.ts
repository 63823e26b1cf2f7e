import * as fc from 'fast-check'
import { describe, expect, test } from 'vitest'
import { optimizeLargeOrder } from './large-order/optimize-large-order.ts'
import { improvePlan, quickPlan } from './optimiser.ts'
import type { CuttingInput } from './order/input.ts'
import { compareResults } from './result/compare-results.ts'
import type { SearchOptions, SearchProgress } from './search/records.ts'
import { optimizeCutting } from './small-order/optimize-cutting.ts'
import { exhaustiveOptimum, resultCriteria } from './testing/exhaustive.ts'
import {
  boardOrder,
  plantedOrder,
  randomParts,
  realHost,
  steppingHost,
  tinyOrders,
  tripletOrder,
} from './testing/orders.ts'

const engines = [
  ['exact', optimizeCutting],
  ['pattern', optimizeLargeOrder],
] as const

describe.each(engines)('the %s engine', (_, optimize) => {
  test('proves the best of all plans of a tiny order on every criterion', async () => {
    await fc.assert(
      fc.asyncProperty(tinyOrders, async input => {
        const result = await optimize(input, {}, realHost)
        const optimum = exhaustiveOptimum(input)
        expect(resultCriteria(input, result)).toEqual(optimum)
        expect(result).toMatchObject({ quality: 'proven', search: { termination: 'optimal' } })
        expect(result.search!.lowerBoundNewBoards).toBe(optimum[1])
        expect(result.search!.lowerBoundBoards).toBeLessThanOrEqual(optimum[3]!)
      }),
      { numRuns: 400 },
    )
  })

  test('ends the proof and the refinement at their limits and counts no pauses', async () => {
    const host = steppingHost(0.5)
    const progress: SearchProgress[] = []
    const result = await optimize(
      tripletOrder(1, 60),
      {
        budgetMs: Number.POSITIVE_INFINITY,
        proofBudgetMs: 0,
        refinementBudgetMs: 4000,
        refinementIdleMs: 1500,
        onProgress: report => progress.push(report),
        waitIfPaused: () => host.wait(1_000_000),
      },
      host,
    )
    expect(result.search).toMatchObject({ proofTimedOut: true, newBoardCountProven: false })
    expect(['idle', 'refinement-limit']).toContain(result.search!.termination)
    expect(result.elapsedMs).toBeLessThan(4100)
    for (const [index, { elapsedMs }] of progress.slice(2, -1).entries()) {
      expect(elapsedMs - progress[index + 1]!.elapsedMs).toBeGreaterThanOrEqual(250)
    }
  })

  test.each<[string, SearchOptions, string]>([
    ['a budget below 0', { budgetMs: -5 }, 'budget'],
    ['a step limit', { maxIterations: 3 }, 'iteration-limit'],
    ['a stop request', { shouldStop: () => true }, 'stopped'],
  ])('ends at %s', async (__, options, termination) => {
    const result = await optimize(tripletOrder(1, 60), options, realHost)
    expect(result.search!.termination).toBe(termination)
    expect(result.stopped).toBe(termination === 'stopped')
  })
})

test('finds and proves the fewest boards where little or nothing may be wasted', async () => {
  const orders: [CuttingInput, number][] = [15, 40, 90].flatMap(boards => [
    [plantedOrder(boards, boards), boards],
    [plantedOrder(boards + 1, boards), boards],
  ])
  orders.push([tripletOrder(1, 20), 20], [tripletOrder(2, 167), 167])
  for (const [input, boards] of orders) {
    const result = await improvePlan(input, { proofBudgetMs: 20_000, refinementBudgetMs: 0 }, realHost)
    resultCriteria(input, result)
    expect(result.search).toMatchObject({ newBoardCount: boards, newBoardCountProven: true })
  }
})

test.each([
  ['its best plan lacks whole boards of the relaxed one', randomParts(47, [300, 3900], 11)],
  ['nearly every piece has its own size', randomParts(995, [250, 2900], 1)],
])('proves the fewest boards of an order soon when %s', async (_, parts) => {
  const input = boardOrder(parts, [{ lengthMm: 6000 }], { kerfMm: 3 })
  const result = await improvePlan(
    input,
    { maxIterations: 20_000, refinementBudgetMs: 0 },
    steppingHost(0.01),
  )
  resultCriteria(input, result)
  expect(result.search!.newBoardCountProven).toBe(true)
})

test('comes close to the fewest boards for hundreds of sizes long before it can prove them', async () => {
  const input = boardOrder(randomParts(1000, [1400, 2600], 20), [{ lengthMm: 6000 }])
  const result = await improvePlan(input, { maxIterations: 50_000 }, steppingHost(0.01))
  resultCriteria(input, result)
  expect(result.summary.boardCount).toBeLessThan(1.005 * result.search!.lowerBoundBoards)
})

/** Hundreds of sizes in tenths of a millimetre on bars of 12 m, planned for a short while. */
async function plannedInTenths(
  sizes: number,
  rangeMm: [number, number],
  mostPieces: number,
  roundUp = false,
) {
  const parts = randomParts(sizes, [10 * rangeMm[0], 10 * rangeMm[1]], mostPieces)
  const input = boardOrder(
    parts.map(([tenths, quantity]) => [roundUp ? Math.ceil(tenths / 10) : tenths / 10, quantity]),
    [{ lengthMm: 12_000 }],
    { kerfMm: 3 },
  )
  const result = await improvePlan(
    input,
    { maxIterations: 40_000, refinementBudgetMs: 0 },
    steppingHost(0.01),
  )
  resultCriteria(input, result)
  return result.search!
}

test('needs no more boards for sizes in tenths than for the same sizes rounded up', async () => {
  const rounded = await plannedInTenths(270, [1500, 6000], 7, true)
  const exact = await plannedInTenths(270, [1500, 6000], 7)
  expect(exact.newBoardCount).toBeLessThanOrEqual(rounded.newBoardCount)
})

test('takes a large plan for proven as soon as its length leaves no room for a board less', async () => {
  expect(await plannedInTenths(650, [800, 5000], 3)).toMatchObject({ newBoardCountProven: true })
})

// The least lengths are those of an integer program over all patterns.
test.each([
  ['small', 10, 136, 715_000],
  ['large', 100, 1231, 6_511_500],
])(
  'buys the least length for a %s order when boards come in several lengths',
  async (_, mostPieces, boards, newLengthMm) => {
    const stocks = [6000, 5500, 5000, 4500, 4000, 3000].map(lengthMm => ({ lengthMm }))
    const input = boardOrder(randomParts(40, [1500, 5000], mostPieces), stocks, { kerfMm: 3 })
    const result = await improvePlan(input, { maxIterations: 50_000 }, steppingHost(0.01))
    resultCriteria(input, result)
    expect(result.summary).toMatchObject({ boardCount: boards, newLengthMm })
  },
)

test.each([
  ['small', 1],
  ['large', 12],
])('takes no more of the offcuts than a %s order needs', async (_, times) => {
  const input = tripletOrder(4, 40)
  for (const part of input.parts) part.quantity *= times
  for (const lengthMm of [1000, 900, 800]) {
    input.stocks.push({
      ...input.stocks[0]!,
      id: `o${lengthMm}`,
      lengthMm,
      quantity: 45 * times,
      origin: 'offcut',
    })
  }
  const result = await improvePlan(input, { maxIterations: 100_000 }, steppingHost(0.01))
  resultCriteria(input, result)
  expect(result.summary).toMatchObject({ newLengthMm: 0, boardCount: 40 * times, wasteMm: 0 })
})

test.each([
  ['small', 1],
  ['large', 12],
])('gathers all that the boards of a %s order leave free into one remnant', async (_, times) => {
  const input = tripletOrder(4, 40)
  for (const part of input.parts) part.quantity *= times
  input.parts.push({ ...input.parts[0]!, id: 'odd', lengthMm: 420, quantity: 1 })
  const result = await improvePlan(input, { maxIterations: 200_000 }, steppingHost(0.01))
  resultCriteria(input, result)
  expect(result.summary).toMatchObject({ boardCount: 40 * times + 1, reusableMm: 580, wasteMm: 0 })
})

test('plans an order of thousands of pieces, several materials and offcuts to the last board', async () => {
  const random = tripletOrder(3, 300)
  const input: CuttingInput = {
    ...random,
    materials: [...random.materials, { id: 'bar', name: 'Брус', kerfMm: 4, minRemnantMm: 0 }],
    stocks: [
      ...random.stocks,
      {
        id: 's2',
        label: 'Доска',
        materialId: 'board',
        lengthMm: 1700,
        quantity: 5,
        trimMm: 0,
        origin: 'offcut',
      },
      {
        id: 's3',
        label: 'Брус',
        materialId: 'bar',
        lengthMm: 3000,
        quantity: null,
        trimMm: 10,
        origin: 'new',
      },
    ],
    parts: [
      ...random.parts,
      { id: 'b1', label: 'Ригель', materialId: 'bar', lengthMm: 1100.5, quantity: 400 },
      { id: 'b2', label: 'Стойка', materialId: 'bar', lengthMm: 640, quantity: 500 },
    ],
  }
  const quick = quickPlan(input, () => 0)
  const result = await improvePlan(input, { proofBudgetMs: 20_000, refinementBudgetMs: 200 }, realHost)
  resultCriteria(input, result)
  expect(compareResults(result, quick)).toBeLessThan(0)
  expect(result.search).toMatchObject({ fulfillmentProven: true, newBoardCountProven: true })
})

test.each([
  ['small', 1],
  ['large', 25],
])('places the most pieces of a %s order when half of the boards are missing', async (_, times) => {
  const input = plantedOrder(8, 20)
  for (const part of input.parts) part.quantity *= times
  input.stocks[0]!.quantity = 10 * times
  const quick = quickPlan(input, () => 0)
  const result = await improvePlan(input, { proofBudgetMs: 20_000, refinementBudgetMs: 0 }, realHost)
  resultCriteria(input, result)
  expect(result.summary.partCount).toBeGreaterThan(quick.summary.partCount)
  expect(result.search).toMatchObject({ fulfillmentProven: true, newBoardCountProven: true })
})
