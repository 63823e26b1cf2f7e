/*
 * Gathers the condensing planes of a section into one summary per material layer and one per
 * boundary. The monthly balance hands over its planes one at a time; each is filed under its layer
 * or boundary index, and its twelve balances are run through three years from a dry start. The
 * summaries are built once all planes are in, and percentages relate the moisture to dry mass.
 */
import type {
  EnvelopeInput,
  EnvelopeResult,
  SeasonalBoundary,
  SeasonalDetails,
  SeasonalLayer,
} from '../../types.ts'
import { isCompositeLayer, isMaterialLayer } from '../layers/layer-kinds.ts'
import { surfaceCoefficients } from '../norms.ts'
import { hasVentilatedGap } from '../section.ts'
import { monthlyMoistureBalance } from './moisture-balance.ts'
import { layerMoistureCapacity, type MoistureCapacity } from './moisture-capacity.ts'
import type { MoisturePlane } from './moisture-planes.ts'
import { type CalculatedLayer, calculatedLayers } from './monthly-conditions.ts'

/** The condensing planes of one layer, or of one boundary, as far as they matter. */
type PlaneGroup = {
  /**
   * Storage, capacity and assessment are taken from this plane. It can differ from the one with
   * the highest peak, because seasonal storage and the three-year history start from different
   * amounts.
   */
  wettest: MoisturePlane
  /** The plane whose history peaks highest. */
  peakPlane: MoisturePlane
  historyKgM2: number[]
  annualAccumulationKgM2: number
}

type MaterialLayer = CalculatedLayer & {
  /**
   * Counts all calculated layers, not just material ones, so that it matches the layer index of a
   * plane.
   */
  layerIndex: number
  capacity: MoistureCapacity
  /** Usable dry mass, kg/m². */
  dryMass?: number
}

/** Moisture over three years from a dry January: the start and 36 months. */
export function cumulativeMoistureHistory(balancesKgM2: readonly number[]): number[] {
  // An empty history makes the accumulation undefined, which is then counted as 0.
  if (balancesKgM2.length !== 12 || !balancesKgM2.every(Number.isFinite)) return []
  const history = [0]
  // A plane cannot dry below zero: after +0.3 and −0.5 it holds 0, not −0.2, and the next wet
  // month starts from there.
  for (let month = 0; month < 36; month++)
    history.push(Math.max(0, history[month]! + balancesKgM2[month % 12]!))
  return history
}

/** What the third year adds to the second. */
export function thirdYearAccumulation(historyKgM2: readonly number[]): number | undefined {
  if (historyKgM2.length < 37 || !historyKgM2.every(Number.isFinite)) return undefined
  // Compares entry 36 with entry 24, the ends of the third and second years: 0.9 after 0.6 gives
  // 0.3.
  const added = historyKgM2.at(-1)! - historyKgM2.at(-13)!
  return added > 1e-9 ? added : 0
}

/**
 * Keeps the largest storage, the highest peak and the largest accumulation separately, so the
 * three figures of a group may come from different planes.
 */
function addPlane(groups: Map<number, PlaneGroup>, key: number, plane: MoisturePlane): void {
  const historyKgM2 = cumulativeMoistureHistory(plane.monthlyBalancesKgM2)
  const annualAccumulationKgM2 = thirdYearAccumulation(historyKgM2) ?? 0
  const group = groups.get(key)
  if (!group) {
    groups.set(key, { wettest: plane, peakPlane: plane, historyKgM2, annualAccumulationKgM2 })
    return
  }
  if (plane.storage > group.wettest.storage) group.wettest = plane
  // An empty history has a maximum of −Infinity, so it never replaces another and gives way to any
  // that has values.
  if (Math.max(...historyKgM2) > Math.max(...group.historyKgM2)) {
    group.peakPlane = plane
    group.historyKgM2 = historyKgM2
  }
  group.annualAccumulationKgM2 = Math.max(group.annualAccumulationKgM2, annualAccumulationKgM2)
}

function materialLayer(entry: CalculatedLayer, layerIndex: number): MaterialLayer {
  const capacity = layerMoistureCapacity(entry.layer, entry.mass)
  // A composite layer without a mass from its capacity gets none, rather than the mass of the
  // whole layer.
  const mass = capacity.massKgM2 ?? (isCompositeLayer(entry.layer) ? undefined : entry.mass)
  // The percentages divide by this mass, so zero and unusable values become undefined.
  const dryMass = mass !== undefined && Number.isFinite(mass) && mass > 0 ? mass : undefined
  return { ...entry, layerIndex, capacity, dryMass }
}

