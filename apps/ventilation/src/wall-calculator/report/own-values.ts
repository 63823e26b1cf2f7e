import { type EnvelopeInput, type EnvelopeLayer, isGapLayer } from '@marlox/thermal-core'
import { formatGiven } from '@marlox/ui'
import { wallMaterialById } from '../reference/materials.ts'

const MATERIAL_VALUES = [
  ['conductivityA', 'λА', ''],
  ['conductivityB', 'λБ', ''],
  ['densityKgM3', 'ρ', 'кг/м³'],
  ['vaporPermeability', 'μ', ''],
  ['allowableMoistureIncreasePct', 'Δw', '%'],
] as const

function valueText(name: string, value: number | undefined, unit: string): string {
  return `${name} ${formatGiven(value)} ${unit}`.trim().replaceAll(' ', '\u00a0')
}

/** The values of a layer's material that the user gave, in words; empty where all are those of the table. */
export function ownMaterialValues(layer: EnvelopeLayer): string {
  const { material } = layer
  // A gap keeps the material that it had before, and does without it.
  if (!material?.custom || isGapLayer(layer)) return ''
  const ofTable = wallMaterialById(material.id)
  return MATERIAL_VALUES.filter(([field]) => material[field] !== ofTable?.[field])
    .map(([field, name, unit]) => valueText(name, material[field], unit))
    .join(' · ')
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
