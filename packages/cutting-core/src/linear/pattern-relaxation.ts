import type { BoardProfile } from './board-profiles.ts'
import { CoveringProgram } from './covering-program.ts'
import { PatternPricer } from './pattern-pricer.ts'

export interface UsedPattern {
  profile: number
  counts: [group: number, pieces: number][]
  /** Boards cut this way; parts of a board are allowed. */
  amount: number
}

/** An unplaced piece costs more than any board. */
const unplacedCost = 10
const weightScale = 2 ** 24
const tolerance = 1e-6

/**
 * The cutting order with parts of boards allowed: how much of which pattern takes all pieces on the fewest
 * new boards. Patterns are found as they are needed, by the prices that the pieces have so far.
 */
export class PatternRelaxation {
  private readonly sizes: Float64Array
  private readonly profiles: BoardProfile[]
  private readonly costs: number[]
  /** The program's row that limits the boards of a profile, or −1. */
  private readonly limits: Int32Array
  private readonly pricers = new Map<number, PatternPricer>()
  private readonly program: CoveringProgram
  private readonly firstPattern: number
  private readonly patternProfiles: number[] = []
  private readonly patterns: [number, number][][] = []
  private readonly demands: Float64Array
  private readonly counts: Int32Array
  private readonly weights: Float64Array
  private phase: 'repair' | 'improve' | 'price' | 'weigh' = 'repair'
  /** Proven least number of new boards for the pieces that were solved first; undefined until then. */
  leastNewBoards: number | undefined
  private pricing: PatternPricer[] = []

  constructor(sizes: Float64Array, profiles: BoardProfile[]) {
    const groups = sizes.length
    const longest = Math.max(...profiles.map(profile => profile.length))
    this.sizes = sizes
    this.profiles = profiles
    // New boards count first; of equally many the shorter ones are better.
    this.costs = profiles.map(({ isNew, length }) =>
      isNew ? 1 + length / longest / 1000 : length / longest / 10_000,
    )
    let rows = groups
    this.limits = Int32Array.from(profiles, ({ supply }) => (Number.isFinite(supply) ? rows++ : -1))
    for (const { kerf } of profiles) {
      if (this.pricers.has(kerf)) continue
      const rooms = profiles.filter(profile => profile.kerf === kerf).map(({ room }) => room)
      this.pricers.set(kerf, new PatternPricer(sizes, kerf, Math.max(...rooms)))
    }
    this.program = new CoveringProgram(rows, groups, unplacedCost)
    this.firstPattern = this.program.columns
    this.demands = new Float64Array(rows)
    this.counts = new Int32Array(groups)
    this.weights = new Float64Array(groups)
  }

  /** False when the lengths are too fine for the tables. */
  get feasible(): boolean {
    return [...this.pricers.values()].every(pricer => pricer.feasible)
  }

  /** Starts to solve for these pieces and these boards of each profile. */
  restart(counts: Int32Array, supplies: number[]): void {
    this.counts.set(counts)
    this.demands.set(counts)
    for (const [profile, row] of this.limits.entries()) if (row >= 0) this.demands[row] = supplies[profile]!
    if (this.patterns.length === 0) for (const profile of this.profiles.keys()) this.addFirstPatterns(profile)
    this.program.setDemands(this.demands)
    this.phase = 'repair'
  }

  /** Patterns to begin with: boards of the profile filled with the longest pieces left, until none is left. */
  private addFirstPatterns(profile: number): void {
    const { room, kerf } = this.profiles[profile]!
    const left = this.counts.slice()
    const fits = (group: number) => this.sizes[group]! + kerf <= room
    for (let first = 0; first < left.length; ) {
      if (left[first] === 0 || !fits(first)) {
        first++
        continue
      }
      const pattern: [number, number][] = []
      let free = room
      for (let group = first; group < left.length; group++) {
        const pieces = Math.min(left[group]!, Math.floor(free / (this.sizes[group]! + kerf)))
        if (pieces === 0) continue
        pattern.push([group, pieces])
        free -= pieces * (this.sizes[group]! + kerf)
      }
      const copies = Math.min(...pattern.map(([group, pieces]) => Math.floor(left[group]! / pieces)))
      for (const [group, pieces] of pattern) left[group]! -= pieces * copies
      this.addPattern(profile, pattern)
    }
  }

