import type { StepMachine } from '../search/run-control.ts'
import { type PlanningProblem, withShortestPieces } from './board-profiles.ts'
import { PatternPlanner } from './pattern-planner.ts'
import type { Saving } from './pattern-relaxation.ts'
import type { MaterialShare, PlannedBoards, PlanStanding } from './planned-boards.ts'

/** Tenths of a millimetre that a remnant must gain to be worth a new plan. */
const LEAST_GAIN = 10
const STEPS_PER_SIZE = 300
const ANY_PLAN = { newBoards: Number.POSITIVE_INFINITY, newLength: Number.POSITIVE_INFINITY }

/**
 * Plans a material anew as a whole once its new boards are counted: on shorter ones, then on fewer and shorter
 * offcuts, then with what is free gathered into one remnant. Exchanges between two or three boards come close
 * to none of these.
 */
export function replanning(share: MaterialShare): StepMachine {
  function* run() {
    yield* shortenBoards(share)
    yield* spareOffcuts(share)
    yield* lengthenRemnant(share)
  }
  const steps = run()
  return { step: () => steps.next().done === true }
}

/** Offers ever better plans until the planner finds none. */
function* save(
  saving: Saving,
  problem: PlanningProblem,
  best: () => Omit<PlanStanding, 'pieces'>,
  offer: MaterialShare['offer'],
): Generator<void> {
  const { lengths, isNew, initialStock } = problem
  const choice = new Set(lengths.filter((_, row) => isNew[row] === 1 && initialStock[row]! > 0))
  if (best().newBoards === 0 || (saving === 'length' && choice.size < 2)) return
  const planner = new PatternPlanner(problem, saving, best)
  for (let known = planner.plan; !planner.step() && !planner.isSpent; known = planner.plan) {
    if (planner.plan && planner.plan !== known) offer(planner.plan)
    yield
  }
}

function shortenBoards({ numbers, standing, offer }: MaterialShare): Generator<void> {
  return save('length', withShortestPieces(numbers, standing().pieces), standing, offer)
}

/** The same task with the roles changed: the new boards that are bought cost nothing more, and offcuts count. */
function* spareOffcuts({ numbers, standing, usage, offer }: MaterialShare): Generator<void> {
  const { lengths, isNew, initialStock, unlimited } = numbers
  const bought = usage().boards
  const problem = {
    ...withShortestPieces(numbers, standing().pieces),
    isNew: isNew.map(flag => 1 - flag),
    initialStock: initialStock.map((boards, row) => (isNew[row] ? bought[row]! : boards)),
    unlimited: unlimited.map((flag, row) => (isNew[row] ? 0 : flag)),
  }
  const best = () => {
    const offcuts = usage().boards.map((boards, row) => (isNew[row] ? 0 : boards))
    return {
      newBoards: offcuts.reduce((sum, boards) => sum + boards, 0),
      newLength: offcuts.reduce((sum, boards, row) => sum + boards * lengths[row]!, 0),
    }
  }
  yield* save('boards', problem, best, offer)
  yield* save('length', problem, best, offer)
}

/** Tries lengths for the remnant of the longest board, each halfway between what is reached and what failed. */
function* lengthenRemnant({ numbers, standing, usage, offer }: MaterialShare): Generator<void> {
  const { sizes, capacities, kerfs, thresholds } = numbers
  const { boards } = usage()
  const used = [...boards.keys()].filter(row => boards[row]! > 0)
  const [longest] = used.sort((a, b) => capacities[b]! - capacities[a]!)
  if (longest === undefined) return
  const problem = withShortestPieces(numbers, standing().pieces)
  let reached = Math.max(usage().longestRemnant, thresholds[longest]! - LEAST_GAIN)
  let hopeful = capacities[longest]! - kerfs[longest]! - sizes.at(-1)!
  while (hopeful - reached >= LEAST_GAIN) {
    const remnant = Math.ceil((reached + LEAST_GAIN + hopeful) / 2)
    const plan = yield* firstPlan(withBoardCutShort(problem, boards, longest, remnant))
    if (plan) offer(plan.map(cut => (cut.row === boards.length ? { ...cut, row: longest } : cut)))
    reached = Math.max(reached, usage().longestRemnant)
    if (reached < remnant) hopeful = remnant - 1
    yield
  }
}

/** The problem with just these boards of each row, one of them in a row after the last and without its remnant. */
function withBoardCutShort(
  problem: PlanningProblem,
  boards: Int32Array,
  row: number,
  remnant: number,
): PlanningProblem {
  const { lengths, capacities, kerfs } = problem
  const lost = remnant + kerfs[row]!
  const initialStock = Int32Array.of(...boards, 1)
  initialStock[row]!--
  return {
    ...problem,
    lengths: Float64Array.of(...lengths, lengths[row]! - lost),
    capacities: Float64Array.of(...capacities, capacities[row]! - lost),
    kerfs: Float64Array.of(...kerfs, kerfs[row]!),
    isNew: new Uint8Array(initialStock.length).fill(1),
    initialStock,
    unlimited: new Uint8Array(initialStock.length),
  }
}

function* firstPlan(problem: PlanningProblem): Generator<void, PlannedBoards[] | undefined> {
  const planner = new PatternPlanner(problem, 'boards', () => ANY_PLAN)
  let patience = STEPS_PER_SIZE * (problem.sizes.length + 20)
  while (patience-- > 0 && !planner.step() && !planner.plan && !planner.isSpent) yield
  return planner.plan
}
