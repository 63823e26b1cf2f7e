/*
 * Pins exact results of the shuffle, the greedy strategies and the quick result, so that a change
 * in piece order, tie-breaking or strategy numbers shows up here.
 */
import { expect, test } from 'vitest'
import { boardOrder } from '../../testing/orders.ts'
import { greedyPack } from './greedy-pack.ts'
import { quickResult, seededShuffle } from './multi-start.ts'
import { expandPieces, resolveStocks } from './pieces.ts'

test('the shuffle is the same everywhere', () => {
  expect(seededShuffle(['a', 'b'], 17)).toEqual(['b', 'a'])
  expect(seededShuffle(['a', 'b', 'c', 'd'], 17)).toEqual(['b', 'c', 'd', 'a'])
})

// In the first case 60 leaves 40 free on one board, and 50 and 42 leave 8 on the other, which the
// last piece fills exactly. The first-board rule puts the same 8 beside the 60.
test.each([
  ['the board with least free', 0, [[60], [50, 42, 8]]],
  [
    'the first board',
    1,
    [
      [60, 8],
      [50, 42],
    ],
  ],
  [
    'the board with most free',
    2,
    [
      [60, 35],
      [50, 40],
    ],
  ],
])('%s takes the next piece', (_, strategy, boards) => {
  const lengths = boards.flat().sort((a, b) => b - a)
  const input = boardOrder(
    lengths.map(length => [length, 1]),
    [{ lengthMm: 100 }],
  )
  const bins = greedyPack(expandPieces(input), resolveStocks(input), strategy)
  expect(bins.map(bin => bin.pieces.map(piece => piece.input.lengthMm))).toEqual(boards)
})

test('offcuts are opened before new boards, and no more of them than there are', () => {
  // An offcut has 78 left after its trim, too little for two pieces of 40, so the two offcuts take
  // one each. Strategy 3 opens the longer new row first, hence `s2`.
  const input = boardOrder(
    [[40, 4]],
    [{ lengthMm: 50 }, { lengthMm: 70 }, { lengthMm: 90, quantity: 2, origin: 'offcut', trimMm: 12 }],
  )
  const opened = (strategy: number) =>
    greedyPack(expandPieces(input), resolveStocks(input), strategy).map(bin => bin.stock.id)
  expect(opened(0)).toEqual(['s3', 's3', 's1', 's1'])
  expect(opened(3)).toEqual(['s3', 's3', 's2', 's2'])
})

test('the quick result is fully determined', () => {
  const input = boardOrder(
    [
      [2400, 2],
      [1797, 3],
      [900.5, 2],
      [7000, 1],
    ],
    [{ lengthMm: 6000, trimMm: 10 }],
    { kerfMm: 3, minRemnantMm: 300 },
  )
  const result = quickResult(input, () => 0)
  // The first board uses 10 + 2400 + 3 + 2400 + 3 + 900.5 = 5716.5; one more kerf off the
  // remaining 283.5 gives 280.5.
  expect(
    result.boards.map(({ parts, remnantMm }) => [parts.map(part => part.instanceId), remnantMm]),
  ).toEqual([
    [['p1#1', 'p1#2', 'p3#1'], 280.5],
    [['p2#1', 'p2#2', 'p2#3'], 590],
    [['p3#2'], 5086.5],
  ])
  expect(result).toMatchObject({ quality: 'searched', iterations: 25, unmet: [{ id: 'p4', quantity: 1 }] })
  expect(result).not.toHaveProperty('search')
})
