import { CoveringProgram } from './covering-program.ts'
import { PatternPricer } from './pattern-pricer.ts'

/** One material in numbers: pieces from the longest down, and rows of boards. Lengths are in tenths. */
export interface PlanningProblem {
  sizes: Float64Array
  initialCounts: Int32Array
  lengths: Float64Array
  capacities: Float64Array
  kerfs: Float64Array
  isNew: Uint8Array
  initialStock: Int32Array
  unlimited: Uint8Array
}

/** Boards cut alike, from any of the rows that share a profile. */
export interface PlannedBoards {
  rows: number[]
  counts: [group: number, pieces: number][]
  copies: number
}

interface Profile {
  rows: number[]
  room: number
  pricer: PatternPricer
  isNew: boolean
  cost: number
  supply: number
  /** The program's row that limits its boards, or −1. */
  limit: number
}

/** An unplaced piece costs more than any board. */
const unplacedCost = 10
const weightScale = 2 ** 24
const tolerance = 1e-6

type Phase = 'repair' | 'improve' | 'price' | 'weigh' | 'round'

/**
 * Plans whole boards by the linear relaxation of the order: how much of each cutting pattern to use when
 * parts of boards were allowed. Its prices prove a lower bound on new boards; rounding its amounts down and
 * solving again for the rest gives plans that mostly reach that bound.
 */
export class PatternPlanner {
  /** No plan that places every piece needs fewer new boards. */
  bound = 0
  /** The last finished plan; it places every piece. */
  plan: PlannedBoards[] | undefined
  private readonly problem: PlanningProblem
  private readonly bestNewBoards: () => number
  private readonly profiles: Profile[]
  private readonly pricers: { kerf: number; pricer: PatternPricer }[] = []
  private readonly program: CoveringProgram
  private readonly firstPattern: number
  private readonly patternProfiles: Profile[] = []
  private readonly demands: Float64Array
  /** The pieces that some board can hold. */
  private readonly wanted: Int32Array
  private readonly left: Int32Array
  private readonly weights: Float64Array
  private phase: Phase = 'repair'
  private weighed = false
  private priced = 0
  private boards: PlannedBoards[] = []
  private newBoards = 0
  private rounds = 0
  private noise = 1

  /** Undefined when the order cannot be planned this way. */
  static for(problem: PlanningProblem, bestNewBoards: () => number): PatternPlanner | undefined {
    const planner = new PatternPlanner(problem, bestNewBoards)
    return planner.pricers.every(({ pricer }) => pricer.feasible) ? planner : undefined
  }

  private constructor(problem: PlanningProblem, bestNewBoards: () => number) {
    this.problem = problem
    this.bestNewBoards = bestNewBoards
    const groups = problem.sizes.length
    this.profiles = this.mergeRows()
    const limited = this.profiles.filter(profile => Number.isFinite(profile.supply))
    limited.forEach((profile, index) => {
      profile.limit = groups + index
    })
    this.program = new CoveringProgram(groups + limited.length, groups, unplacedCost)
    this.firstPattern = this.program.columns
    this.demands = new Float64Array(groups + limited.length)
    const longest = Math.max(...this.profiles.map(({ room, rows }) => room - problem.kerfs[rows[0]!]!))
    this.wanted = problem.initialCounts.map((count, group) => (problem.sizes[group]! <= longest ? count : 0))
    this.left = new Int32Array(groups)
    this.weights = new Float64Array(groups)
    this.startRound()
  }

