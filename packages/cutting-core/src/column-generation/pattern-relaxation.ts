import type { BoardProfile } from './board-profiles.ts'
import { CoveringProgram } from './covering-program.ts'
import type { PricingTables } from './pattern-pricer.ts'
import { PricerSet } from './pricer-set.ts'

export interface UsedPattern {
  profile: number
  counts: [group: number, pieces: number][]
  /** Boards cut this way; parts of a board are allowed. */
  amount: number
}

/** What is saved: new boards, or the length of no more than so many. */
export type Saving = 'boards' | 'length'

/** An unplaced piece costs more than any board, and than the length that a spare board can save. */
const UNPLACED_COSTS = { boards: 10, length: 100 }
const WEIGHT_SCALE = 2 ** 24
const TOLERANCE = 1e-6
/** Costs differ by up to this much, since equal ones would send the solver round in circles. */
const SPREAD = 1e-5
const FINE_CELLS = 200_000
const COARSE_CELLS = 8000
/** Patterns of the first solution that cost this much more than they save are of no use to later ones. */
const COSTLY_BY = 0.001
/** With more profiles than this, one pattern of each is enough at a time. */
const FEW_PROFILES = 8

/**
 * The cutting order with parts of boards allowed: how much of which pattern takes all pieces on the fewest
 * or the shortest new boards. Patterns are found as they are needed, by the prices that the pieces have so far.
 */
export class PatternRelaxation {
  readonly #sizes: Float64Array
  readonly #profiles: BoardProfile[]
  readonly #costs: number[]
  readonly #smallestKerf: number
  /** The program's row that limits the boards of a profile, or −1. */
  readonly #limits: Int32Array
  /** The row that limits all new boards together when their length is saved, or −1. */
  readonly #newLimit: number
  readonly #fine: PricerSet
  /** Finds most patterns in a fraction of the time; absent when the fine one is no slower. */
  readonly #coarse: PricerSet | undefined
  #pricers: PricerSet
  readonly #program: CoveringProgram
  readonly #firstPattern: number
  readonly #patternProfiles: number[] = []
  readonly #patterns: [number, number][][] = []
  readonly #demands: Float64Array
  readonly #counts: Int32Array
  #enough = -1
  /** A repair that goes round in circles is given up; its plan will be poor, but never wrong. */
  #repairsLeft = 0
  #phase: 'repair' | 'improve' | 'price' | 'weigh' = 'repair'
  /** Proven least number of new boards for the pieces that are solved first; final with their solution. */
  leastNewBoards = 0
  #isFirst = true

