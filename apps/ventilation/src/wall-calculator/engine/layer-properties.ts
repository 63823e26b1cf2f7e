/*
 * Derives a layer's thermal resistance, mass and vapour resistance from its thickness and
 * materials. Undefined means that the data do not suffice, while 0 is a real answer, and callers
 * rely on the difference. Gaps and membranes are settled first by values of their own; what
 * remains goes through the mean of one or two materials.
 */
import {
  conductivityFor,
  type EnvelopeLayer,
  isCompositeLayer,
  isGapLayer,
  type OperationCondition,
  secondaryFractionOf,
  type ThermalMaterial,
} from '@marlox/thermal-core'
import { clamp, isNonNegative, isPositive } from '@marlox/ventilation-core'

/** A value that no material can have counts as not given: it would pass for a result otherwise. */
function usable(value: number | undefined, isUsable = isNonNegative): number | undefined {
  return isUsable(value) ? value : undefined
}

/** A property of the layer's material; in a frame or masonry, the mean of its two materials by their shares. */
function mixed(
  layer: EnvelopeLayer,
  propertyOf: (material?: ThermalMaterial) => number | undefined,
  isUsable: typeof isPositive,
): number | undefined {
  const first = usable(propertyOf(layer.material), isUsable)
  if (!isCompositeLayer(layer)) return first
  const second = usable(propertyOf(layer.secondaryMaterial), isUsable)
  // One known material of two is not enough: its value alone would pass for that of the whole
  // layer.
  if (first === undefined || second === undefined) return undefined
  const share = secondaryFractionOf(layer)
  // With 0.04 and 0.18 at a share of 0.1 the mean is 0.036 + 0.018 = 0.054.
  return usable(first * (1 - share) + second * share, isUsable)
}

/** Effective λ, W/(m·K). */
function layerConductivity(layer: EnvelopeLayer, condition: OperationCondition): number | undefined {
  const conductivity = mixed(layer, material => conductivityFor(material, condition), isPositive)
  if (conductivity === undefined || layer.kind !== 'heterogeneous') return conductivity
  // Uniformity below 1 raises λ and so lowers the resistance: 0.04 at 0.8 gives 0.05. The lower
  // bound keeps the divisor off zero.
  return usable(conductivity / clamp(layer.homogeneity ?? 1, 0.01, 1))
}

/** m²·K/W */
export function layerThermalResistance(
  layer: EnvelopeLayer,
  condition: OperationCondition,
): number | undefined {
  if (isGapLayer(layer)) return usable(layer.fixedThermalResistance)
  // A film without thickness resists no heat, so it needs no conductivity.
  if (layer.kind === 'membrane' && layer.thicknessMm === 0) return 0
  const conductivity = layerConductivity(layer, condition)
  // Millimetres become metres first: 100 mm at 0.04 gives 0.1 / 0.04 = 2.5.
  return conductivity === undefined ? undefined : layer.thicknessMm / 1000 / conductivity
}

/** kg/m² */
export function layerMassPerArea(layer: EnvelopeLayer): number | undefined {
  if (isGapLayer(layer)) return 0
  if (layer.kind === 'membrane') {
    if (isNonNegative(layer.surfaceMassKgM2)) return layer.surfaceMassKgM2
    // Thickness times density would give 0 here and hide that the film's mass is not known.
    if (layer.thicknessMm === 0) return undefined
  }
  const density = mixed(layer, material => material?.densityKgM3, isNonNegative)
  return density === undefined ? undefined : (layer.thicknessMm / 1000) * density
}

/** m²·h·Pa/mg */
export function layerVaporResistance(layer: EnvelopeLayer): number | undefined {
  if (isGapLayer(layer)) return 0
  if (layer.kind === 'membrane') {
    if (isNonNegative(layer.fixedVaporResistance)) return layer.fixedVaporResistance
    // As with mass, a zero thickness would come out as no resistance at all, though a film may
    // well hold vapour back.
    if (layer.thicknessMm === 0) return undefined
  }
  const permeability = mixed(layer, material => material?.vaporPermeability, isPositive)
  return permeability === undefined ? undefined : layer.thicknessMm / 1000 / permeability
}
