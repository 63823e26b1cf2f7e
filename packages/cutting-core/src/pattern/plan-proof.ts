import { PatternPlanner, type PlannedBoards } from '../linear/pattern-planner.ts'
import { PatternSearch, type PlanRecord } from './pattern-search.ts'
import {
  type PatternNumbers,
  type PatternProblem,
  type PlanEntry,
  type ProblemPart,
  partOfProblem,
  planInWhole,
} from './problem.ts'

interface MaterialPlanner {
  material: number
  part: ProblemPart
  planner: PatternPlanner
  bound: number
  plan?: PlannedBoards[]
}

/** A record that also shows its plan. */
export interface BestPlan extends PlanRecord {
  readonly plan: PlanEntry[]
}

const stepsInTurn = 50

/**
 * Proves the fewest new boards of a large order: the pattern search tries plans one by one, while each
 * material is planned as a whole.
 */
export class PlanProof {
  /** Proven least number of new boards that place every piece. */
  bound = 0
  private readonly best: BestPlan
  private readonly numbers: PatternNumbers
  private readonly search: PatternSearch
  private readonly planners: MaterialPlanner[] = []
  private steps = 0
  private active: MaterialPlanner | undefined

  constructor(problem: PatternProblem, numbers: PatternNumbers, best: BestPlan) {
    this.numbers = numbers
    this.best = best
    this.search = new PatternSearch(numbers, best, true)
    // The bounds of the materials add up only when all their pieces are placed.
    if (-best.score[0]! < numbers.total) return
    for (const material of new Set(numbers.groupMaterials)) {
      const counts = new Map<number, number>()
      const boards = new Map<number, number>()
      for (const [group, count] of numbers.initialCounts.entries()) {
        if (numbers.groupMaterials[group] === material && count > 0) counts.set(group, count)
      }
      for (const [row, { quantity }] of problem.stocks.entries()) {
        if (numbers.rowMaterials[row] === material) boards.set(row, quantity ?? Number.POSITIVE_INFINITY)
      }
      if (counts.size === 0) continue
      const part = partOfProblem(numbers, counts, boards)
      const planner = new PatternPlanner(part.numbers, () => this.newBoardsOf(material))
      this.planners.push({ material, part, planner, bound: 0 })
    }
  }

  get capped(): boolean {
    return this.search.capped
  }

  private newBoardsOf(material: number): number {
    const { rowMaterials, isNew } = this.numbers
    return this.best.plan.reduce(
      (sum, { stock, copies }) => sum + (rowMaterials[stock] === material && isNew[stock] ? copies : 0),
      0,
    )
  }

  step(): boolean {
    if (this.steps++ % stepsInTurn === 0) this.active = this.nextPlanner()
    if (!this.active) return this.search.step()
    this.active.planner.step()
    this.useFindings(this.active)
    return false
  }

  /** The planners that can still find or prove something take turns with the search. */
  private nextPlanner(): MaterialPlanner | undefined {
    const planned = this.planners[Math.floor(this.steps / stepsInTurn) % (this.planners.length + 1)]
    const { bound } = planned?.planner ?? { bound: 0 }
    return planned && (bound === 0 || bound < this.newBoardsOf(planned.material)) ? planned : undefined
  }

  private useFindings(planned: MaterialPlanner): void {
    const { planner, material, part } = planned
    if (planned.bound !== planner.bound) {
      planned.bound = planner.bound
      this.bound = this.planners.reduce((sum, other) => sum + other.bound, 0)
    }
    if (!planner.plan || planner.plan === planned.plan) return
    planned.plan = planner.plan
    const plan = planner.plan.map(({ row, counts, copies }) => ({ stock: row, counts, copies }))
    const others = this.best.plan.filter(({ stock }) => this.numbers.rowMaterials[stock] !== material)
    this.best.accept([...others, ...planInWhole(part, plan)])
  }
}
