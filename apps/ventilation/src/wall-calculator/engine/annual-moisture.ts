import { type EnvelopeInput, isMaterialLayer, type MoistureResult } from '@marlox/thermal-core'
import { isNonNegative, isPositive } from '@marlox/ventilation-core'
import { MONTHLY_LIMITS } from './condition-checks.ts'
import { airVaporPressure, wallSaturationPressure } from './saturation-pressure.ts'
import { type Section, temperatureBehind, vaporResistanceBehind } from './section.ts'
import type { WorkingLayer } from './working-layers.ts'

const HOURS_PER_MONTH = (24 * 365.25) / 12
const MG_PER_KG = 1_000_000
/** Less counts as none. */
export const TOLERANCE_KG_M2 = 0.001

/** The year at a boundary between two layers, in kg/m². */
interface Boundary {
  /** January first: what condenses, or below zero what could dry out. */
  amounts: number[]
  net: number
  maximum: number
  /** Absent when a layer next to it lacks its limit. */
  allowable?: number
}

const NO_BOUNDARY: Boundary = { amounts: [], net: 0, maximum: 0, allowable: 0 }

const UNCHECKED: MoistureResult = {
  annualMoistureAssessment: 'insufficient-data',
  moistureCapacityAssessment: 'insufficient-data',
}

/** A monthly balance at the boundaries between layers; the figures are those of the worst. */
export function annualMoisture(input: EnvelopeInput, section: Section): MoistureResult {
  const temperatures = wholeYear(input, 'monthlyMeanTemperatureC')
  const pressures = wholeYear(input, 'monthlyVaporPressureHpa')
  const hasSection = section.thermalResistance !== undefined && isPositive(section.vaporResistance)
  if (!hasSection || !temperatures || !pressures) return UNCHECKED

  const { insideTemperatureC } = input
  const insidePa = airVaporPressure(insideTemperatureC, input.insideHumidityPct)
  // A month's mean pressure can exceed what air of its mean temperature holds; the rest is no vapour.
  const outsidePa = temperatures.map((temperatureC, month) =>
    Math.min(pressures[month]! * 100, wallSaturationPressure(temperatureC)),
  )
  const boundaries: Boundary[] = []
  for (let count = 1; count < section.layers.length; count++) {
    const inner = vaporResistanceBehind(section, count)!
    const outer = section.vaporResistance! - inner
    if (inner <= 0 || outer <= 0) continue
    const amounts = temperatures.map((outsideTemperatureC, month) => {
      const boundaryC = temperatureBehind(section, count, { insideTemperatureC, outsideTemperatureC })!
      const saturationPa = wallSaturationPressure(boundaryC)
      const flux = (insidePa - saturationPa) / inner - (saturationPa - outsidePa[month]!) / outer
      return (flux * HOURS_PER_MONTH) / MG_PER_KG
    })
    const allowable = allowableMoisture(section.layers, count)
    boundaries.push({ amounts, net: sum(amounts), maximum: largestStore(amounts), allowable })
  }
  // In a wall of one layer nothing was looked at, and that is no pass.
  if (boundaries.length === 0) return UNCHECKED

  const worst = boundaries.reduce(worse, NO_BOUNDARY)
  const { amounts, net, maximum, allowable } = worst
  const overfull = isOverfull(worst)
  const wetMonths = temperatures.filter((_, month) => boundaries.some(({ amounts }) => amounts[month]! > 0))
  return {
    annualMoistureAssessment: overfull || net > TOLERANCE_KG_M2 ? 'risk' : 'passes',
    moistureCapacityAssessment: allowable === undefined ? 'insufficient-data' : overfull ? 'risk' : 'passes',
    annualCondensationKgM2: sum(amounts.filter(amount => amount > 0)),
    annualDryingPotentialKgM2: sum(amounts.filter(amount => amount < 0).map(Math.abs)),
    maxAccumulatedMoistureKgM2: maximum,
    annualCondensationMonths: wetMonths.length,
    allowableAccumulatedMoistureKgM2: allowable,
  }
}

function wholeYear({ climate }: EnvelopeInput, series: keyof typeof MONTHLY_LIMITS) {
  const { min, max } = MONTHLY_LIMITS[series]
  const months = climate[series]
  return months?.length === 12 && months.every(value => value >= min && value <= max) ? months : undefined
}

function sum(values: number[]): number {
  return values.reduce((total, value) => total + value, 0)
}

/** A boundary that dries out runs a second year, so that its January starts with the autumn's moisture. */
function largestStore(amounts: number[]): number {
  const months = sum(amounts) > 0 ? amounts : [...amounts, ...amounts]
  let store = 0
  const stores = months.map(amount => {
    store = Math.max(0, store + amount)
    return store
  })
  return Math.max(...stores.slice(-12))
}

function worse(chosen: Boundary, next: Boundary): Boundary {
  const [before, after] = [weight(chosen), weight(next)]
  const isWorse = after.rank === before.rank ? after.amount > before.amount : after.rank > before.rank
  return isWorse ? next : chosen
}

/** By rank first: a boundary that fails, or can't be judged, must not hide behind a wetter one that may be wet. */
function weight(boundary: Boundary): { rank: number; amount: number } {
  const { net, maximum, allowable } = boundary
  if (net > TOLERANCE_KG_M2) return { rank: 3, amount: net }
  if (isOverfull(boundary)) return { rank: 2, amount: maximum }
  return { rank: allowable === undefined && maximum > TOLERANCE_KG_M2 ? 1 : 0, amount: maximum }
}

function isOverfull({ maximum, allowable }: Boundary): boolean {
  return allowable !== undefined && maximum > allowable + TOLERANCE_KG_M2
}

/**
 * What the halves of the nearest layers that hold moisture may take up on both sides of a boundary, kg/m² (Δw of
 * SP 50.13330, table 11).
 */
function allowableMoisture(layers: WorkingLayer[], count: number): number | undefined {
  const holdsMoisture = ({ layer }: WorkingLayer) => isMaterialLayer(layer)
  const neighbours = [layers.slice(0, count).findLast(holdsMoisture), layers.slice(count).find(holdsMoisture)]
  let allowable = 0
  for (const neighbour of neighbours) {
    if (!neighbour) continue
    const increasePct = neighbour.layer.material?.allowableMoistureIncreasePct
    if (neighbour.massPerAreaKgM2 === undefined || !isNonNegative(increasePct)) return undefined
    allowable += (neighbour.massPerAreaKgM2 * 0.5 * increasePct) / 100
  }
  return allowable
}
