import { greatestCommonDivisor } from '../order/lengths.ts'
import { type BoardProfile, boardProfiles, type PlanningProblem } from './board-profiles.ts'
import { PricingTables } from './pattern-pricer.ts'
import { PatternRelaxation, type Saving, type UsedPattern } from './pattern-relaxation.ts'
import { onShortestBoards, type PlannedBoards, type PlanStanding } from './planned-boards.ts'

const TOLERANCE = 1e-6
/** After so many the patterns are gathered anew, or a long run would fill the memory with them. */
const MOST_PATTERNS = 20_000

/** An order of more sizes is first planned roughly, with neighbouring sizes taken for the longest of them. */
export const MANY_SIZES = 300
/** Sizes that the first rough plan tells apart. */
const FEW_SIZES = 100

/**
 * A relaxation for the sizes that are left, or for some of them that stand for the shorter ones after them
 * too: the fewer they are, the faster it is solved.
 */
interface Stage {
  groups: number[]
  /** Sizes that were left, before some of them were taken to stand for others. */
  sizes: number
  relaxation: PatternRelaxation
}

/** What was left before a part of a board was made a whole one, and which patterns have been chosen there. */
interface Choice {
  stage: Stage
  left: Int32Array
  rowsLeft: Int32Array
  boards: number
  newBoards: number
  newLength: number
  tried: Set<UsedPattern['counts']>
}

/**
 * Plans an order as a whole: solves it with parts of boards allowed, keeps the whole boards of the solution,
 * makes one part a whole board and solves again for the rest. When that cannot beat the best plan any more,
 * it takes back some of its choices, more of them each time. Plans mostly reach the proven bound.
 */
export class PatternPlanner {
  /** No plan that places every piece needs fewer new boards; infinite when there is no such plan. */
  bound = 0
  #isBounded = false
  /** The last finished plan; it places every piece that fits a board. */
  plan: PlannedBoards[] | undefined
  readonly #problem: PlanningProblem
  readonly #best: () => Omit<PlanStanding, 'pieces'>
  readonly #saving: Saving
  /** All lengths of new boards are multiples of it. */
  readonly #lengthStep: number
  readonly #profiles: BoardProfile[]
  readonly #tables = new PricingTables()
  /** For all pieces and sizes; present once the rough plans are done. */
  #firstStage: Stage | undefined
  #stage: Stage
  /** Sizes that a stage may tell apart. */
  #mostSizes: number
  /** The pieces that some board can hold, and those of them left to cut. */
  readonly #wanted: Int32Array
  readonly #left: Int32Array
  readonly #rowsLeft: Int32Array
  #boards: PlannedBoards[] = []
  #newBoards = 0
  #newLength = 0
  #choices: Choice[] = []
  #takenBack = 1
  #tried: Choice['tried'] = new Set()
  /** How far a choice may stray from the largest part; later plans differ by it. */
  #freedom = 0
  /** Boards of each pattern that are cut by choice only: the best plan may not hold all whole ones. */
  #heldBack = 0
  #noise = 1

  /** `best` tells what the best known plan takes; only plans that save some of it are looked for. */
  constructor(problem: PlanningProblem, saving: Saving, best: () => Omit<PlanStanding, 'pieces'>) {
    this.#problem = problem
    this.#saving = saving
    this.#best = best
    this.#profiles = boardProfiles(problem)
    this.#lengthStep = this.#profiles.reduce(
      (step, { isNew, length }) => (isNew ? greatestCommonDivisor(step, length) : step),
      0,
    )
    const longest = Math.max(...this.#profiles.map(({ room, kerf }) => room - kerf))
    this.#wanted = problem.initialCounts.map((count, group) => (problem.sizes[group]! <= longest ? count : 0))
    this.#left = new Int32Array(this.#wanted.length)
    this.#rowsLeft = new Int32Array(problem.initialStock.length)
    const sizes = this.#wanted.filter(count => count > 0).length
    this.#mostSizes = sizes > MANY_SIZES ? FEW_SIZES : Number.POSITIVE_INFINITY
    this.#stage = this.#stageForAll()
    this.#startOver()
  }

