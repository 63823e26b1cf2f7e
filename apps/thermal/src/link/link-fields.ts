import {
  type EnvelopeClimate,
  type EnvelopeInput,
  type EnvelopeLayer,
  layerDisplayName,
} from '@marlox/thermal-core'
import { specialEntries } from '../library/catalogue.ts'
import { coldestMonth } from '../model/outside-conditions.ts'

/** How a share code writes a value; each may be absent. */
export type LinkValueKind = 'number' | 'text' | 'boolean' | 'months' | 'texts' | 'pair'
export type LinkFields = readonly (readonly [name: string, kind: LinkValueKind])[]

// The position of a field in its list is its bit in the codes of released links: append, never reorder. That is why
// these lists do not follow those of the model.

function numbers(...names: readonly string[]): LinkFields {
  return names.map(name => [name, 'number'])
}

function texts(...names: readonly string[]): LinkFields {
  return names.map(name => [name, 'text'])
}

export const MATERIAL_NUMBER_FIELDS = [
  'densityKgM3',
  'heatCapacityKjKgC',
  'conductivityA',
  'conductivityB',
  'vaporPermeability',
  'heatAbsorptionA',
  'heatAbsorptionB',
  'surfaceMassKgM2',
  'allowableMoistureIncreasePct',
] as const

export const CLIMATE_NUMBER_FIELDS = [
  'coldFiveDayC',
  'heatingPeriodDays',
  'heatingPeriodMeanC',
  'coldMonthHumidityPct',
] as const

export const MATERIAL_LINK_FIELDS: LinkFields = [
  ...numbers(...MATERIAL_NUMBER_FIELDS),
  ...texts('id', 'name', 'category', 'source'),
  ['custom', 'boolean'],
]

export const CLIMATE_LINK_FIELDS: LinkFields = [
  ...numbers(...CLIMATE_NUMBER_FIELDS),
  ['monthlyMeanTemperatureC', 'months'],
  ['monthlyVaporPressureHpa', 'months'],
  ...texts('id', 'locality', 'region', 'source', 'country'),
  ['manual', 'boolean'],
]

const SETTLEMENT_FIELDS: LinkFields = [
  ...numbers('latitude', 'longitude', 'settlementCode'),
  ...texts('datasetVersion', 'district', 'sourceKind'),
  ['qualityFlags', 'texts'],
  ['period', 'pair'],
]

export const SETTLEMENT_CLIMATE_LINK_FIELDS: LinkFields = [...CLIMATE_LINK_FIELDS, ...SETTLEMENT_FIELDS]

export const CONDITION_LINK_FIELDS = numbers(
  'insideTemperatureC',
  'insideHumidityPct',
  'outsideTemperatureC',
  'outsideHumidityPct',
  'areaM2',
)

export const LAYER_LINK_FIELDS = numbers(
  'secondaryFraction',
  'homogeneity',
  'surfaceMassKgM2',
  'fixedThermalResistance',
  'fixedVaporResistance',
)

export const FRAME_LINK_FIELDS = numbers('studWidthMm', 'studStepMm')
export const FRAME_FLANGE_LINK_FIELDS = numbers('studWidthMm', 'studStepMm', 'profileFlangeWidthMm')
export const CROSS_MEMBER_LINK_FIELDS = numbers('memberWidthMm', 'memberDepthMm', 'memberStepMm')
export const MASONRY_LINK_FIELDS = numbers(
  'unitWidthMm',
  'unitHeightMm',
  'horizontalJointMm',
  'verticalJointMm',
)
export const LOG_LINK_FIELDS = numbers('diameterMm', 'grooveWidthMm')

// What the reader rebuilds before it applies the changes that a link carries.

export const manualClimateBase = { locality: 'Ручной климат', region: '', source: '' }
export const FRAME_BASE = { studWidthMm: 50, studStepMm: 600 }
export const CROSS_MEMBER_BASE = { memberWidthMm: 50, memberDepthMm: 50, memberStepMm: 600 }

type LinkConditions = Pick<
  EnvelopeInput,
  'insideTemperatureC' | 'insideHumidityPct' | 'outsideTemperatureC' | 'outsideHumidityPct' | 'areaM2'
>

/** Not the calculator's defaults: released links rest on these values. */
export function linkBaselineConditions(climate: EnvelopeClimate): LinkConditions {
  const coldest = coldestMonth(climate)
  return {
    insideTemperatureC: 20,
    insideHumidityPct: 55,
    outsideTemperatureC: coldest?.temperatureC ?? -7,
    outsideHumidityPct: coldest?.humidityPct ?? 82,
    areaM2: 10,
  }
}

export function linkLayerBaseline({ execution }: Pick<EnvelopeLayer, 'execution'>): {
  secondaryFraction?: number
} {
  return execution?.mode === 'frame'
    ? { secondaryFraction: execution.studWidthMm / execution.studStepMm }
    : {}
}

/** The name that a layer gets from a link without one. */
export function linkLayerName(layer: EnvelopeLayer): string {
  const gap = specialEntries.find(entry => entry.special!.kind === layer.kind)
  return layerDisplayName({ ...layer, name: layer.material?.name || gap?.name || 'Слой' })
}

/** Whether a climate carries any of what only settlement climates have. */
export function hasSettlementFields(climate: EnvelopeClimate): boolean {
  return SETTLEMENT_FIELDS.some(([name]) => climate[name as keyof EnvelopeClimate] !== undefined)
}

/** Equality of field values: empty numbers are equal, 0 and −0 differ, lists go by their elements. */
export function sameLinkValue(a: unknown, b: unknown): boolean {
  if (!Array.isArray(a) || !Array.isArray(b)) return Object.is(a, b)
  return a.length === b.length && a.every((element, index) => sameLinkValue(element, b[index]))
}
