import { largestFills } from './largest-fill.ts'
import type { MaterialModel } from './material-model.ts'

/** Rows from the most valuable down, with what one board of each is worth. */
interface BoardValues {
  values: Float64Array
  order: Int32Array
}

function rankRows(values: Float64Array): BoardValues {
  const order = Int32Array.from(values.keys()).sort((a, b) => values[b]! - values[a]! || a - b)
  return { values, order }
}

/** Bounds on boards and pieces in any state of one material's search; every call is linear in its rows. */
export class BoardBounds {
  readonly #model: MaterialModel
  readonly #byCapacity: BoardValues
  readonly #byLength: BoardValues
  readonly #uniformKerf: boolean
  readonly #fills = new Map<number, BoardValues>()
  readonly #pieceCounts: (BoardValues | undefined)[] = []
  /** Sums over the chosen pieces of all larger groups: how many, and how long with a kerf each. */
  readonly #countBefore: Float64Array
  readonly #lengthBefore: Float64Array

  constructor(model: MaterialModel) {
    this.#model = model
    this.#byCapacity = rankRows(model.capacities)
    this.#byLength = rankRows(model.lengths)
    this.#uniformKerf = model.kerfs.every(kerf => kerf === model.kerfs[0])
    this.#countBefore = new Float64Array(model.sizes.length + 1)
    this.#lengthBefore = new Float64Array(model.sizes.length + 1)
  }

  /** The largest sum of (size + kerf) that pieces of this material can fill one board of the row with. */
  maximumFill(row: number, kerf: number): number {
    return this.#fillsFor(kerf).values[row]!
  }

  #fillsFor(kerf: number): BoardValues {
    let fills = this.#fills.get(kerf)
    if (!fills) {
      const rooms = this.#model.capacities.map(capacity => capacity + kerf)
      fills = rankRows(largestFills(this.#model, rooms, kerf))
      this.#fills.set(kerf, fills)
    }
    return fills
  }

  #piecesPerBoard(group: number): BoardValues {
    let counts = this.#pieceCounts[group]
    if (!counts) {
      const { capacities, kerfs, sizes } = this.#model
      const values = capacities.map((capacity, row) =>
        Math.floor((capacity + kerfs[row]!) / (sizes[group]! + kerfs[row]!)),
      )
      counts = this.#uniformKerf ? { values, order: this.#byCapacity.order } : rankRows(values)
      this.#pieceCounts[group] = counts
    }
    return counts
  }