  private mergeRows(): Profile[] {
    const { sizes, lengths, capacities, kerfs, isNew, initialStock, unlimited } = this.problem
    const longest = Math.max(...lengths)
    const profiles = new Map<string, Profile>()
    for (const [row, boards] of initialStock.entries()) {
      if (boards === 0) continue
      const kerf = kerfs[row]!
      const key = [lengths[row], capacities[row], kerf, isNew[row]].join()
      let profile = profiles.get(key)
      if (!profile) {
        const share = lengths[row]! / longest
        profile = {
          rows: [],
          room: capacities[row]! + kerf,
          pricer: this.pricerFor(kerf, sizes),
          isNew: isNew[row] === 1,
          // New boards count first; of equally many the shorter ones are better.
          cost: isNew[row] === 1 ? 1 + share / 1000 : share / 10_000,
          supply: 0,
          limit: -1,
        }
        profiles.set(key, profile)
      }
      profile.rows.push(row)
      profile.supply += unlimited[row] === 1 ? Number.POSITIVE_INFINITY : boards
    }
    return [...profiles.values()]
  }

  private pricerFor(kerf: number, sizes: Float64Array): PatternPricer {
    const known = this.pricers.find(entry => entry.kerf === kerf)
    if (known) return known.pricer
    const { capacities, kerfs } = this.problem
    const room = capacities.reduce(
      (most, capacity, row) => (kerfs[row] === kerf ? Math.max(most, capacity) : most),
      0,
    )
    const pricer = new PatternPricer(sizes, kerf, room + kerf)
    this.pricers.push({ kerf, pricer })
    return pricer
  }

  private startRound(): void {
    this.left.set(this.wanted)
    this.demands.set(this.left)
    for (const { limit, supply } of this.profiles) if (limit >= 0) this.demands[limit] = supply
    this.program.setDemands(this.demands)
    this.boards = []
    this.newBoards = 0
    this.phase = 'repair'
  }

  /** Does one small part of the work; true when the stock is too short for a plan. */
  step(): boolean {
    switch (this.phase) {
      case 'repair':
        if (!this.program.repairStep()) this.phase = 'improve'
        break
      case 'improve':
        if (!this.program.improveStep()) this.startPricing('price')
        break
      case 'price':
        if (this.priceStep() && !this.addPatterns()) {
          if (!this.weighed) this.startPricing('weigh')
          else this.phase = 'round'
        }
        break
      case 'weigh':
        if (this.priceStep()) {
          this.weighed = true
          this.bound = this.provenNewBoards()
          this.phase = 'round'
        }
        break
      case 'round':
        if (this.lacksBoards()) return true
        if (this.roundStep()) {
          this.rounds++
          this.startRound()
        }
    }
    return false
  }

  private lacksBoards(): boolean {
    const { basis, amounts } = this.program
    return (
      this.rounds === 0 &&
      basis.some((column, place) => column < this.left.length && amounts[place]! > tolerance)
    )
  }

  private startPricing(phase: 'price' | 'weigh'): void {
    this.phase = phase
    this.priced = 0
    for (let group = 0; group < this.weights.length; group++) {
      const price = Math.max(0, this.program.prices[group]!)
      this.weights[group] = phase === 'price' ? price : Math.floor(price * weightScale)
    }
    for (const { pricer } of this.pricers) pricer.restart()
  }

  private priceStep(): boolean {
    // The proof must hold for every plan of the whole order, not only for the rest of this round.
    const counts = this.phase === 'weigh' ? this.wanted : this.left
    if (this.pricers[this.priced]!.pricer.step(counts, this.weights)) this.priced++
    return this.priced === this.pricers.length
  }

  /** Adds the patterns that would make the program cheaper. */
  private addPatterns(): boolean {
    let added = false
    for (const profile of this.profiles) {
      const { limit, room, pricer, cost } = profile
      const price = limit >= 0 ? this.program.prices[limit]! : 0
      if (pricer.mostValue(room) + price <= cost + tolerance) continue
      const pattern = pricer.pattern(room)
      this.program.addColumn(limit >= 0 ? [...pattern, [limit, 1]] : pattern, cost)
      this.patternProfiles.push(profile)
      added = true
    }
    if (added) this.phase = 'improve'
    return added
  }

