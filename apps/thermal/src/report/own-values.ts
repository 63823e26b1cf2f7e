import {
  crossMembersOf,
  type EnvelopeLayer,
  migrateInput,
  newLayerId,
  type ThermalMaterial,
} from '@marlox/thermal-core'
import { formatGiven } from '@marlox/ui'
import {
  applyExecutionState,
  executionStateFromLayer,
  withSlotMaterial,
} from '../editor/execution/execution-state.ts'
import { catalogueEntries } from '../library/catalogue.ts'
import type { CatalogueEntry } from '../library/entry.ts'
import { entryForLayer } from '../library/entry-for-layer.ts'
import { entryToLayers } from '../library/place-entry.ts'
import { catalogueRecordFor, differsFromCatalogue } from '../model/catalogue-reference.ts'
import { defaultEnvelopeInput } from '../model/default-input.ts'
import type { ReportModel } from './report-model.ts'

type Calculation = Pick<ReportModel, 'input' | 'result'>

const MATERIAL_VALUES = [
  ['conductivityA', 'λА', ''],
  ['conductivityB', 'λБ', ''],
  ['vaporPermeability', 'μ', ''],
  ['allowableMoistureIncreasePct', 'Δw', '%'],
  ['densityKgM3', 'ρ', 'кг/м³'],
] as const

/** The values of a layer beside those of its materials, by the part that they belong to. */
const LAYER_VALUES = {
  main: [
    ['homogeneity', 'однородность', ''],
    ['fixedThermalResistance', 'R', 'м²·К/Вт'],
    ['fixedVaporResistance', 'Rп', ''],
    ['surfaceMassKgM2', 'масса', 'кг/м²'],
    ['unitWidthMm', 'длина камня', 'мм'],
    ['unitHeightMm', 'высота камня', 'мм'],
    ['grooveWidthMm', 'паз', 'мм'],
  ],
  second: [
    ['sharePct', 'доля', '%'],
    ['studWidthMm', 'ширина', 'мм'],
    ['profileFlangeWidthMm', 'полка', 'мм'],
    ['studStepMm', 'шаг', 'мм'],
    ['horizontalJointMm', 'горизонтальный шов', 'мм'],
    ['verticalJointMm', 'вертикальный шов', 'мм'],
  ],
  cross: [
    ['memberWidthMm', 'ширина', 'мм'],
    ['memberDepthMm', 'высота', 'мм'],
    ['memberStepMm', 'шаг', 'мм'],
  ],
} as const

type Part = keyof typeof LAYER_VALUES

/** Outside a ventilated gap only the mass counts, and heat and vapour do not. */
const COUNT_FOR_MASS: ReadonlySet<string> = new Set([
  'densityKgM3',
  'surfaceMassKgM2',
  ...[...LAYER_VALUES.second, ...LAYER_VALUES.cross].map(([name]) => name),
  'unitWidthMm',
  'unitHeightMm',
])

function written(symbol: string, value: unknown, unit: string): string {
  const figure = `${symbol}\u00a0${formatGiven(value as number)}`
  return unit ? `${figure}\u00a0${unit}` : figure
}

/** Every layer of the catalogue as it comes into a construction. */
const CATALOGUE_LAYERS = placed(catalogueEntries)

function placed(entries: readonly CatalogueEntry[]): EnvelopeLayer[] {
  const layers = entries.flatMap(entry => entryToLayers(entry, newLayerId))
  return migrateInput({ ...defaultEnvelopeInput(), layers }).input.layers
}

/** How a layer of this kind and material begins, in the catalogue and in the editor of its make-up. */
function beginnings(layer: EnvelopeLayer): EnvelopeLayer[] {
  const entry = entryForLayer(layer)
  return [
    ...CATALOGUE_LAYERS.filter(
      ({ kind, material }) => kind === layer.kind && material?.id === layer.material?.id,
    ),
    ...(entry ? placed([entry]) : []),
    begun(layer),
  ]
}

/** Without studs of its own a frame begins with those of timber; steel ones have other sizes. */
function begun({ id, name, kind, thicknessMm, enabled, material }: EnvelopeLayer, studs?: ThermalMaterial) {
  const bare = { id, name, kind, thicknessMm, enabled, ...(material && { material }) }
  const state = executionStateFromLayer(bare)
  return applyExecutionState(bare, studs ? withSlotMaterial(state, 'stud', studs) : state)
}

