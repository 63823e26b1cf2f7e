import { PatternWalk } from '../search/pattern-walk.ts'
import type { PlanningProblem } from './board-profiles.ts'
import { PatternPlanner } from './pattern-planner.ts'
import type { PlannedBoards } from './planned-boards.ts'

/** Sizes that are left to the planner, first for a quick plan and then for a better one. */
const PLANNED_SIZES = [100, 250]
const TRIES_PER_BOARD = 2000
const TRIES_PER_STEP = 200
const STEPS_PER_SIZE = 500

/**
 * Plans for an order of very many sizes, which the planner would take minutes over. Among so many, each of the
 * longest pieces mostly has others that fill its board to the end; only the short ones that are left are planned.
 * Every step gives a plan or nothing.
 */
export function* tightPlans(problem: PlanningProblem): Generator<PlannedBoards[] | undefined> {
  for (const fewSizes of PLANNED_SIZES) yield* plansLeaving(fewSizes, problem)
}

function* plansLeaving(fewSizes: number, problem: PlanningProblem): Generator<PlannedBoards[] | undefined> {
  const { sizes, capacities, isNew } = problem
  const left = problem.initialCounts.slice()
  const rowsLeft = problem.initialStock.slice()
  const rows = [...rowsLeft.keys()].filter(row => isNew[row]).sort((a, b) => capacities[b]! - capacities[a]!)
  const walk = new PatternWalk(problem, left, 1)
  const boards: PlannedBoards[] = []
  while (left.filter(count => count > 0).length > fewSizes) {
    const group = left.findIndex(count => count > 0)
    const row = rows.find(candidate => rowsLeft[candidate]! > 0)
    if (row === undefined || capacities[row]! < sizes[group]!) return
    walk.start(0, row, group)
    const counts = yield* tightestPattern(walk)
    const copies = Math.min(rowsLeft[row]!, ...counts.map(([own, pieces]) => Math.floor(left[own]! / pieces)))
    for (const [own, pieces] of counts) left[own]! -= pieces * copies
    rowsLeft[row]! -= copies
    boards.push({ row, counts, copies })
  }
  const longestLeft = sizes[left.findIndex(count => count > 0)]
  if (longestLeft === undefined) return yield boards
  if (!capacities.some((capacity, row) => rowsLeft[row]! > 0 && capacity >= longestLeft)) return

  const best = { newBoards: Number.POSITIVE_INFINITY, newLength: Number.POSITIVE_INFINITY }
  const planner = new PatternPlanner(
    { ...problem, initialCounts: left, initialStock: rowsLeft },
    'boards',
    () => best,
  )
  for (let step = 0; step < STEPS_PER_SIZE * fewSizes && best.newBoards > planner.bound; step++) {
    const known = planner.plan
    if (planner.step()) return
    const found = planner.plan === known ? undefined : planner.plan
    if (found) best.newBoards = found.reduce((sum, { row, copies }) => sum + isNew[row]! * copies, 0)
    yield found && [...boards, ...found]
  }
}

function* tightestPattern(walk: PatternWalk): Generator<undefined, PlannedBoards['counts']> {
  let counts = walk.entries(0)
  let free = walk.roomLeft(0)
  for (let tries = 1; free > 0 && tries < TRIES_PER_BOARD && walk.advance(0); tries++) {
    if (tries % TRIES_PER_STEP === 0) yield
    if (walk.roomLeft(0) >= free) continue
    counts = walk.entries(0)
    free = walk.roomLeft(0)
  }
  yield
  return counts
}
