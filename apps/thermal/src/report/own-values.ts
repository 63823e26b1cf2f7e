import type { EnvelopeLayer, ThermalMaterial } from '@marlox/thermal-core'
import { formatGiven } from '@marlox/ui'
import { assemblyTemplates } from '../library/assemblies.ts'
import { entryForLayer } from '../library/entry-for-layer.ts'
import { catalogueRecordFor, differsFromCatalogue } from '../model/catalogue-reference.ts'

const MATERIAL_VALUES = [
  ['conductivityA', 'λА', ''],
  ['conductivityB', 'λБ', ''],
  ['vaporPermeability', 'μ', ''],
  ['allowableMoistureIncreasePct', 'Δw', '\u00a0%'],
  ['densityKgM3', 'ρ', '\u00a0кг/м³'],
] as const

/** A material that the user made: its source is the user, too. */
function isOwnMaterial(material: ThermalMaterial): boolean {
  return material.custom === true && catalogueRecordFor(material) === undefined
}

function ownMaterialValues(material: ThermalMaterial): string[] {
  if (!material.custom) return []
  const isOwn = isOwnMaterial(material)
  return MATERIAL_VALUES.filter(([property]) =>
    isOwn ? Number.isFinite(material[property]) : differsFromCatalogue(material, property),
  ).map(([property, symbol, unit]) => `${symbol}\u00a0${formatGiven(material[property])}${unit}`)
}

function ownVaporResistance(layer: EnvelopeLayer): string[] {
  const { kind, material, fixedVaporResistance } = layer
  if (kind !== 'membrane' || fixedVaporResistance === undefined) return []
  const ofTemplates = assemblyTemplates.flatMap(({ layers = [] }) =>
    layers.filter(({ materialId }) => materialId === material?.id),
  )
  const isKnown = [entryForLayer(layer)?.membrane, ...ofTemplates].some(
    known => known?.fixedVaporResistance === fixedVaporResistance,
  )
  return isKnown ? [] : [`Rп\u00a0${formatGiven(fixedVaporResistance)}`]
}

/** What of one of a layer's materials the user gave. */
function ownValues(layer: EnvelopeLayer, material: ThermalMaterial | undefined): string {
  if (!material) return ''
  const resistance = material === layer.material ? ownVaporResistance(layer) : []
  return [...ownMaterialValues(material), ...resistance].join(' · ')
}

/** Whether the user replaced values that the material has from its source. */
export function departsFromSource(layer: EnvelopeLayer, material: ThermalMaterial): boolean {
  return !isOwnMaterial(material) && ownValues(layer, material) !== ''
}

export function crossMaterial({ execution }: EnvelopeLayer): ThermalMaterial | undefined {
  return execution?.mode === 'frame' ? execution.cross?.material : undefined
}

/** The values of a layer that the user gave; empty where all are those of the sources. */
export function ownLayerValues(layer: EnvelopeLayer): string {
  const second = layer.kind === 'masonry' ? 'раствор' : 'стойки'
  const parts = [
    ['', ownValues(layer, layer.material)],
    [`${second}: `, ownValues(layer, layer.secondaryMaterial)],
    ['поперечные бруски: ', ownValues(layer, crossMaterial(layer))],
  ]
  const given = parts.filter(([, values]) => values).map(([part, values]) => `${part}${values}`)
  return given.length > 0 ? `Значения пользователя: ${given.join('; ')}` : ''
}
