/*
 * Checks the way from counted patterns to boards with named pieces, and the greedy plans and lower
 * bounds that work on the same counts. Most cases build a problem from a small order and compare
 * exact results, so the expected values depend on the order in which groups and part rows are
 * sorted. Group indices in the plans count from the longest size down.
 */
import { expect, test } from 'vitest'
import { physicalBoards } from '../result/boards.ts'
import { boardOrder } from '../testing/orders.ts'
import { greedyPlan, quickPatternResult } from './greedy-plan.ts'
import { patternLowerBounds } from './lower-bounds.ts'
import { planToResult } from './plan-result.ts'
import { buildPatternProblem, patternNumbers } from './problem.ts'

// With 12 and 5 pieces, three to a board, the first row fills 12 / 3 = 4 boards and the second the
// fifth. With 4 and 5, one piece is left after the first board, so the second board mixes both
// rows.
test.each([
  [
    [12, 5],
    5,
    [
      [1, 4, [['p1', 3]]],
      [5, 1, [['p2', 3]]],
    ],
  ],
  [
    [4, 5],
    3,
    [
      [1, 1, [['p1', 3]]],
      [
        2,
        1,
        [
          ['p1', 1],
          ['p2', 2],
        ],
      ],
      [3, 1, [['p2', 3]]],
    ],
  ],
])('rows of %j equal pieces are shared out in turn', (quantities, copies, expected) => {
  // Three pieces and two cuts fill the board exactly: 3 × 1000 + 2 × 2 = 3004, hence no remnant
  // and a kerf loss of 4.
  const input = boardOrder(
    quantities.map(quantity => [1000, quantity]),
    [{ lengthMm: 3004 }],
    { kerfMm: 2 },
  )
  const problem = buildPatternProblem(input)
  expect(problem.groups).toMatchObject([{ size: 10_000, count: quantities[0]! + quantities[1]! }])
  const result = planToResult(problem, [{ stock: 0, counts: [[0, 3]], copies }])
  expect(
    result.boards.map(board => [
      board.number,
      board.copies,
      board.parts.map(part => [part.partId, part.copies]),
    ]),
  ).toEqual(expected)
  expect(result.boards[0]).toMatchObject({ remnantMm: 0, kerfLossMm: 4 })
  // Copies of one board must still carry different pieces, so no first piece may occur twice.
  const first = [...physicalBoards(result.boards)].map(board => board.parts[0]!.instanceId)
  expect(new Set(first).size).toBe(copies)
})

test('the longest pieces lie first on every board, and equal ones of a name together', () => {
  const input = boardOrder(
    [
      [300, 2],
      [700, 1],
      [700, 2],
      [700, 1],
    ],
    [{ lengthMm: 2000 }],
  )
  // Only the middle one of the three 700 rows gets this label, so p2 and p4 have to come together
  // although p3 stands between them in the input.
  input.parts[2]!.label = 'Балка'
  const counts: [number, number][] = [
    [1, 1],
    [0, 2],
  ]
  // The counts are given in both orders; the 700 pieces must lead either way.
  const { boards } = planToResult(buildPatternProblem(input), [
    { stock: 0, counts, copies: 1 },
    { stock: 0, counts: counts.toReversed(), copies: 1 },
  ])
  expect(boards.map(board => board.parts.map(part => `${part.partId} × ${part.copies}`))).toEqual([
    ['p3 × 2', 'p1 × 1'],
    ['p2 × 1', 'p4 × 1', 'p1 × 1'],
  ])
})

test('a greedy plan takes offcuts first; odd variants lay small pieces first', () => {
  const input = boardOrder(
    [
      [700, 2],
      [300, 4],
    ],
    [{ lengthMm: 2000 }, { lengthMm: 1000, quantity: 1, origin: 'offcut' }],
  )
  const problem = buildPatternProblem(input)
  const numbers = patternNumbers(problem)
  expect(greedyPlan(numbers, 0)).toEqual([
    {
      stock: 1,
      counts: [
        [0, 1],
        [1, 1],
      ],
      copies: 1,
    },
    {
      stock: 0,
      counts: [
        [0, 1],
        [1, 3],
      ],
      copies: 1,
    },
  ])
  // The odd variant puts 3 × 300 = 900 on the offcut, where a fourth piece would need 1200.
  expect(greedyPlan(numbers, 1)[0]).toEqual({ stock: 1, counts: [[1, 3]], copies: 1 })
})

test('lengths alone give a bound, less what the offcuts can hold', () => {
  const bounds = (offcuts: number) => {
    const stocks = [{ lengthMm: 6000 }, { lengthMm: 6000, quantity: offcuts, origin: 'offcut' as const }]
    const problem = buildPatternProblem(boardOrder([[1000, 10]], stocks))
    return patternLowerBounds(problem, patternNumbers(problem), 10)
  }
  // The pieces measure 10,000 together, more than one board of 6000. One offcut takes up to 6000
  // of that, and the other 4000 still need a new board.
  expect([bounds(0), bounds(1)]).toEqual([
    { all: 2, fresh: 2 },
    { all: 2, fresh: 1 },
  ])
})

test('an order that no stock can take has an empty plan', () => {
  const result = quickPatternResult(
    boardOrder(
      [
        [7000, 1000],
        [8000, 5],
      ],
      [{ lengthMm: 6000 }],
    ),
    () => 0,
  )
  // Both lengths exceed 6000, so patternNumbers counts no pieces of them, yet unmet has to list
  // them in full.
  expect(result).toMatchObject({ boards: [], iterations: 0, unmet: [{ quantity: 1000 }, { quantity: 5 }] })
})
