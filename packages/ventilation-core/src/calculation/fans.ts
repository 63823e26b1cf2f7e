import type { CalculationScenario, ProjectFile } from '../document/types.ts'
import { clamp } from '../numbers.ts'
import { demoFanCatalog } from './fan-catalog.ts'
import type { FanModel, FanResult } from './types.ts'

const SPEED_STEPS = 40
/** Up to this many combinations of fans and speeds over all slots the choice is called exact. */
const EXACT_COMBINATIONS = 100_000

interface OperatingPoint {
  pressurePa: number
  powerW: number
  efficiency: number
}

interface Candidate extends OperatingPoint {
  model: FanModel
  speedRatio: number
}

/** By the fan laws. Beyond either end of the curve its end point is held. */
function fanOperatingPoint(model: FanModel, flowM3s: number, speedRatio: number): OperatingPoint {
  const { points } = model.curves[0]!
  const curveFlowM3s = flowM3s / Math.max(speedRatio, 0.01)
  const above = points.findIndex(point => point.flowM3s >= curveFlowM3s)
  const upper = points.at(above)!
  const lower = above > 0 ? points[above - 1]! : upper
  const share = clamp((curveFlowM3s - lower.flowM3s) / Math.max(upper.flowM3s - lower.flowM3s, 1e-9), 0, 1)
  const between = (from = 0, to = 0) => from + (to - from) * share
  return {
    pressurePa: between(lower.pressurePa, upper.pressurePa) * speedRatio ** 2,
    powerW: between(lower.powerW, upper.powerW) * speedRatio ** 3,
    efficiency: between(lower.efficiency, upper.efficiency),
  }
}

/** The slots can go with their system. The first source then stands for one, or its network could have no fan. */
function fanPlaces({ fanSlots, nodes }: Pick<ProjectFile, 'fanSlots' | 'nodes'>): { id: string }[] {
  return fanSlots.length > 0 ? fanSlots : nodes.filter(({ kind }) => kind === 'source').slice(0, 1)
}

/** One fan for each place, all for the same duty. When none will do, the largest at full speed. */
export function selectFans(
  project: Pick<ProjectFile, 'fanSlots' | 'nodes'>,
  flowM3s: number,
  requiredPressurePa: number,
  { fanCriterion }: CalculationScenario,
): FanResult[] {
  const at = (model: FanModel, speedRatio: number): Candidate => ({
    model,
    speedRatio,
    ...fanOperatingPoint(model, flowM3s, speedRatio),
  })
  const [best] = demoFanCatalog
    .flatMap(model => speedRatios(model).map(speedRatio => at(model, speedRatio)))
    .filter(
      ({ model, speedRatio, pressurePa, powerW }) =>
        reachesFlow(model, flowM3s, speedRatio) &&
        pressurePa >= requiredPressurePa &&
        powerW <= model.motorPowerW,
    )
    .sort(candidateOrder(fanCriterion))
  const { model, pressurePa, speedRatio, powerW } = best ?? at(demoFanCatalog.at(-1)!, 1)
  const places = fanPlaces(project)
  const combinations = (demoFanCatalog.length * (SPEED_STEPS + 1)) ** places.length
  return places.map(({ id: slotId }) => ({
    slotId,
    modelId: model.id,
    designation: model.designation,
    flowM3s,
    pressurePa,
    speedRatio,
    powerW,
    price: model.price,
    status: combinations <= EXACT_COMBINATIONS ? 'exact' : 'best-found',
  }))
}

export function meetsDuty(
  { modelId, flowM3s, pressurePa, speedRatio }: FanResult,
  requiredPressurePa: number,
): boolean {
  const model = demoFanCatalog.find(({ id }) => id === modelId)
  return model !== undefined && pressurePa >= requiredPressurePa && reachesFlow(model, flowM3s, speedRatio)
}

/** A slowed fan's curve is shorter. The slack is for a flow that is a sum. */
function reachesFlow(model: FanModel, flowM3s: number, speedRatio: number): boolean {
  return flowM3s <= model.curves[0]!.points.at(-1)!.flowM3s * speedRatio + 1e-9
}

function speedRatios({ minSpeedRatio, maxSpeedRatio }: FanModel): number[] {
  return Array.from(
    { length: SPEED_STEPS + 1 },
    (_, step) => minSpeedRatio + ((maxSpeedRatio - minSpeedRatio) * step) / SPEED_STEPS,
  )
}

function candidateOrder(
  criterion: CalculationScenario['fanCriterion'],
): (a: Candidate, b: Candidate) => number {
  const price = ({ model }: Candidate) => model.price ?? Number.MAX_VALUE
  if (criterion === 'price') return (a, b) => price(a) - price(b) || a.powerW - b.powerW
  if (criterion === 'best-efficiency') return (a, b) => b.efficiency - a.efficiency || a.powerW - b.powerW
  return (a, b) => a.powerW - b.powerW || price(a) - price(b)
}
