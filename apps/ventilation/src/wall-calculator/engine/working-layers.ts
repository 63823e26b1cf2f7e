/*
 * Prepares the enabled layers for calculation and reports what is wrong with or lacking in each.
 * Every layer gets its resistances and mass once, together with a mark that tells whether it lies
 * beyond the first ventilated gap. Sums and diagnostics then read these values, where undefined
 * stands for missing data and must not be taken for 0. The list is expected to run from the room
 * outwards.
 */
import {
  CONDITION_LETTERS,
  type EnvelopeDiagnostic,
  type EnvelopeInput,
  type EnvelopeLayer,
  isCompositeLayer,
  type OperationCondition,
} from '@marlox/thermal-core'
import { isNonNegative, isPositive } from '@marlox/ventilation-core'
import { layerMassPerArea, layerThermalResistance, layerVaporResistance } from './layer-properties.ts'

export interface WorkingLayer {
  layer: EnvelopeLayer
  /** Outside the first ventilated gap: it has weight and thickness, but keeps in neither heat nor vapour. */
  excluded: boolean
  thermalResistance?: number
  vaporResistance?: number
  massPerAreaKgM2?: number
}

export function enabledLayers({ layers }: EnvelopeInput): EnvelopeLayer[] {
  return layers.filter(layer => layer.enabled)
}

export function workingLayers(input: EnvelopeInput): WorkingLayer[] {
  // Disabled layers go first, so a ventilated gap that is switched off excludes nothing.
  const layers = enabledLayers(input)
  const gapIndex = layers.findIndex(layer => layer.kind === 'ventilated-gap')
  return layers.map((layer, index) => {
    // The gap itself stays in. With it at index 2 of five layers, 3 and 4 are excluded; without a
    // gap the index is −1 and none are.
    const excluded = gapIndex >= 0 && index > gapIndex
    return {
      layer,
      excluded,
      thermalResistance: excluded ? undefined : layerThermalResistance(layer, input.operationCondition),
      vaporResistance: layerVaporResistance(layer),
      massPerAreaKgM2: layerMassPerArea(layer),
    }
  })
}

/** The sum of a property over the layers, or nothing when one of them lacks it. */
export function totalOf(
  layers: readonly WorkingLayer[],
  property: 'thermalResistance' | 'vaporResistance' | 'massPerAreaKgM2',
): number | undefined {
  // Adding up only the known ones would give a total that looks complete. An empty list is not a
  // lack: its sum is 0.
  if (layers.some(layer => layer[property] === undefined)) return undefined
  return layers.reduce((sum, layer) => sum + layer[property]!, 0)
}

/**
 * The checks are independent, so one layer may raise several diagnostics. Errors are for what the
 * heat calculation needs; a lack of mass or vapour data is only a warning.
 */
export function layerDiagnostics(working: WorkingLayer, condition: OperationCondition): EnvelopeDiagnostic[] {
  const { id: layerId, name, kind, thicknessMm } = working.layer
  const found: EnvelopeDiagnostic[] = []
  const raise = (code: EnvelopeDiagnostic['code'], level: EnvelopeDiagnostic['level'], message: string) =>
    found.push({ code, level, message, layerId })

  // Only a membrane may have a thickness of 0.
  const isThickness = kind === 'membrane' ? isNonNegative : isPositive
  if (!isThickness(thicknessMm)) raise('THICKNESS', 'error', `Проверьте толщину слоя «${name}».`)
  if (!hasPossibleShares(working.layer))
    raise('EXECUTION_GEOMETRY', 'error', `Проверьте доли и однородность слоя «${name}».`)
  // An excluded layer has its resistance left out on purpose, so nothing is missing there.
  if (working.thermalResistance === undefined && !working.excluded)
    raise(
      'MISSING_CONDUCTIVITY',
      'error',
      `Для слоя «${name}» не задана теплопроводность для условий ${CONDITION_LETTERS[condition]}.`,
    )
  const isFilm = kind === 'membrane'
  if (working.massPerAreaKgM2 === undefined)
    raise(
      'MISSING_DENSITY',
      'warning',
      isFilm
        ? `Для мембраны «${name}» не задана масса 1 м².`
        : `Массу нельзя определить: у слоя «${name}» нет плотности.`,
    )
  // Raised for excluded layers too, since their vapour resistance is still worked out.
  if (working.vaporResistance === undefined)
    raise(
      'MISSING_VAPOR',
      'warning',
      isFilm ? `Для мембраны «${name}» задайте Rп.` : `Для слоя «${name}» не задана паропроницаемость.`,
    )
  return found
}

/** A share of 150 % or a uniformity of 8 is a slip: the nearest possible value may flatter the layer. */
function hasPossibleShares(layer: EnvelopeLayer): boolean {
  const { kind, homogeneity = 1, secondaryFraction = 0 } = layer
  // Only the number that the layer's kind uses is judged. One left over from another kind raises
  // no error, and a kind that uses neither passes with 0.
  const share = kind === 'heterogeneous' ? homogeneity : isCompositeLayer(layer) ? secondaryFraction : 0
  // Without a number no conductivity comes out, and that is said.
  return Number.isNaN(share) || (share >= 0 && share <= 1)
}
