/*
 * Derives the equivalent conductivity, mass and vapour resistance of a single layer. A layer with
 * an execution record takes all three from its geometry; without one, composite kinds mix two
 * materials by the secondary fraction and the rest rely on the primary material. Missing data
 * gives undefined, which keeps it apart from the real zero that gaps have for mass and vapour
 * resistance.
 */
import { conductivityFor, isPositiveNumber } from '../../materials/material-properties.ts'
import type { EnvelopeLayer, OperationCondition } from '../../types.ts'
import { secondaryFractionOf } from '../execution/execution-geometry.ts'
import { executionProperties } from '../execution/execution-properties.ts'
import { isCompositeLayer, isGapLayer } from './layer-kinds.ts'

function mixed(layer: EnvelopeLayer, primary: number, secondary: number): number {
  // A share of 0.17 between 0.2 and 0.7 gives 0.166 + 0.119 = 0.285.
  const share = secondaryFractionOf(layer)
  return primary * (1 - share) + secondary * share
}

/** Equivalent conductivity, W/(m·°C). */
export function layerConductivity(layer: EnvelopeLayer, condition: OperationCondition): number | undefined {
  // An execution that gives no resistance makes the conductivity unknown; there is no fallback to
  // the secondary fraction. Otherwise the resistance is turned back into a conductivity: 200 mm
  // with 2.5 gives 0.08.
  if (layer.execution) {
    const resistance = executionProperties(layer, condition)?.thermalResistance
    return resistance !== undefined && layer.thicknessMm > 0
      ? layer.thicknessMm / 1000 / resistance
      : undefined
  }
  const primary = conductivityFor(layer.material, condition)
  if (primary === undefined) return undefined
  // Lower homogeneity raises the conductivity: 0.2 at 0.5 becomes 0.4. The floor of 0.01 prevents
  // division by zero, and values above 1 count as 1.
  if (layer.kind === 'heterogeneous') return primary / Math.min(1, Math.max(0.01, layer.homogeneity ?? 1))
  if (!isCompositeLayer(layer)) return primary
  const secondary = conductivityFor(layer.secondaryMaterial, condition)
  return secondary === undefined ? undefined : mixed(layer, primary, secondary)
}

/** A number that the user left empty is not known. */
function known(value: number | undefined): number | undefined {
  return Number.isFinite(value) ? value : undefined
}

/** kg/m² */
export function layerMassPerArea(layer: EnvelopeLayer): number | undefined {
  if (isGapLayer(layer)) return 0
  if (layer.execution) return executionProperties(layer, 'B')?.massPerAreaKgM2
  if (layer.kind === 'membrane') {
    // A given surface mass wins over density times thickness. Without it a membrane of zero
    // thickness has an unknown mass, not a mass of 0.
    const surfaceMass = known(layer.surfaceMassKgM2)
    if (surfaceMass !== undefined) return surfaceMass
    if (layer.thicknessMm === 0) return undefined
  }
  const primary = known(layer.material?.densityKgM3)
  if (primary === undefined) return undefined
  const depth = layer.thicknessMm / 1000
  if (!isCompositeLayer(layer)) return depth * primary
  const secondary = known(layer.secondaryMaterial?.densityKgM3)
  return secondary === undefined ? undefined : depth * mixed(layer, primary, secondary)
}

/** m²·h·Pa/mg */
export function layerVaporResistance(layer: EnvelopeLayer): number | undefined {
  if (isGapLayer(layer)) return 0
  if (layer.execution) return executionProperties(layer, 'B')?.vaporResistance
  // A fixed value overrides the permeability, but gaps and layers with an execution have already
  // returned above.
  if (layer.fixedVaporResistance !== undefined) return layer.fixedVaporResistance
  if (layer.kind === 'membrane' && layer.thicknessMm === 0) return undefined
  const primary = layer.material?.vaporPermeability
  if (!isPositiveNumber(primary)) return undefined
  const depth = layer.thicknessMm / 1000
  if (!isCompositeLayer(layer)) return depth / primary
  const secondary = layer.secondaryMaterial?.vaporPermeability
  return isPositiveNumber(secondary) ? depth / mixed(layer, primary, secondary) : undefined
}
