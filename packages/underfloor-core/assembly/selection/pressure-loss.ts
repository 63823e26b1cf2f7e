/*
 * Turns the heat a contour must deliver into a flow of water, and that flow into a pressure loss.
 * The water's properties are read at the mean of supply and return; velocity and Reynolds number
 * follow from them and choose the friction law. A temperature outside the table gives NaN, which
 * runs through the arithmetic to the result, so callers need only test that for being finite.
 */
import { log10, pow } from '../env'
import { Contour } from './contour'

/** Of a polymer pipe, m. */
const PIPE_ROUGHNESS: f64 = 7e-6

const ROW_LENGTH = 4
const DENSITY = 1
const HEAT_CAPACITY = 2
const VISCOSITY = 3

/** Rows of temperature, density, heat capacity and viscosity. */
export class WaterTable {
  private values: StaticArray<f64>
  private rows: i32

  constructor(values: StaticArray<f64>, rows: i32) {
    this.values = values
    // A row count larger than the array can fill is cut down, so the search below stays inside it.
    this.rows = min(rows, values.length / ROW_LENGTH)
  }

  /** NaN outside the table. */
  at(temperatureC: f64, property: i32): f64 {
    const values = this.values
    for (let low = 0; low < (this.rows - 1) * ROW_LENGTH; low += ROW_LENGTH) {
      const high = low + ROW_LENGTH
      if (temperatureC < values[low] || temperatureC > values[high]) continue
      const fraction = (temperatureC - values[low]) / (values[high] - values[low])
      return values[low + property] + (values[high + property] - values[low + property]) * fraction
    }
    return f64.NaN
  }
}

/** Darcy's factor: 64/Re, Swamee–Jain, and between them Dunlop's cubic as in EPANET. */
function frictionFactor(reynolds: f64, relativeRoughness: f64): f64 {
  if (reynolds <= 2000) return 64 / reynolds
  // Below 4000 the turbulent value is taken at 4000, because the cubic needs its end point there.
  const viscousTerm = 5.74 / pow(max<f64>(reynolds, 4000), 0.9)
  const argument = relativeRoughness / 3.7 + viscousTerm
  const root = -2 * log10(argument)
  const turbulent = 1 / (root * root)
  if (reynolds >= 4000) return turbulent
  const slope = turbulent * (2 - (3.6 * viscousTerm) / (Math.LN10 * argument * root))
  const ratio = reynolds / 2000
  const linear = 0.128 - 17 * turbulent + 2.5 * slope
  const square = -0.128 + 13 * turbulent - 2 * slope
  const cubic = 0.032 - 3 * turbulent + 0.5 * slope
  // The cubic meets both neighbours: at ratio 1 the turbulent and slope terms cancel and leave
  // 0.032, which is 64/2000, and at ratio 2 only the turbulent value remains.
  return 7 * turbulent - slope + ratio * (linear + ratio * (square + ratio * cubic))
}

/** Friction and bends together, Pa; not finite when the water cannot carry the power. */
export function pressureLoss(
  contour: Contour,
  water: WaterTable,
  powerW: f64,
  boreM: f64,
  supplyC: f64,
  returnC: f64,
): f64 {
  if (!(powerW > 0 && supplyC > returnC)) return f64.NaN
  const meanC = (supplyC + returnC) / 2
  const density = water.at(meanC, DENSITY)
  const flowM3s = powerW / (water.at(meanC, HEAT_CAPACITY) * (supplyC - returnC)) / density
  const velocity = flowM3s / ((Math.PI * boreM * boreM) / 4)
  const reynolds = (density * velocity * boreM) / water.at(meanC, VISCOSITY)
  const pipeLoss = (frictionFactor(reynolds, PIPE_ROUGHNESS / boreM) * contour.lengthM) / boreM
  return ((pipeLoss + contour.bendLoss) * density * velocity * velocity) / 2
}
