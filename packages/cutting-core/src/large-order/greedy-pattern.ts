import type { PatternNumbers } from './problem.ts'

/**
 * The sizes of one material in the order in which a board takes them. Looking for the next one that fits
 * skips those that are too long and those that have run out.
 */
class SizesInTurn {
  readonly groups: Int32Array
  readonly #sizes: Float64Array
  readonly #longestFirst: boolean
  /** For each place itself or, once its pieces have run out, a later one. */
  readonly #open: Int32Array

  constructor({ groupMaterials, sizes }: PatternNumbers, material: number, longestFirst: boolean) {
    const groups = [...groupMaterials.keys()].filter(group => groupMaterials[group] === material)
    this.groups = Int32Array.from(longestFirst ? groups : groups.reverse())
    this.#sizes = Float64Array.from(this.groups, group => sizes[group]!)
    this.#longestFirst = longestFirst
    this.#open = Int32Array.from({ length: groups.length + 1 }, (_, place) => place)
  }

  /** The first place from the given one on whose pieces are no longer than `room`; the end when there is none. */
  nextFitting(from: number, room: number): number {
    const sizes = this.#sizes
    const open = this.#open
    let place = from
    if (this.#longestFirst) {
      for (let end = sizes.length; place < end; ) {
        const middle = (place + end) >> 1
        if (sizes[middle]! > room) place = middle + 1
        else end = middle
      }
    }
    while (open[place] !== place) {
      open[place] = open[open[place]!]!
      place = open[place]!
    }
    return sizes[place]! > room ? sizes.length : place
  }

  close(place: number): void {
    this.#open[place] = place + 1
  }
}

/** Fills single boards with the pieces left, as many of each size in turn as fit. */
export class GreedyPatterns {
  readonly #numbers: PatternNumbers
  readonly #left: Int32Array
  readonly #materials: Map<number, SizesInTurn>

  constructor(numbers: PatternNumbers, left: Int32Array, longestFirst: boolean) {
    this.#numbers = numbers
    this.#left = left
    this.#materials = new Map(
      [...new Set(numbers.rowMaterials)].map(material => [
        material,
        new SizesInTurn(numbers, material, longestFirst),
      ]),
    )
  }

  /** What a board of the row takes; `fill` is the length of its pieces with a kerf each. */
  fillBoard(row: number): { counts: [group: number, pieces: number][]; fill: number } {
    const left = this.#left
    const { sizes, capacities, kerfs, rowMaterials } = this.#numbers
    const kerf = kerfs[row]!
    const turn = this.#materials.get(rowMaterials[row]!)!
    const room = capacities[row]! + kerf
    const counts: [number, number][] = []
    let free = room
    for (let place = turn.nextFitting(0, free - kerf); place < turn.groups.length; ) {
      const group = turn.groups[place]!
      if (left[group] === 0) turn.close(place)
      else {
        const pieces = Math.min(left[group]!, Math.floor(free / (sizes[group]! + kerf)))
        counts.push([group, pieces])
        free -= pieces * (sizes[group]! + kerf)
      }
      place = turn.nextFitting(place + 1, free - kerf)
    }
    return { counts, fill: room - free }
  }
}
