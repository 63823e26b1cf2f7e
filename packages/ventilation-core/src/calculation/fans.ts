import type { CalculationScenario, ProjectFile } from '../document/types.ts'
import { clamp } from '../numbers.ts'
import { demoFanCatalog } from './fan-catalog.ts'
import { type FanDuty, NO_DUTY } from './fan-duty.ts'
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

/**
 * The slots, and the source of each system that has none, for a slot can go with its system. Where no air moves there
 * is no fan, unless none moves anywhere.
 */
function fanPlaces(
  { fanSlots, nodes }: Pick<ProjectFile, 'fanSlots' | 'nodes'>,
  duties: ReadonlyMap<string, FanDuty>,
): { slotId: string; duty: FanDuty }[] {
  const places: { id: string; systemId: string }[] = [...fanSlots]
  for (const source of nodes.filter(({ kind }) => kind === 'source'))
    if (!places.some(({ systemId }) => systemId === source.systemId)) places.push(source)
  const fans = places.map(({ id, systemId }) => ({ slotId: id, duty: duties.get(systemId) ?? NO_DUTY }))
  const busy = fans.filter(({ duty }) => duty.flowM3s > 0)
  return busy.length > 0 ? busy : fans
}

/** A fan for each place, by the duty of its system, and whether all of them are up to it. */
export function selectFans(
  project: Pick<ProjectFile, 'fanSlots' | 'nodes'>,
  duties: ReadonlyMap<string, FanDuty>,
  { fanCriterion }: CalculationScenario,
): { fanResults: FanResult[]; areSufficient: boolean } {
  const places = fanPlaces(project, duties)
  const combinations = (demoFanCatalog.length * (SPEED_STEPS + 1)) ** places.length
  const fans = places.map(({ duty }) => selectFan(duty, fanCriterion))
  return {
    areSufficient: fans.every((fan, index) => reachesDuty(fan, places[index]!.duty)),
    fanResults: fans.map(({ model, pressurePa, speedRatio, powerW }, index) => ({
      slotId: places[index]!.slotId,
      modelId: model.id,
      designation: model.designation,
      flowM3s: places[index]!.duty.flowM3s,
      pressurePa,
      speedRatio,
      powerW,
      price: model.price,
      status: combinations <= EXACT_COMBINATIONS ? 'exact' : 'best-found',
    })),
  }
}

/** When none will do, the largest at full speed. */
function selectFan(duty: FanDuty, criterion: CalculationScenario['fanCriterion']): Candidate {
  const at = (model: FanModel, speedRatio: number): Candidate => ({
    model,
    speedRatio,
    ...fanOperatingPoint(model, duty.flowM3s, speedRatio),
  })
  const [best] = demoFanCatalog
    .flatMap(model => speedRatios(model).map(speedRatio => at(model, speedRatio)))
    .filter(candidate => reachesDuty(candidate, duty) && candidate.powerW <= candidate.model.motorPowerW)
    .sort(candidateOrder(criterion))
  return best ?? at(demoFanCatalog.at(-1)!, 1)
}

/** A slowed fan's curve is shorter. The slack is for a flow that is a sum. */
function reachesDuty({ model, speedRatio, pressurePa }: Candidate, duty: FanDuty): boolean {
  const greatestFlowM3s = model.curves[0]!.points.at(-1)!.flowM3s * speedRatio
  return pressurePa >= duty.pressurePa && duty.flowM3s <= greatestFlowM3s + 1e-9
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
