import type { BoardProfile } from './board-profiles.ts'
import { PatternPricer, type PricingTables } from './pattern-pricer.ts'

/** Cells of one table over all sizes. */
const MOST_CHOICES = 24_000_000
/** More kerfs than this share the memory and the time of so many tables. */
const MOST_TABLES = 4

/** The most valuable pattern of every profile; one table serves all profiles of a kerf. */
export class PricerSet {
  readonly #profiles: BoardProfile[]
  readonly #pricers = new Map<number, PatternPricer>()
  readonly #weights: Float64Array
  #waiting: PatternPricer[] = []

  constructor(sizes: Float64Array, profiles: BoardProfile[], mostCells: number, tables: PricingTables) {
    this.#profiles = profiles
    this.#weights = new Float64Array(sizes.length)
    const rooms = new Map<number, number>()
    for (const { kerf, room } of profiles) rooms.set(kerf, Math.max(room, rooms.get(kerf) ?? 0))
    const cells = Math.min(mostCells, MOST_CHOICES / sizes.length) * Math.min(1, MOST_TABLES / rooms.size)
    for (const [kerf, room] of rooms) {
      this.#pricers.set(kerf, new PatternPricer(sizes, kerf, room, cells, tables))
    }
  }

  get isExact(): boolean {
    return [...this.#pricers.values()].every(pricer => pricer.isExact)
  }

  /** Size of its tables, which is what it takes to fill them. */
  get cells(): number {
    return [...this.#pricers.values()].reduce((sum, pricer) => sum + pricer.cells, 0)
  }

  /** Starts to look for patterns with these values of the pieces. */
  restart(worth: (group: number) => number): void {
    for (let group = 0; group < this.#weights.length; group++) this.#weights[group] = worth(group)
    this.#waiting = [...this.#pricers.values()]
    for (const pricer of this.#waiting) pricer.restart()
  }

  /** Weighs up one size on one table; true when all are done. */
  step(counts: Int32Array): boolean {
    if (this.#waiting[0]!.step(counts, this.#weights)) this.#waiting.shift()
    return this.#waiting.length === 0
  }

  mostValue({ kerf, room }: BoardProfile): number {
    return this.#pricers.get(kerf)!.mostValue(room)
  }

  pattern({ kerf, room }: BoardProfile): [group: number, pieces: number][] {
    return this.#pricers.get(kerf)!.pattern(room)
  }

  /** Patterns of a profile that are worth more than `least`: the best of all, or the best with each size. */
  patterns(profile: BoardProfile, counts: Int32Array, least: number, many: boolean): [number, number][][] {
    const { kerf, room } = profile
    const pricer = this.#pricers.get(kerf)!
    if (pricer.mostValue(room) <= least) return []
    const patterns = new Map<string, [number, number][]>()
    const add = (pattern: [number, number][]) => patterns.set(pattern.join(), pattern)
    add(pricer.pattern(room))
    for (let group = 0; many && group < counts.length; group++) {
      if (counts[group] === 0 || pricer.mostValueWith(group, room, this.#weights[group]!) <= least) continue
      const pattern = pricer.patternWith(group, room)
      if (pattern.every(([other, pieces]) => pieces <= counts[other]!)) add(pattern)
    }
    return [...patterns.values()]
  }

  /**
   * The fewest new boards that can carry the value of these pieces, when no board carries more than the most
   * valuable pattern of its profile; infinite when all boards cannot. With whole values that is exact,
   * whatever the values are.
   */
  leastNewBoards(counts: Int32Array): number {
    let value = this.#weights.reduce((sum, weight, group) => sum + weight * counts[group]!, 0)
    const fresh: { most: number; supply: number }[] = []
    for (const profile of this.#profiles) {
      const most = this.mostValue(profile)
      if (most === 0) continue
      if (profile.isNew) fresh.push({ most, supply: profile.supply })
      else value -= most * profile.supply
    }
    let boards = 0
    for (const { most, supply } of fresh.sort((a, b) => b.most - a.most)) {
      if (value <= 0) break
      const taken = Math.min(supply, Math.ceil(value / most))
      boards += taken
      value -= taken * most
    }
    return value > 0 ? Number.POSITIVE_INFINITY : boards
  }
}