  private addPattern(profile: number, pattern: [number, number][]): void {
    const limit = this.limits[profile]!
    this.program.addColumn(limit >= 0 ? [...pattern, [limit, 1]] : pattern, this.costs[profile]!)
    this.patterns.push(pattern)
    this.patternProfiles.push(profile)
  }

  /** Does one small part of the work; true when the amounts are the best possible. */
  step(): boolean {
    switch (this.phase) {
      case 'repair':
        if (!this.program.repairStep()) this.phase = 'improve'
        return false
      case 'improve':
        if (!this.program.improveStep()) {
          this.phase = 'price'
          this.startPricing(price => price)
        }
        return false
      case 'price':
        if (!this.priceStep()) return false
        return this.finishPricing()
      case 'weigh':
        if (!this.priceStep()) return false
        this.leastNewBoards = this.weighBoards()
        this.phase = 'improve'
        return false
    }
  }

  private finishPricing(): boolean {
    const added = this.addPatterns()
    if (this.leastNewBoards === undefined && (!added || this.isSettled())) {
      this.phase = 'weigh'
      this.startPricing(price => Math.floor(price * weightScale))
      return false
    }
    this.phase = 'improve'
    return !added
  }

  private startPricing(weigh: (price: number) => number): void {
    for (let group = 0; group < this.weights.length; group++) {
      this.weights[group] = weigh(Math.max(0, this.program.prices[group]!))
    }
    this.pricing = [...this.pricers.values()]
    for (const pricer of this.pricing) pricer.restart()
  }

  private priceStep(): boolean {
    if (this.pricing[0]!.step(this.counts, this.weights)) this.pricing.shift()
    return this.pricing.length === 0
  }

  /** Whether better patterns would save no whole board any more, so that the bound is as good as it gets. */
  private isSettled(): boolean {
    const newBoards = this.solution()?.reduce(
      (sum, { profile, amount }) => sum + (this.profiles[profile]!.isNew ? amount : 0),
      0,
    )
    return newBoards !== undefined && Math.ceil(newBoards - tolerance) <= this.weighBoards()
  }

  /** Adds the patterns that would save something. */
  private addPatterns(): boolean {
    let added = false
    for (const [index, { room, kerf }] of this.profiles.entries()) {
      const pricer = this.pricers.get(kerf)!
      const limit = this.limits[index]!
      const limitPrice = limit >= 0 ? this.program.prices[limit]! : 0
      if (pricer.mostValue(room) + limitPrice <= this.costs[index]! + tolerance) continue
      const pattern = pricer.pattern(room)
      this.addPattern(index, pattern)
      added = true
    }
    return added
  }

  /** The patterns of the solution; undefined when the boards do not suffice for the pieces. */
  solution(): UsedPattern[] | undefined {
    const { basis, amounts } = this.program
    const used: UsedPattern[] = []
    for (const [place, column] of basis.entries()) {
      const amount = amounts[place]!
      if (amount <= tolerance) continue
      if (column < this.counts.length) return undefined
      const pattern = column - this.firstPattern
      if (pattern < 0) continue
      used.push({ profile: this.patternProfiles[pattern]!, counts: this.patterns[pattern]!, amount })
    }
    return used
  }

  /**
   * Every piece has a whole weight by its price, and no board can hold more weight than the most valuable
   * pattern of its profile; so the boards must make up the weight of the order between them. That is exact,
   * however inexact the prices are.
   */
  private weighBoards(): number {
    let weight = this.weights.reduce((sum, value, group) => sum + value * this.counts[group]!, 0)
    const fresh: { most: number; supply: number }[] = []
    for (const { room, kerf, isNew, supply } of this.profiles) {
      const most = this.pricers.get(kerf)!.mostValue(room)
      if (most === 0) continue
      if (isNew) fresh.push({ most, supply })
      else weight -= most * supply
    }
    let boards = 0
    for (const { most, supply } of fresh.sort((a, b) => b.most - a.most)) {
      if (weight <= 0) break
      const taken = Math.min(supply, Math.ceil(weight / most))
      boards += taken
      weight -= taken * most
    }
    return boards
  }
}