  /**
   * Every piece has a whole weight, and no board can hold more than its profile's most value; so the boards
   * must make up the weight of the order between them. Exact whatever the accuracy of the prices.
   */
  private provenNewBoards(): number {
    let weight = this.weights.reduce((sum, value, group) => sum + value * this.wanted[group]!, 0)
    const fresh: { most: number; supply: number }[] = []
    for (const { room, pricer, isNew, supply } of this.profiles) {
      const most = pricer.mostValue(room)
      if (isNew) fresh.push({ most, supply })
      else if (most > 0) weight -= most * supply
    }
    let boards = 0
    for (const { most, supply } of fresh.sort((a, b) => b.most - a.most)) {
      if (weight <= 0 || most === 0) break
      const taken = Math.min(supply, Math.ceil(weight / most))
      boards += taken
      weight -= taken * most
    }
    return boards
  }

  /** Turns the solved amounts into boards; true when the round is over, with a plan or without. */
  private roundStep(): boolean {
    const { program, firstPattern } = this
    let toCome = 0
    let chosen = -1
    let most = 0
    const whole: [column: number, copies: number][] = []
    for (let place = 0; place < program.rows; place++) {
      const column = program.basis[place]!
      const amount = program.amounts[place]!
      if (amount <= tolerance) continue
      if (column < this.left.length) return true
      if (column < firstPattern) continue
      if (this.patternProfiles[column - firstPattern]!.isNew) toCome += amount
      const copies = Math.floor(amount + tolerance)
      if (copies > 0) whole.push([column, copies])
      const appeal = (amount - copies) * (1 + this.random() * Math.min(1, this.rounds / 10))
      if (appeal > most) {
        most = appeal
        chosen = column
      }
    }
    if (this.newBoards + Math.ceil(toCome - 1e-4) >= this.bestNewBoards()) return true
    if (whole.length === 0 && chosen >= 0) whole.push([chosen, 1])
    for (const [column, copies] of whole) this.cut(column, copies)
    if (this.left.every(count => count === 0)) {
      this.plan = this.boards
      return true
    }
    if (whole.length === 0) return true
    for (let group = 0; group < this.left.length; group++) this.demands[group] = this.left[group]!
    program.setDemands(this.demands)
    this.phase = 'repair'
    return false
  }

  /** Cuts boards to a pattern as far as pieces are left, and fills up what that leaves free. */
  private cut(column: number, copies: number): void {
    const { left, program, problem } = this
    const profile = this.patternProfiles[column - this.firstPattern]!
    const pattern = program.entries(column).filter(([row]) => row < left.length)
    let toCut = copies
    while (toCut > 0) {
      const full = pattern.every(([group, pieces]) => left[group]! >= pieces)
      const counts = new Map<number, number>()
      let room = profile.room
      const kerf = problem.kerfs[profile.rows[0]!]!
      const take = (group: number, pieces: number) => {
        if (pieces <= 0) return
        counts.set(group, (counts.get(group) ?? 0) + pieces)
        room -= pieces * (problem.sizes[group]! + kerf)
      }
      for (const [group, pieces] of pattern) take(group, Math.min(pieces, left[group]!))
      for (let group = 0; group < left.length; group++) {
        const free = left[group]! - (counts.get(group) ?? 0)
        if (free > 0) take(group, Math.min(free, Math.floor(room / (problem.sizes[group]! + kerf))))
      }
      if (counts.size === 0) return
      const entries = [...counts].sort(([a], [b]) => a - b)
      const alike = full
        ? Math.min(toCut, ...entries.map(([group, pieces]) => Math.floor(left[group]! / pieces)))
        : 1
      for (const [group, pieces] of entries) left[group]! -= pieces * alike
      this.boards.push({ rows: profile.rows, counts: entries, copies: alike })
      if (profile.isNew) this.newBoards += alike
      if (profile.limit >= 0) this.demands[profile.limit]! -= alike
      toCut -= alike
    }
  }

  private random(): number {
    this.noise = (Math.imul(this.noise, 1664525) + 1013904223) >>> 0
    return this.noise / 2 ** 32
  }
}