  /** The fewest boards whose values reach the amount. */
  #cover(amount: number, { values, order }: BoardValues, boardsLeft: Int32Array): number {
    let boards = 0
    for (let index = 0; index < order.length && amount > 0; index++) {
      const row = order[index]!
      const value = values[row]!
      if (value <= 0) break
      const taken = Math.min(boardsLeft[row]!, Math.ceil(amount / value))
      boards += taken
      amount -= taken * value
    }
    return amount > 0 ? Number.POSITIVE_INFINITY : boards
  }

  #largestCapacity(boardsLeft: Int32Array): number {
    for (const row of this.#byCapacity.order) {
      if (boardsLeft[row]! > 0) return this.#model.capacities[row]!
    }
    return 0
  }

  #smallestKerf(boardsLeft: Int32Array): number {
    const { kerfs } = this.#model
    let smallest = Number.POSITIVE_INFINITY
    for (let row = 0; row < kerfs.length; row++) {
      if (boardsLeft[row]! > 0 && kerfs[row]! < smallest) smallest = kerfs[row]!
    }
    return smallest
  }

  /** No more pieces than this can still be placed. */
  upperCount(counts: Int32Array, boardsLeft: Int32Array): number {
    const { sizes } = this.#model
    const kerf = this.#smallestKerf(boardsLeft)
    if (kerf === Number.POSITIVE_INFINITY) return 0
    const largest = this.#largestCapacity(boardsLeft)
    const fills = this.#fillsFor(kerf).values
    let room = 0
    for (let row = 0; row < fills.length; row++) room += boardsLeft[row]! * fills[row]!
    let placeable = 0
    for (let group = sizes.length - 1; group >= 0 && sizes[group]! <= largest; group--) {
      const weight = sizes[group]! + kerf
      const placed = Math.min(counts[group]!, Math.floor(room / weight))
      placeable += placed
      room -= placed * weight
    }
    return placeable
  }

  /** No fewer boards than this take `target` more pieces; infinite when they cannot be taken. */
  bounds(counts: Int32Array, boardsLeft: Int32Array, target: number): number {
    if (target === 0) return 0
    const { sizes } = this.#model
    const countBefore = this.#countBefore
    const lengthBefore = this.#lengthBefore
    const groups = sizes.length
    const largest = this.#largestCapacity(boardsLeft)

    const kerf = this.#smallestKerf(boardsLeft)

    // The smallest pieces are the easiest to take: all of the groups after `edge`, some of `edge` itself.
    let edge = groups
    let missing = target
    while (missing > 0 && edge > 0 && sizes[edge - 1]! <= largest) missing -= counts[--edge]!
    if (missing > 0) return Number.POSITIVE_INFINITY
    countBefore[edge] = 0
    lengthBefore[edge] = 0
    for (let group = edge; group < groups; group++) {
      const chosen = group === edge ? counts[group]! + missing : counts[group]!
      countBefore[group + 1] = countBefore[group]! + chosen
      lengthBefore[group + 1] = lengthBefore[group]! + chosen * (sizes[group]! + kerf)
    }

    let boards = this.#cover(lengthBefore[groups]!, this.#fillsFor(kerf), boardsLeft)
    for (let group = edge; group < groups; group++) {
      if (countBefore[group + 1] === countBefore[group]) continue
      const needed = this.#cover(countBefore[group + 1]!, this.#piecesPerBoard(group), boardsLeft)
      if (needed > boards) boards = needed
    }

    // Pieces too long to share a board with one another or with any piece down to `group`.
    const room = largest + kerf
    let alone = groups
    for (let group = edge; group < groups; group++) {
      const least = sizes[group]! + kerf
      if (2 * least > room || countBefore[group + 1] === countBefore[group]) continue
      if (alone > group) alone = group
      while (alone > edge && sizes[alone - 1]! + kerf <= room - least) alone--
      const others = Math.max(
        Math.ceil((lengthBefore[group + 1]! - lengthBefore[alone]!) / room),
        Math.ceil((countBefore[group + 1]! - countBefore[alone]!) / Math.floor(room / least)),
      )
      const needed = countBefore[alone]! + others
      if (needed > boards) boards = needed
    }
    return boards
  }

  /** The same for new boards. */
  newBounds(counts: Int32Array, boardsLeft: Int32Array, target: number): number {
    if (!this.#model.hasWarehouse) return this.bounds(counts, boardsLeft, target)
    if (target === 0) return 0
    const { sizes, capacities, isNew } = this.#model
    const largest = this.#largestCapacity(boardsLeft)
    let length = 0
    let missing = target
    for (let group = sizes.length - 1; group >= 0 && missing > 0 && sizes[group]! <= largest; group--) {
      const chosen = Math.min(missing, counts[group]!)
      length += chosen * sizes[group]!
      missing -= chosen
    }
    if (missing > 0) return Number.POSITIVE_INFINITY
    let offcuts = 0
    for (let row = 0; row < capacities.length; row++) {
      if (isNew[row]) continue
      offcuts += boardsLeft[row]!
      length -= boardsLeft[row]! * capacities[row]!
    }
    let fresh = 0
    for (const row of this.#byCapacity.order) {
      if (length <= 0) break
      if (!isNew[row]) continue
      const taken = Math.min(boardsLeft[row]!, Math.ceil(length / capacities[row]!))
      fresh += taken
      length -= taken * capacities[row]!
    }
    if (length > 0) return Number.POSITIVE_INFINITY
    return Math.max(fresh, this.bounds(counts, boardsLeft, target) - offcuts, 0)
  }

  /** The least stock length of so many boards; infinite when fewer are left. */
  cheapest(boardsLeft: Int32Array, boards: number): number {
    const { values, order } = this.#byLength
    let length = 0
    for (let index = order.length - 1; index >= 0 && boards > 0; index--) {
      const taken = Math.min(boards, boardsLeft[order[index]!]!)
      length += taken * values[order[index]!]!
      boards -= taken
    }
    return boards > 0 ? Number.POSITIVE_INFINITY : length
  }
}