function seasonalLayer(
  { layer, layerIndex, capacity, dryMass }: MaterialLayer,
  group: PlaneGroup | undefined,
  available: boolean,
): SeasonalLayer {
  const common = {
    id: layer.id,
    layerIndex,
    name: layer.name,
    composite: isCompositeLayer(layer),
    limitPct: capacity.limitPct,
    controllingMaterial: capacity.materialName,
    capacityKgM2: capacity.capacityKgM2,
    capacityComplete: capacity.complete,
  }
  // Without a usable balance the storage figures are left out, so that missing data does not read
  // as zero moisture.
  if (!available) return { ...common, assessment: 'insufficient-data' }
  // No group means that no plane inside the layer condenses: it is reported dry with 37 zeros.
  // Moisture at its faces is counted under the boundaries instead.
  const storageKgM2 = group?.wettest.storage ?? 0
  return {
    ...common,
    storageKgM2,
    increasePct: dryMass && (storageKgM2 / dryMass) * 100,
    historyKgM2: group?.historyKgM2 ?? Array.from({ length: 37 }, () => 0),
    historyFraction: group?.peakPlane.fraction,
    annualAccumulationKgM2: group?.annualAccumulationKgM2 ?? 0,
    assessment: group?.wettest.assessment ?? 'dry',
  }
}

function seasonalBoundary(
  index: number,
  { wettest, historyKgM2, annualAccumulationKgM2 }: PlaneGroup,
  entries: CalculatedLayer[],
  materials: MaterialLayer[],
): SeasonalBoundary {
  const owners = wettest.materialLayerIds.flatMap(id => materials.find(({ layer }) => layer.id === id) ?? [])
  // Takes half of each neighbour, as the boundary's capacity does. Dry masses of 40 and 10 kg/m²
  // give 25, so 0.5 kg/m² stored is an increase of 2 %. One unknown mass leaves the percentages
  // undefined.
  const halfMass =
    owners.length > 0 && owners.every(({ dryMass }) => dryMass !== undefined)
      ? owners.reduce((sum, { dryMass }) => sum + dryMass! / 2, 0)
      : undefined
  const { storage, capacity, assessment } = wettest
  return {
    index,
    name: [entries[index - 1], entries[index]].flatMap(entry => entry?.layer.name || []).join(' / '),
    storageKgM2: storage,
    capacityKgM2: capacity,
    assessment,
    historyKgM2,
    increasePct: halfMass && (storage / halfMass) * 100,
    limitPct: halfMass && capacity !== undefined ? (capacity / halfMass) * 100 : undefined,
    annualAccumulationKgM2,
    missingMaterials: owners.filter(owner => !owner.capacity.complete).map(owner => owner.layer.name),
  }
}

/** Moisture of every material layer and condensing boundary over the year and over three years. */
export function buildSeasonalDetails(input: EnvelopeInput, result: EnvelopeResult): SeasonalDetails {
  const entries = calculatedLayers(input, result)
  const materials = entries.flatMap((entry, index) =>
    isMaterialLayer(entry.layer) ? [materialLayer(entry, index)] : [],
  )
  const insidePlanes = new Map<number, PlaneGroup>()
  // A boundary can arrive twice, as the outer face of one layer and the inner face of the next.
  // Both carry the same index and fall into one group.
  const boundaryPlanes = new Map<number, PlaneGroup>()
  // Stays false for an invalid result; the material layers are still listed, with their limits and
  // capacities.
  let available = false
  if (result.valid) {
    const { insideR } = surfaceCoefficients(input.kind, hasVentilatedGap(input))
    const balance = monthlyMoistureBalance(input, entries, result.thermalResistance, insideR, 64, plane => {
      if (plane.boundaryIndex === undefined) addPlane(insidePlanes, plane.layerIndex, plane)
      else addPlane(boundaryPlanes, plane.boundaryIndex, plane)
    })
    available = balance.annualMoistureAssessment !== 'insufficient-data'
  }
  // The map keeps the order in which boundaries were first met, so they are sorted to run from
  // inside to outside.
  return {
    available,
    layers: materials.map(material =>
      seasonalLayer(material, insidePlanes.get(material.layerIndex), available),
    ),
    boundaries: [...boundaryPlanes]
      .sort(([a], [b]) => a - b)
      .map(([index, group]) => seasonalBoundary(index, group, entries, materials)),
  }
}