  #stageFor(counts: Int32Array): Stage {
    const open = [...counts.keys()].filter(group => counts[group]! > 0)
    const together = Math.max(1, Math.ceil(open.length / this.#mostSizes))
    const groups = open.filter((_, index) => index % together === 0)
    const sizes = Float64Array.from(groups, group => this.#problem.sizes[group]!)
    const relaxation = new PatternRelaxation(sizes, this.#profiles, this.#tables, this.#saving)
    return { groups, sizes: open.length, relaxation }
  }

  #stageForAll(): Stage {
    if (this.#isRough) return this.#stageFor(this.#wanted)
    if (!this.#firstStage || this.#firstStage.relaxation.patternCount > MOST_PATTERNS) {
      this.#firstStage = this.#stageFor(this.#wanted)
    }
    return this.#firstStage
  }

  /** It has started over in vain so often that more tries are unlikely to help. */
  get isSpent(): boolean {
    return this.#freedom === 1
  }

  get #isRough(): boolean {
    return this.#mostSizes < Number.POSITIVE_INFINITY
  }

  #startOver(): void {
    this.#stage = this.#stageForAll()
    this.#left.set(this.#wanted)
    this.#rowsLeft.set(this.#problem.initialStock)
    this.#boards = []
    this.#newBoards = 0
    this.#newLength = 0
    this.#choices = []
    this.#takenBack = 1
    this.#tried = new Set()
    this.#solveForRest()
  }

  #solveForRest(): void {
    const supplies = this.#profiles.map(profile => this.#supply(profile))
    const sizesLeft = this.#left.reduce((sizes, count) => sizes + Math.min(count, 1), 0)
    if (sizesLeft <= (2 / 3) * this.#stage.sizes) this.#stage = this.#stageFor(this.#left)
    const { groups, relaxation } = this.#stage
    const counts = Int32Array.from(groups, (group, index) =>
      this.#left.subarray(group, groups[index + 1]).reduce((sum, count) => sum + count, 0),
    )
    const spare = this.#best().newBoards - this.#newBoards
    if (this.#saving === 'length') relaxation.restart(counts, supplies, spare)
    else relaxation.restart(counts, supplies, this.#isBounded ? spare - 1 : -1)
  }

  #supply({ rows }: BoardProfile): number {
    const { unlimited } = this.#problem
    return rows.reduce(
      (sum, row) => (unlimited[row] ? Number.POSITIVE_INFINITY : sum + this.#rowsLeft[row]!),
      0,
    )
  }

  /** Does one small part of the work; true when there are too few boards for all pieces. */
  step(): boolean {
    const { relaxation } = this.#stage
    const isSolved = relaxation.step()
    if (!this.#isBounded && !this.#isRough) this.bound = relaxation.leastNewBoards
    if (!isSolved) return false
    const solution = relaxation.solution()
    if (!this.#isRough) {
      if (!this.#isBounded && !solution) return true
      this.#isBounded = true
    }
    if (solution && this.#isPromising()) this.#cutSolution(solution)
    else if (this.#isRough) this.#refine()
    else this.#takeBackChoices()
    return false
  }

  /** Starts over with more sizes told apart, in the end with all. */
  #refine(): void {
    this.#mostSizes *= 2
    if (this.#mostSizes > this.#wanted.length / 2) this.#mostSizes = Number.POSITIVE_INFINITY
    this.#startOver()
  }

  #isPromising(): boolean {
    const { relaxation } = this.#stage
    const { newBoards, newLength } = this.#best()
    if (this.#saving === 'boards')
      return this.#newBoards + Math.ceil(relaxation.newBoards() - 1e-4) < newBoards
    return (
      this.#newLength + this.#lengthStep * Math.ceil(relaxation.newLength() / this.#lengthStep - 1e-3) <
      newLength
    )
  }

  /** Cuts the whole boards of a solution or, when there are none, makes the largest part a whole board. */
  #cutSolution(solution: UsedPattern[]): void {
    const open = solution.filter(({ counts }) => !this.#tried.has(counts))
    const whole = open.filter(({ amount }) => amount - this.#heldBack >= 1 - TOLERANCE)
    if (open.length === 0) {
      this.#takeBackChoices()
      return
    }
    if (whole.length > 0) {
      for (const { profile, counts, amount } of whole)
        this.#cut(profile, counts, Math.floor(amount - this.#heldBack + TOLERANCE))
    } else {
      const appeal = open.map(({ amount }) => amount * (1 + this.#random() * this.#freedom))
      const { profile, counts } = open[appeal.indexOf(Math.max(...appeal))]!
      this.#tried.add(counts)
      this.#choices.push({
        stage: this.#stage,
        left: this.#left.slice(),
        rowsLeft: this.#rowsLeft.slice(),
        boards: this.#boards.length,
        newBoards: this.#newBoards,
        newLength: this.#newLength,
        tried: this.#tried,
      })
      this.#cut(profile, counts, 1)
    }
    this.#tried = new Set()
    if (this.#left.some(count => count > 0)) {
      this.#solveForRest()
      return
    }
    this.plan = onShortestBoards(this.#problem, this.#boards, this.#rowsLeft)
    // The last part of a board, once made whole, may take more length than was to be saved.
    const isInVain = this.#saving === 'length' && this.#newLength >= this.#best().newLength
    if (this.#isRough) this.#refine()
    else if (isInVain) this.#takeBackChoices()
    else this.#startOver()
  }

  #takeBackChoices(): void {
    const back = this.#choices.length - this.#takenBack
    if (back < 0) {
      this.#freedom = Math.min(1, this.#freedom + 0.1)
      this.#heldBack = Math.floor(3 * this.#random())
      this.#startOver()
      return
    }
    const { stage, left, rowsLeft, boards, newBoards, newLength, tried } = this.#choices[back]!
    this.#stage = stage
    this.#left.set(left)
    this.#rowsLeft.set(rowsLeft)
    this.#boards.length = boards
    this.#newBoards = newBoards
    this.#newLength = newLength
    this.#tried = tried
    this.#choices.length = back
    this.#takenBack *= 2
    this.#solveForRest()
  }

  /** Cuts boards to a pattern as far as pieces are left, and fills up what that leaves free. */
  #cut(profile: number, pattern: [number, number][], copies: number): void {
    const left = this.#left
    const problem = this.#problem
    const { groups } = this.#stage
    const { kerf, room } = this.#profiles[profile]!
    for (let toCut = copies; toCut > 0; ) {
      const counts = new Map<number, number>()
      let free = room
      const take = (group: number, pieces: number) => {
        if (pieces <= 0) return
        counts.set(group, (counts.get(group) ?? 0) + pieces)
        free -= pieces * (problem.sizes[group]! + kerf)
      }
      // A place whose own pieces have run out goes to the longest of the shorter ones.
      for (const [longest, pieces] of pattern) {
        let places = pieces
        for (let group = groups[longest]!; places > 0 && group < left.length; group++) {
          const taken = Math.min(places, left[group]! - (counts.get(group) ?? 0))
          take(group, taken)
          places -= taken
        }
      }
      for (let group = 0; group < left.length; group++) {
        const others = left[group]! - (counts.get(group) ?? 0)
        if (others > 0) take(group, Math.min(others, Math.floor(free / (problem.sizes[group]! + kerf))))
      }
      if (counts.size === 0) return
      const entries = [...counts].sort(([a], [b]) => a - b)
      const alike = Math.min(toCut, ...entries.map(([group, pieces]) => Math.floor(left[group]! / pieces)))
      for (const [group, pieces] of entries) left[group]! -= pieces * alike
      this.#takeBoards(this.#profiles[profile]!, entries, alike)
      toCut -= alike
    }
  }

  #takeBoards(profile: BoardProfile, counts: [number, number][], copies: number): void {
    let toCut = copies
    for (const row of profile.rows) {
      const taken = this.#problem.unlimited[row] ? toCut : Math.min(toCut, this.#rowsLeft[row]!)
      if (taken === 0) continue
      if (!this.#problem.unlimited[row]) this.#rowsLeft[row]! -= taken
      this.#boards.push({ row, counts, copies: taken })
      toCut -= taken
    }
    if (!profile.isNew) return
    this.#newBoards += copies
    this.#newLength += copies * profile.length
  }

  #random(): number {
    this.#noise = (Math.imul(this.#noise, 1664525) + 1013904223) >>> 0
    return this.#noise / 2 ** 32
  }
}
