import type { StepMachine } from '../search/run-control.ts'
import { type PlanningProblem, withShortestPieces } from './board-profiles.ts'
import { PatternPlanner } from './pattern-planner.ts'
import type { MaterialShare, PlannedBoards } from './planned-boards.ts'

/** Tenths of a millimetre that a remnant must gain to be worth a new plan. */
const leastGain = 10
const stepsPerSize = 300
const anyPlan = { newBoards: Number.POSITIVE_INFINITY, newLength: Number.POSITIVE_INFINITY }

/**
 * Plans a material anew as a whole once its new boards are counted: first on shorter ones, then with what they
 * leave free gathered into one remnant. Exchanges between two or three boards come close to neither.
 */
export function replanning(share: MaterialShare): StepMachine {
  function* run() {
    yield* shortenBoards(share)
    yield* lengthenRemnant(share)
  }
  const steps = run()
  return { step: () => steps.next().done === true }
}

function* shortenBoards({ numbers, standing, offer }: MaterialShare): Generator<void> {
  const { lengths, isNew, initialStock } = numbers
  const onSale = new Set(lengths.filter((_, row) => isNew[row] === 1 && initialStock[row]! > 0))
  if (onSale.size < 2 || standing().newBoards === 0) return
  const planner = new PatternPlanner(withShortestPieces(numbers, standing().pieces), 'length', standing)
  for (let known = planner.plan; !planner.step() && !planner.isSpent; known = planner.plan) {
    if (planner.plan && planner.plan !== known) offer(planner.plan)
    yield
  }
}

/** Tries lengths for the remnant of the longest board, each halfway between what is reached and what failed. */
function* lengthenRemnant({ numbers, standing, usage, offer }: MaterialShare): Generator<void> {
  const { sizes, capacities, kerfs, thresholds } = numbers
  const { boards } = usage()
  const used = [...boards.keys()].filter(row => boards[row]! > 0)
  const [longest] = used.sort((a, b) => capacities[b]! - capacities[a]!)
  if (longest === undefined) return
  const problem = withShortestPieces(numbers, standing().pieces)
  let reached = Math.max(usage().longestRemnant, thresholds[longest]! - leastGain)
  let hopeful = capacities[longest]! - kerfs[longest]! - sizes.at(-1)!
  while (hopeful - reached >= leastGain) {
    const remnant = Math.ceil((reached + leastGain + hopeful) / 2)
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
  const planner = new PatternPlanner(problem, 'boards', () => anyPlan)
  let patience = stepsPerSize * (problem.sizes.length + 20)
  while (patience-- > 0 && !planner.step() && !planner.plan && !planner.isSpent) yield
  return planner.plan
}
