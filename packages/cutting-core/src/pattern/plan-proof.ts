import { MaterialPlanner, type PlanStanding } from '../linear/material-planner.ts'
import type { PlannedBoards } from '../linear/pattern-planner.ts'
import { PatternSearch, type PlanRecord } from './pattern-search.ts'
import {
  type PatternNumbers,
  type PatternProblem,
  type PlanEntry,
  type ProblemPart,
  partOfProblem,
  planInWhole,
} from './problem.ts'

interface PlannedMaterial {
  material: number
  part: ProblemPart
  /** Made at the material's first turn: the tables of hundreds at once would hold up the first slice. */
  planner?: MaterialPlanner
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
  private readonly best: BestPlan
  private readonly numbers: PatternNumbers
  private readonly search: PatternSearch
  private readonly planners: PlannedMaterial[] = []
  private steps = 0
  private active: PlannedMaterial | undefined

  constructor(problem: PatternProblem, numbers: PatternNumbers, best: BestPlan) {
    this.numbers = numbers
    this.best = best
    this.search = new PatternSearch(numbers, best, true)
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
      this.planners.push({ material, part: partOfProblem(numbers, counts, boards) })
    }
  }

  get capped(): boolean {
    return this.search.capped
  }

  /** No plan places more pieces. */
  get mostPieces(): number {
    return this.planners.reduce(
      (sum, { planner, part }) => sum + (planner?.mostPieces ?? part.numbers.total),
      0,
    )
  }

  /** No plan that places as many needs fewer new boards. */
  get leastNewBoards(): number {
    return this.planners.reduce((sum, { planner }) => sum + (planner?.leastNewBoards ?? 0), 0)
  }

  private standing(material: number): PlanStanding {
    const { rowMaterials, isNew } = this.numbers
    const standing = { pieces: 0, newBoards: 0 }
    for (const { stock, counts, copies } of this.best.plan) {
      if (rowMaterials[stock] !== material) continue
      for (const [, pieces] of counts) standing.pieces += copies * pieces
      if (isNew[stock]) standing.newBoards += copies
    }
    return standing
  }

  step(): boolean {
    if (this.steps++ % stepsInTurn === 0) this.active = this.nextPlanner()
    if (!this.active) return this.search.step()
    this.advance(this.active)
    return false
  }

  /** The materials that can still be improved or proven take turns with the search. */
  private nextPlanner(): PlannedMaterial | undefined {
    const planned = this.planners[Math.floor(this.steps / stepsInTurn) % (this.planners.length + 1)]
    if (!planned?.planner) return planned
    const { pieces, newBoards } = this.standing(planned.material)
    const { mostPieces, leastNewBoards } = planned.planner
    return pieces === mostPieces && newBoards === leastNewBoards ? undefined : planned
  }

  private advance(planned: PlannedMaterial): void {
    const { material, part } = planned
    planned.planner ??= new MaterialPlanner(part.numbers, part.numbers.total, () => this.standing(material))
    const { planner } = planned
    planner.step()
    if (!planner.plan || planner.plan === planned.plan) return
    planned.plan = planner.plan
    const plan = planner.plan.map(({ row, counts, copies }) => ({ stock: row, counts, copies }))
    const others = this.best.plan.filter(({ stock }) => this.numbers.rowMaterials[stock] !== material)
    this.best.accept([...others, ...planInWhole(part, plan)])
  }
}