  constructor(sizes: Float64Array, profiles: BoardProfile[], tables: PricingTables, saving: Saving) {
    const groups = sizes.length
    const longest = Math.max(...profiles.map(profile => profile.length))
    this.#sizes = sizes
    this.#profiles = profiles
    this.#costs = profiles.map(({ isNew, length }) => {
      const share = length / longest
      if (!isNew) return share / 10_000
      return saving === 'length' ? share : 1 + share / 1000
    })
    this.#smallestKerf = Math.min(...profiles.map(({ kerf }) => kerf))
    let rows = groups
    this.#limits = Int32Array.from(profiles, ({ supply }) => (Number.isFinite(supply) ? rows++ : -1))
    this.#newLimit = saving === 'length' ? rows++ : -1
    this.#fine = new PricerSet(sizes, profiles, FINE_CELLS, tables)
    const coarse = new PricerSet(sizes, profiles, COARSE_CELLS, tables)
    this.#coarse = this.#fine.cells > 4 * coarse.cells ? coarse : undefined
    this.#pricers = this.#fine
    this.#program = new CoveringProgram(rows, groups, UNPLACED_COSTS[saving])
    this.#firstPattern = this.#program.columns
    this.#demands = new Float64Array(rows)
    this.#counts = new Int32Array(groups)
  }

  get #savesLength(): boolean {
    return this.#newLimit >= 0
  }

  get patternCount(): number {
    return this.#patterns.length
  }

  /**
   * Starts to solve for these pieces and these boards of each profile. `newBoards` are enough to stop looking
   * for patterns when boards are saved, and the most that may be taken when length is.
   */
  restart(counts: Int32Array, supplies: number[], newBoards: number): void {
    if (this.#savesLength) this.#demands[this.#newLimit] = newBoards
    else this.#enough = newBoards
    this.#counts.set(counts)
    this.#demands.set(counts)
    for (const [profile, row] of this.#limits.entries()) if (row >= 0) this.#demands[row] = supplies[profile]!
    if (this.#patterns.length === 0) this.#addFirstPatterns()
    this.#program.setDemands(this.#demands)
    this.#phase = 'repair'
    if (this.#isFirst) this.#weighBoards(group => this.#sizes[group]! + this.#smallestKerf)
    this.#repairsLeft = 50 * this.#demands.length
  }

  /** Patterns to begin with: the longest boards filled with the longest pieces left, until none is left. */
  #addFirstPatterns(): void {
    const rooms = this.#profiles.map(({ isNew, room }) => (isNew ? room : 0))
    const profile = rooms.indexOf(Math.max(...rooms))
    const { room, kerf } = this.#profiles[profile]!
    const left = this.#counts.slice()
    const fits = (group: number) => this.#sizes[group]! + kerf <= room
    for (let first = 0; first < left.length; ) {
      if (left[first] === 0 || !fits(first)) {
        first++
        continue
      }
      const pattern: [number, number][] = []
      let free = room
      for (let group = first; group < left.length; group++) {
        const pieces = Math.min(left[group]!, Math.floor(free / (this.#sizes[group]! + kerf)))
        if (pieces === 0) continue
        pattern.push([group, pieces])
        free -= pieces * (this.#sizes[group]! + kerf)
      }
      const copies = Math.min(...pattern.map(([group, pieces]) => Math.floor(left[group]! / pieces)))
      for (const [group, pieces] of pattern) left[group]! -= pieces * copies
      this.#addPattern(profile, pattern)
    }
  }

  /** The program's rows that a board of the profile counts in. */
  #limitsOf(profile: number): number[] {
    return [this.#limits[profile]!, this.#profiles[profile]!.isNew ? this.#newLimit : -1].filter(
      row => row >= 0,
    )
  }

  #addPattern(profile: number, pattern: [number, number][]): void {
    const limits = this.#limitsOf(profile).map((row): [number, number] => [row, 1])
    const cost = this.#costs[profile]! + SPREAD * ((this.#patterns.length * 0.618034) % 1)
    this.#program.addColumn([...pattern, ...limits], cost)
    this.#patterns.push(pattern)
    this.#patternProfiles.push(profile)
  }

  /** Does one small part of the work; true when the amounts are the best possible. */
  step(): boolean {
    switch (this.#phase) {
      case 'repair':
        if (!this.#program.repairStep() || --this.#repairsLeft === 0) this.#phase = 'improve'
        return false
      case 'improve':
        if (this.#program.improveStep()) return false
        if (this.#isEnough()) {
          this.#isFirst = false
          return true
        }
        this.#startPricing(this.#coarse ?? this.#fine)
        return false
      case 'price':
        return this.#pricers.step(this.#counts) && this.#finishPricing()
      case 'weigh':
        if (!this.#fine.step(this.#counts)) return false
        this.leastNewBoards = Math.max(this.leastNewBoards, this.#fine.leastNewBoards(this.#counts))
        this.#enough = Math.max(this.#enough, this.leastNewBoards)
        this.#phase = 'repair'
        return this.leastNewBoards === Number.POSITIVE_INFINITY
    }
  }

  #startPricing(pricers: PricerSet): void {
    this.#phase = 'price'
    this.#pricers = pricers
    pricers.restart(group => this.#priceOf(group))
  }

  #priceOf(group: number): number {
    return Math.max(0, this.#program.prices[group]!)
  }

  /** Uses the patterns found; true when there is nothing better. */
  #finishPricing(): boolean {
    const added = this.#addPatterns()
    if (this.#pricers === this.#coarse) {
      if (added) this.#phase = 'improve'
      else this.#startPricing(this.#fine)
      return false
    }
    this.#phase = 'improve'
    if (!this.#isFirst) return !added
    if (!added || this.#isSettled()) {
      this.#isFirst = false
      this.#program.dropCostlyColumns(this.#firstPattern, COSTLY_BY)
      this.#weighBoards(group => Math.floor(this.#priceOf(group) * WEIGHT_SCALE))
    }
    return false
  }

  /** Proves a number of boards by whole values of the pieces: their lengths at first, then their prices. */
  #weighBoards(worth: (group: number) => number): void {
    if (!this.#fine.isExact || this.#savesLength) return
    this.#phase = 'weigh'
    this.#fine.restart(worth)
  }

  /** New boards that the amounts come to; infinite while a piece has none. */
  newBoards(): number {
    return this.#sumOfNewBoards(() => 1)
  }

  newLength(): number {
    return this.#sumOfNewBoards(({ length }) => length)
  }

  #sumOfNewBoards(measure: (profile: BoardProfile) => number): number {
    const { basis, amounts } = this.#program
    let sum = 0
    for (const [place, column] of basis.entries()) {
      if (column < this.#counts.length && amounts[place]! > TOLERANCE) return Number.POSITIVE_INFINITY
      const profile = this.#profiles[this.#patternProfiles[column - this.#firstPattern] ?? -1]
      if (profile?.isNew) sum += amounts[place]! * measure(profile)
    }
    return sum
  }

  #isEnough(): boolean {
    const boards = this.newBoards()
    return Number.isFinite(boards) && boards <= this.#enough + TOLERANCE
  }

  /** Whether better patterns would save no whole board any more, so that the bound is as good as it gets. */
  #isSettled(): boolean {
    if (this.#savesLength) return false
    return Math.ceil(this.newBoards() - TOLERANCE) <= this.#fine.leastNewBoards(this.#counts)
  }

  /** Adds the patterns that would save something. */
  #addPatterns(): boolean {
    let added = false
    const many = this.#isFirst && this.#profiles.length <= FEW_PROFILES
    for (const [index, profile] of this.#profiles.entries()) {
      const limitPrice = this.#limitsOf(index).reduce((sum, row) => sum + this.#program.prices[row]!, 0)
      const least = this.#costs[index]! + 2 * SPREAD - limitPrice
      for (const pattern of this.#pricers.patterns(profile, this.#counts, least, many)) {
        this.#addPattern(index, pattern)
        added = true
      }
    }
    return added
  }

  /** The patterns of the solution; undefined when the boards do not suffice for the pieces. */
  solution(): UsedPattern[] | undefined {
    const { basis, amounts } = this.#program
    const used: UsedPattern[] = []
    for (const [place, column] of basis.entries()) {
      const amount = amounts[place]!
      if (amount <= TOLERANCE) continue
      if (column < this.#counts.length) return undefined
      const pattern = column - this.#firstPattern
      if (pattern < 0) continue
      used.push({ profile: this.#patternProfiles[pattern]!, counts: this.#patterns[pattern]!, amount })
    }
    return used
  }
}
