/*
 * Makes cutting orders for tests and the hosts that a search runs on. Orders with given parts pass
 * through boardOrder, which fills in one material and plain stock rows, while tinyOrders generates
 * whole orders for property tests. The larger ones draw their numbers from a seeded generator, so
 * the same arguments give the same order again. Two of these start from whole boards and cut them
 * up, so a plan with that many boards is known to exist.
 */
import * as fc from 'fast-check'
import type { CuttingInput, StockInput } from '../order/input.ts'
import type { SearchHost } from '../search/run-control.ts'

/** An order of one material; parts as [length, quantity], stock rows with what differs from plain boards. */
export function boardOrder(
  parts: [lengthMm: number, quantity: number][],
  stocks: (Partial<StockInput> & { lengthMm: number })[],
  { kerfMm = 0, minRemnantMm = 300 } = {},
): CuttingInput {
  // Ids count from 1 by position. A stock row is spread last, so its own fields win over the
  // defaults, and part rows of equal length stay separate.
  return {
    schemaVersion: 1,
    materials: [{ id: 'board', name: 'Доска', kerfMm, minRemnantMm }],
    stocks: stocks.map((stock, index) => ({
      id: `s${index + 1}`,
      label: 'Доска',
      materialId: 'board',
      quantity: null,
      trimMm: 0,
      origin: 'new',
      ...stock,
    })),
    parts: parts.map(([lengthMm, quantity], index) => ({
      id: `p${index + 1}`,
      label: 'Деталь',
      materialId: 'board',
      lengthMm,
      quantity,
    })),
  }
}

/** Tiny orders of one or two materials with mixed kerfs, trims, thresholds, limits and offcuts. */
export const tinyOrders: fc.Arbitrary<CuttingInput> = fc
  .record({
    materials: fc.array(
      fc.record({ kerfMm: fc.constantFrom(0, 1, 3), minRemnantMm: fc.constantFrom(0, 5, 20) }),
      { minLength: 1, maxLength: 2 },
    ),
    stocks: fc.array(
      fc.record({
        material: fc.nat(1),
        lengthMm: fc.integer({ min: 20, max: 100 }),
        quantity: fc.option(fc.nat(3), { nil: null }),
        kerfMm: fc.constantFrom(undefined, undefined, 0, 4.5),
        minRemnantMm: fc.constantFrom(undefined, undefined, 10),
        trimMm: fc.constantFrom(0, 0, 3, 10),
        offcut: fc.boolean(),
      }),
      { minLength: 1, maxLength: 3 },
    ),
    lengths: fc.array(fc.tuple(fc.nat(1), fc.integer({ min: 5, max: 60 })), { minLength: 1, maxLength: 6 }),
  })
  .map(({ materials, stocks, lengths }) => {
    // The material is drawn as 0 or 1 whatever the number of materials, and the remainder folds it
    // onto one that exists: with a single material, 1 becomes m0.
    const id = (material: number) => `m${material % materials.length}`
    const parts = new Map<string, CuttingInput['parts'][number]>()
    for (const [material, lengthMm] of lengths) {
      // Pieces of one material and length share a part. With one material, the draws [0, 30] and
      // [1, 30] both give the key m0-30 and end as one part of quantity 2.
      const key = `${id(material)}-${lengthMm}`
      const part = parts.get(key) ?? { id: key, label: key, materialId: id(material), lengthMm, quantity: 0 }
      parts.set(key, part)
      part.quantity++
    }
    // An offcut without a quantity counts as one piece, but a drawn 0 stays 0, since ?? replaces
    // null alone.
    return {
      schemaVersion: 1,
      materials: materials.map((material, index) => ({ id: id(index), name: `М${index}`, ...material })),
      stocks: stocks.map(({ material, quantity, offcut, ...stock }, index) => ({
        ...stock,
        id: `s${index}`,
        label: 'Доска',
        materialId: id(material),
        quantity: offcut ? (quantity ?? 1) : quantity,
        origin: offcut ? 'offcut' : 'new',
      })),
      parts: [...parts.values()],
    }
  })

/**
 * Both bounds can come out, and `to` must not be below `from`. From 1 to 4, a state of half the
 * range gives 1 + floor(0.5 * 4) = 3.
 */
function seededRandom(seed: number): (from: number, to: number) => number {
  let state = seed
  return (from, to) => {
    // The unsigned shift wraps the sum into 0 to 2^32 - 1. The fraction thus stays below 1, and
    // the result cannot pass `to`.
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0
    return from + Math.floor((state / 2 ** 32) * (to - from + 1))
  }
}

/**
 * Equal lengths become one row with their count, in order of first appearance: 300, 500, 300 gives
 * [300, 2] and [500, 1].
 */
function orderOfPieces(lengths: number[], boardMm: number): CuttingInput {
  const counts = Map.groupBy(lengths, length => length)
  return boardOrder(
    [...counts].map(([length, pieces]) => [length, pieces.length]),
    [{ lengthMm: boardMm }],
  )
}

/** So many part rows with lengths and quantities from these ranges. */
export function randomParts(
  rows: number,
  [shortestMm, longestMm]: [number, number],
  mostPieces: number,
): [lengthMm: number, quantity: number][] {
  // The number of rows is also the seed, so orders of different sizes differ in more than their
  // length.
  const random = seededRandom(rows)
  return Array.from({ length: rows }, () => [random(shortestMm, longestMm), random(1, mostPieces)])
}

/** So many whole boards cut up with less than one board of waste in all: no plan can do with fewer. */
export function plantedOrder(seed: number, boards: number): CuttingInput {
  const random = seededRandom(seed)
  // Ten boards may waste 599 each, 5990 in all. The pieces then measure at least 54010, more than
  // nine boards of 6000 hold.
  const mostWaste = Math.floor(5999 / boards)
  const lengths: number[] = []
  for (let board = 0; board < boards; board++) {
    let left = 6000 - random(0, mostWaste)
    // A cut needs more than 600 left, so that it can leave at least 300 on both sides; at 601 the
    // piece is 300 or 301.
    for (let cuts = random(1, 4); cuts > 0 && left > 600; cuts--) {
      const length = random(300, left - 300)
      lengths.push(length)
      left -= length
    }
    lengths.push(left)
  }
  return orderOfPieces(lengths, 6000)
}

/** Boards cut into three pieces each, near a third of their length and without any waste. */
export function tripletOrder(seed: number, boards: number): CuttingInput {
  const random = seededRandom(seed)
  const lengths = Array.from({ length: boards }, () => {
    // The short piece takes at most half of what the long one leaves, so the third is never
    // shorter than it. A long piece of 400 allows 250 to 300 and leaves 300 to 350.
    const long = random(380, 490)
    const short = random(250, Math.floor((1000 - long) / 2))
    return [long, short, 1000 - long - short]
  })
  return orderOfPieces(lengths.flat(), 1000)
}

export const realHost: SearchHost = { now: () => performance.now(), turn: () => Promise.resolve() }

/** A clock that moves only when it is read. */
export function steppingHost(stepMs: number): SearchHost & { wait(ms: number): void } {
  // Reading and waiting move the same time, and the first read already gives one step. With steps
  // of 5, a read, a wait of 20 and a read give 5 and 30.
  let time = 0
  return {
    now: () => (time += stepMs),
    turn: () => Promise.resolve(),
    wait: ms => {
      time += ms
    },
  }
}
