import type { MoistureAssessment } from '../../types.ts'
import { isMaterialLayer } from '../layers/layer-kinds.ts'
import { saturationPressure, tangencyPoint } from '../vapor.ts'
import type { MoistureCapacity } from './moisture-capacity.ts'
import { type CalculatedLayer, HOURS_PER_MONTH, type MonthlyConditions } from './monthly-conditions.ts'

/** A plane of the section where vapour condenses in some month. */
export type MoisturePlane = {
  layerIndex: number
  /** Position in the layer, from its inner face. */
  fraction: number
  /** Boundary b lies between layers b − 1 and b; absent for a plane inside a material layer. */
  boundaryIndex?: number
  /** The layers whose capacity the plane draws on. */
  materialLayerIds: string[]
  /** Seasonal storage, kg/m². */
  storage: number
  /** January first; positive is condensation. */
  monthlyBalancesKgM2: number[]
  /** Allowable storage, kg/m². */
  capacity?: number
  assessment: MoistureAssessment
}

/** A plane with the figures behind its assessment. */
export type JudgedPlane = {
  plane: MoisturePlane
  /** Of the whole year, kg/m². */
  condensation: number
  drying: number
  /** Indices of the layers whose capacity was asked for. */
  owners: number[]
  /** The capacity counts every component of these layers. */
  complete: boolean
}

/** Smallest amount that counts as moisture, kg/m². */
export const TRACE_KG_M2 = 1e-9
/** Amount by which a limit must be exceeded, kg/m². */
export const TOLERANCE_KG_M2 = 0.001

/** Positions worth checking in a layer: its faces, even steps, and each month's point of highest humidity. */
function planeFractions(
  { layer }: CalculatedLayer,
  index: number,
  vaporBefore: number,
  year: MonthlyConditions,
  subdivisions: number,
): Set<number> {
  const fractions = new Set([0, 1])
  if (!isMaterialLayer(layer)) return fractions
  const steps = Math.max(2, Math.floor(subdivisions))
  for (let step = 1; step < steps; step++) fractions.add(step / steps)
  const { insideC, insidePa, totalVapor } = year
  year.resistances.forEach(({ before, values, total }, month) => {
    const temperatureDrop = insideC - year.outsideC[month]!
    const pressureDrop = insidePa - year.outsidePa[month]!
    const innerC = insideC - (temperatureDrop * before[index]!) / total
    const innerPa = insidePa - (pressureDrop * vaporBefore) / totalVapor
    const tangency = tangencyPoint(
      innerC,
      innerC - (temperatureDrop * values[index]!) / total,
      innerPa,
      innerPa - (pressureDrop * year.vaporResistances[index]!) / totalVapor,
    )
    if (tangency !== undefined) fractions.add(tangency)
  })
  return fractions
}

/** What condenses (positive) or could dry out (negative) at a plane kept at saturation, kg/m² a month. */
function monthlyBalances(
  index: number,
  fraction: number,
  vaporInside: number,
  vaporOutside: number,
  { insideC, insidePa, outsideC, outsidePa, resistances }: MonthlyConditions,
): number[] {
  return resistances.map(({ before, values, total }, month) => {
    const resistance = before[index]! + fraction * values[index]!
    const planeC = insideC - ((insideC - outsideC[month]!) * resistance) / total
    const saturation = saturationPressure(planeC)
    const inflow = (insidePa - saturation) / vaporInside
    const outflow = (saturation - outsidePa[month]!) / vaporOutside
    return ((inflow - outflow) * HOURS_PER_MONTH) / 1e6
  })
}

/** Largest amount stored in a year; a plane that dries out starts with what the year before left. */
function seasonalStorage(balances: number[], net: number): number {
  let stored = 0
  let largest = 0
  if (net <= 0) for (const balance of balances) stored = Math.max(0, stored + balance)
  for (const balance of balances) {
    stored = Math.max(0, stored + balance)
    largest = Math.max(largest, stored)
  }
  return largest
}

/** The plane's own layer, or the nearest material layers on either side of a boundary. */
function owningLayers(
  layers: readonly CalculatedLayer[],
  index: number,
  boundary: number | undefined,
): number[] {
  if (boundary === undefined) return [index]
  const inward = layers.findLastIndex(({ layer }, other) => other < boundary && isMaterialLayer(layer))
  const outward = layers.findIndex(({ layer }, other) => other >= boundary && isMaterialLayer(layer))
  return [inward, outward].filter(other => other >= 0)
}

/** A boundary may fill half of each neighbour, and only when both are fully known. */
function planeCapacity(
  owners: MoistureCapacity[],
  isBoundary: boolean,
  complete: boolean,
): number | undefined {
  if (!isBoundary) return owners[0]!.capacityKgM2
  if (!complete || owners.length === 0) return undefined
  return owners.reduce((sum, owner) => sum + owner.capacityKgM2! / 2, 0)
}

function assess(storage: number, capacity: number | undefined, complete: boolean): MoistureAssessment {
  if (capacity !== undefined && storage - capacity > TOLERANCE_KG_M2) return 'risk'
  return capacity === undefined || !complete ? 'insufficient-data' : 'passes'
}

/** Every plane that condenses, layer by layer from the inside: faces first, then the planes between them. */
export function condensingPlanes(
  layers: readonly CalculatedLayer[],
  capacities: readonly MoistureCapacity[],
  year: MonthlyConditions,
  subdivisions: number,
): JudgedPlane[] {
  const planes: JudgedPlane[] = []
  let vaporBefore = 0
  layers.forEach((entry, layerIndex) => {
    const ownVapor = year.vaporResistances[layerIndex]!
    for (const fraction of planeFractions(entry, layerIndex, vaporBefore, year, subdivisions)) {
      const vaporInside = vaporBefore + fraction * ownVapor
      const vaporOutside = year.totalVapor - vaporInside
      if (vaporInside <= 0 || vaporOutside <= 0) continue

      const balances = monthlyBalances(layerIndex, fraction, vaporInside, vaporOutside, year)
      const condensation = balances.reduce((sum, balance) => sum + Math.max(0, balance), 0)
      if (condensation <= TRACE_KG_M2) continue
      const drying = balances.reduce((sum, balance) => sum + Math.max(0, -balance), 0)

      const storage = seasonalStorage(balances, condensation - drying)
      const boundaryIndex = fraction === 0 ? layerIndex : fraction === 1 ? layerIndex + 1 : undefined
      const owners = owningLayers(layers, layerIndex, boundaryIndex)
      const ownerCapacities = owners.map(owner => capacities[owner]!)
      const complete = ownerCapacities.every(owner => owner.complete)
      const capacity = planeCapacity(ownerCapacities, boundaryIndex !== undefined, complete)
      planes.push({
        plane: {
          layerIndex,
          fraction,
          boundaryIndex,
          materialLayerIds: owners.map(owner => layers[owner]!.layer.id),
          storage,
          monthlyBalancesKgM2: balances,
          capacity,
          assessment: assess(storage, capacity, complete),
        },
        condensation,
        drying,
        owners,
        complete,
      })
    }
    vaporBefore += ownVapor
  })
  return planes
}
