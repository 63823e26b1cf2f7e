/*
 * Checks how boards are built, packed, unpacked, numbered for storage and ranked. The helper `cut`
 * turns lists of piece lengths into a result through buildResult, so each case can be read as a
 * cutting plan. The cases share one order, with 1000 mm stock, a 3 mm kerf and remnants kept from
 * 300 mm, and the expected numbers follow from these.
 */
import { describe, expect, test } from 'vitest'
import { resolveStock } from '../order/input.ts'
import { toTenths } from '../order/lengths.ts'
import { boardOrder } from '../testing/orders.ts'
import { expandPartCopies, partRunEnd, physicalBoard, physicalBoards } from './boards.ts'
import { buildResult, type CuttingBin } from './build-result.ts'
import { compareResults } from './compare-results.ts'
import { packForStorage, packResult, unpackResult } from './packed-result.ts'
import type { CuttingResult } from './result.ts'

/**
 * The position of a length gives its part: 194 is p4 and 100 is p5. Lengths must stay distinct,
 * since `cut` finds parts with indexOf.
 */
const lengths = [500, 497, 496, 194, 100]
const input = boardOrder(
  lengths.map(length => [length, 1000]),
  [{ lengthMm: 1000 }],
  { kerfMm: 3, minRemnantMm: 300 },
)

/** The result of boards cut into pieces of these lengths, in order. */
function cut(...boards: number[][]): CuttingResult {
  const stock = resolveStock(input.stocks[0]!, input.materials)
  const instances = lengths.map(() => 0)
  const bins = boards.map((pieces): CuttingBin => {
    const placed = pieces.map(length => {
      const part = input.parts[lengths.indexOf(length)]!
      // Pieces are numbered from 1 for each length, across all boards in the order given.
      const instance = ++instances[lengths.indexOf(length)]!
      return { input: part, instanceId: `${part.id}#${instance}`, size: toTenths(length) }
    })
    // Starting at -30 cancels the kerf added before the first piece: 500 and 100 end at -30 + 5030
    // + 1030 = 6030 tenths.
    return { stock, pieces: placed, end: placed.reduce((end, { size }) => end + size + 30, -30) }
  })
  return buildResult(input, bins, { quality: 'searched', stopped: false, elapsedMs: 0, iterations: 0 })
}

// For 500 and 496 the pieces and the kerf between them use 999 mm, so the last cut is only 1 mm
// wide and nothing remains.
test.each([
  ['one kerf after every piece', [500, 100], [3, 3], 394, true],
  ['no cut after a piece that ends with the board', [500, 497], [3, 0], 0, false],
  ['a short cut where less than a kerf is left', [500, 496], [3, 1], 0, false],
  ['a remnant just long enough to keep', [500, 194], [3, 3], 300, true],
])('a board has %s', (_, pieces, cuts, remnantMm, reusable) => {
  const [board] = cut(pieces).boards
  expect(board!.parts.map(part => part.cutAfterMm)).toEqual(cuts)
  expect(board).toMatchObject({ remnantMm, reusable })
  const kerfLossMm = cuts.reduce((sum, width) => sum + width, 0)
  // A remnant too short to keep counts as waste on top of the kerfs.
  expect(board).toMatchObject({ kerfLossMm, wasteMm: kerfLossMm + (reusable ? 0 : remnantMm) })
})

test('boards stand by material and from the fullest, with what is missing', () => {
  const result = cut([100], [500, 497], [194])
  expect(result.boards.map(board => board.remnantMm)).toEqual([0, 803, 897])
  // Of the 1000 pieces ordered of each length, only 496 has none placed.
  expect(result.unmet.map(part => part.quantity)).toEqual([999, 999, 1000, 999, 999])
  expect(result.summary).toMatchObject({ boardCount: 3, partCount: 4, partLengthMm: 1291, reusableMm: 1700 })
})

describe('equal boards', () => {
  // Boards three and four hold the same pieces in a different order, and still end up as one
  // layout.
  const result = cut([100, 100, 100], [100, 100, 100], [100, 194, 100], [194, 100, 100], [500])
  const packed = packResult(result)

  test('are stored once in whatever order they were planned, their longest pieces first', () => {
    const layouts = packed.boards.map(({ copies, parts }) => [copies, parts.map(part => part.copies ?? 1)])
    expect(layouts).toEqual([
      [1, [1]],
      [2, [1, 2]],
      [2, [3]],
    ])
    const [run] = packed.boards[2]!.parts
    // Three pieces and the two kerfs between them: 3 × 100 + 2 × 3 = 306.
    expect([run!.cutAfterMm, partRunEnd(packed.boards[2]!, run!)]).toEqual([3, 306])
    expect(packed.summary).toEqual(result.summary)
    expect(packResult(packed)).toBe(packed)
    // The packed side has three entries against five, so this also covers the comparison of
    // remnant runs of unequal length.
    expect(compareResults(packed, result)).toBe(0)
  })

  test('come apart again as they were', () => {
    expect(unpackResult(packed)).toEqual(result)
  })

  test('are numbered anew for storage', () => {
    const stored = packForStorage(packed, 'calc')
    const boards = [...physicalBoards(stored.boards)]
    expect(boards.map(board => [board.id, board.number])).toEqual([
      ['calc:1', 1],
      ['calc:2/1', 2],
      ['calc:2/2', 3],
      ['calc:3/1', 4],
      ['calc:3/2', 5],
    ])
    expect(stored.boards[2]).not.toHaveProperty('physicalParts')
    // Four p5 pieces lie on the earlier layout and three on this layout's first copy, so the
    // second copy begins with number 8.
    expect(physicalBoard(stored.boards[2]!, 1).parts[0]!.instanceId).toBe('p5#8')
    const instances = unpackResult(stored).boards.flatMap(board => board.parts.map(part => part.instanceId))
    // All 13 pieces need distinct ids, although the lists of copies are gone.
    expect(new Set(instances).size).toBe(13)
  })

  test('are drawn piece by piece while there are not too many', () => {
    const board = packed.boards[1]!
    expect(
      expandPartCopies(board).parts.map(part => [part.instanceId, part.startMm, part.cutAfterMm]),
    ).toEqual([
      ['p4#1/0', 0, 3],
      ['p5#7/0', 197, 3],
      ['p5#7/1', 300, 3],
    ])
    expect(expandPartCopies(packed.boards[0]!)).toBe(packed.boards[0])
    // A run of 1001 copies is too many to expand, and the same board object comes back.
    const crowded = { ...board, parts: [{ ...board.parts[0]!, copies: 1001 }] }
    expect(expandPartCopies(crowded)).toBe(crowded)
  })
})

// The first row places three pieces on two boards against two on one, so pieces outrank boards. In
// the last row the remnants add up to 1197 mm on both sides, and the longest decides: 897 against
// 803.
test.each([
  ['more pieces', cut([100, 100], [100]), cut([194, 194])],
  ['fewer boards', cut([100, 100]), cut([100], [100])],
  ['the longest remnant', cut([500, 194], [100]), cut([500, 100], [194])],
])('a result with %s is better', (_, better, worse) => {
  expect(compareResults(better, worse)).toBeLessThan(0)
  expect(compareResults(worse, better)).toBeGreaterThan(0)
})
