import {
  type EnvelopeInput,
  type EnvelopeLayer,
  isCompositeLayer,
  isGapLayer,
  isMaterialLayer,
  type OperationCondition,
  type ThermalMaterial,
} from '@marlox/thermal-core'
import { formatGiven } from '@marlox/ui'
import { AIR_GAP_RESISTANCE } from '../layers/layer-edits.ts'
import { LAYER_KIND_LABELS } from '../reference/layer-kinds.ts'
import { wallMaterialById } from '../reference/materials.ts'

export interface PrintedLayer {
  layer: EnvelopeLayer
  condition: OperationCondition
  /** Outside a ventilated gap, where it only weighs. */
  excluded: boolean
}

interface MaterialValue {
  field: keyof ThermalMaterial
  name: string
  unit?: string
  /** Whether the result depends on it. */
  counts: (printed: PrintedLayer) => boolean
}

const MATERIAL_VALUES: readonly MaterialValue[] = [
  {
    field: 'conductivityA',
    name: 'λА',
    counts: ({ condition, excluded }) => condition === 'A' && !excluded,
  },
  {
    field: 'conductivityB',
    name: 'λБ',
    counts: ({ condition, excluded }) => condition === 'B' && !excluded,
  },
  {
    field: 'densityKgM3',
    name: 'ρ',
    unit: 'кг/м³',
    counts: ({ layer }) => layer.surfaceMassKgM2 === undefined,
  },
  {
    field: 'vaporPermeability',
    name: 'μ',
    counts: ({ layer, excluded }) => layer.fixedVaporResistance === undefined && !excluded,
  },
  {
    field: 'allowableMoistureIncreasePct',
    name: 'Δw',
    unit: '%',
    counts: ({ layer, excluded }) => isMaterialLayer(layer) && !excluded,
  },
]

function valueText(name: string, value: number | undefined, unit = ''): string {
  return `${name} ${formatGiven(value)} ${unit}`.trim().replaceAll(' ', '\u00a0')
}

/** What a layer is beside its material, in words: its studs, its mortar or its uniformity. */
export function makeUp({ layer, excluded }: PrintedLayer): string {
  const { kind, homogeneity = 1, secondaryMaterial, secondaryFraction = 0 } = layer
  if (isCompositeLayer(layer))
    return `${LAYER_KIND_LABELS[kind]}: ${secondaryMaterial!.name}, ${valueText('доля', secondaryFraction * 100, '%')}`
  return kind === 'heterogeneous' && !excluded ? valueText('Коэффициент однородности', homogeneity) : ''
}

/** The values that the user gave in place of those of the material in the table, in words. */
export function ownMaterialValues(printed: PrintedLayer): string[] {
  const { material, thicknessMm } = printed.layer
  // A film without a thickness has only what its passport says.
  if (!material?.custom || thicknessMm === 0) return []
  const ofTable = wallMaterialById(material.id)
  return MATERIAL_VALUES.filter(
    ({ field, counts }) => counts(printed) && material[field] !== ofTable?.[field],
  ).map(({ field, name, unit }) => valueText(name, material[field] as number | undefined, unit))
}

/** All values of a layer that the user gave, in words. */
export function ownValues(printed: PrintedLayer): string[] {
  const { layer, excluded } = printed
  const { kind, material, surfaceMassKgM2, fixedVaporResistance, fixedThermalResistance } = layer
  const values = ownMaterialValues(printed)
  if (kind === 'membrane' && surfaceMassKgM2 !== material?.surfaceMassKgM2)
    values.push(valueText('масса', surfaceMassKgM2, 'кг/м²'))
  if (excluded) return values
  if (fixedVaporResistance !== undefined) values.push(valueText('Rп', fixedVaporResistance))
  if (isGapLayer(layer) && fixedThermalResistance !== (kind === 'air-gap' ? AIR_GAP_RESISTANCE : 0))
    values.push(valueText('R', fixedThermalResistance))
  return values
}

/** What the calculation takes for the outside air in place of the climate's design values, in words. */
export function ownOutsideAir({ climate, outsideTemperatureC, outsideHumidityPct }: EnvelopeInput): string {
  const temperature = valueText('температура', outsideTemperatureC, '°C')
  const humidity = valueText('влажность', outsideHumidityPct, '%')
  return [
    ...(outsideTemperatureC === climate.coldFiveDayC ? [] : [temperature]),
    ...(outsideHumidityPct === climate.coldMonthHumidityPct ? [] : [humidity]),
  ].join(', ')
}