function valuesOf(layer: EnvelopeLayer): Record<string, unknown> {
  const { homogeneity = 1, secondaryMaterial, secondaryFraction = 0.1, execution } = layer
  const share = secondaryMaterial && !execution ? { sharePct: 100 * secondaryFraction } : {}
  return { ...layer, homogeneity, ...share, ...execution, ...crossMembersOf(layer) }
}

/** Whether the result reads this value of the layer, or of its materials. */
function counts({ input, result }: Calculation, layer: EnvelopeLayer, name: string): boolean {
  const found = result.layers.find(({ layerId }) => layerId === layer.id)
  if (!found) return false
  if (found.excludedFromThermalCalculation && !COUNT_FOR_MASS.has(name)) return false
  if (layer.kind !== 'membrane')
    return name !== (input.operationCondition === 'A' ? 'conductivityB' : 'conductivityA')
  if (name === 'densityKgM3') return layer.surfaceMassKgM2 === undefined
  return name === 'vaporPermeability' ? layer.fixedVaporResistance === undefined : name in layer
}

/** A material that the user made: its source is the user, too. */
function isOwnMaterial(material: ThermalMaterial): boolean {
  return material.custom === true && catalogueRecordFor(material) === undefined
}

function ownMaterialValues(
  calculation: Calculation,
  layer: EnvelopeLayer,
  material: ThermalMaterial | undefined,
): string[] {
  if (!material?.custom) return []
  const isOwn = isOwnMaterial(material)
  return MATERIAL_VALUES.filter(
    ([name]) =>
      counts(calculation, layer, name) &&
      (isOwn ? Number.isFinite(material[name]) : differsFromCatalogue(material, name)),
  ).map(([name, symbol, unit]) => written(symbol, material[name], unit))
}

/** Whether the user replaced values that the material has from its source. */
export function departsFromSource(
  calculation: Calculation,
  layer: EnvelopeLayer,
  material: ThermalMaterial,
): boolean {
  if (isOwnMaterial(material)) return false
  const ofFilm = material === layer.material && layer.kind === 'membrane'
  return (
    ownMaterialValues(calculation, layer, material).length > 0 ||
    (ofFilm && ownPartValues(calculation, layer, 'main').length > 0)
  )
}

/** The values of a part of the layer that it did not begin with. */
function ownPartValues(calculation: Calculation, layer: EnvelopeLayer, part: Part): string[] {
  const values = valuesOf(layer)
  const known = [...beginnings(layer), begun(layer, layer.secondaryMaterial)].map(valuesOf)
  return LAYER_VALUES[part]
    .filter(
      ([name]) =>
        Number.isFinite(values[name]) &&
        counts(calculation, layer, name) &&
        known.every(beginning => beginning[name] !== values[name]),
    )
    .map(([name, symbol, unit]) => written(symbol, values[name], unit))
}

/** The name of a part's material if the layer did not begin with it. */
function chosenMaterial(
  layer: EnvelopeLayer,
  materialOf: (layer: EnvelopeLayer) => ThermalMaterial | undefined,
): string[] {
  const material = materialOf(layer)
  return material && beginnings(layer).every(known => materialOf(known)?.id !== material.id)
    ? [`«${material.name}»`]
    : []
}

export function crossMaterial(layer: EnvelopeLayer): ThermalMaterial | undefined {
  return crossMembersOf(layer)?.material
}

/** The values that the user gave of a layer and that count; empty where all are those of the sources. */
export function ownLayerValues(calculation: Calculation, layer: EnvelopeLayer): string {
  if (!calculation.result.layers.some(({ layerId }) => layerId === layer.id)) return ''
  const own = (part: Part, material: ThermalMaterial | undefined) => [
    ...ownMaterialValues(calculation, layer, material),
    ...ownPartValues(calculation, layer, part),
  ]
  const parts = [
    ['', own('main', layer.material)],
    [
      layer.kind === 'masonry' ? 'раствор: ' : 'стойки: ',
      [...chosenMaterial(layer, known => known.secondaryMaterial), ...own('second', layer.secondaryMaterial)],
    ],
    ['поперечные бруски: ', [...chosenMaterial(layer, crossMaterial), ...own('cross', crossMaterial(layer))]],
  ] as const
  const given = parts.filter(([, values]) => values.length > 0)
  return given.length > 0
    ? `Значения пользователя: ${given.map(([part, values]) => part + values.join(' · ')).join('; ')}`
    : ''
}
