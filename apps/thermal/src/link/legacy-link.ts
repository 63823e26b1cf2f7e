/*
 * Reads links that carry a construction as separate query parameters. Tables pair a parameter
 * suffix with a model field and a form, and one routine applies them under a prefix for the input,
 * the climate, the layers and their materials. All these readers share the set `used`, in which
 * each notes the parameters it took; at the end a key outside that set makes the link invalid. The
 * assembled object must then pass the model's check before it is returned.
 */
import { NORMATIVE_PROFILES } from '@marlox/climate-selector/normative-profiles'
import { type EnvelopeInput, findCatalogueMaterial, isEnvelopeInput } from '@marlox/thermal-core'
import { fixSavedClimate } from '../model/outside-conditions.ts'
import { damagedLinkError } from './link-errors.ts'
import { MAXIMUM_LAYERS } from './link-limits.ts'

// Links before the share code spelled every field out as a parameter of its own. They are read, never written.

type Form = 'text' | 'number' | 'boolean' | 'months'
/**
 * The full parameter name is prefix plus suffix. An empty suffix stands for the prefix itself:
 * under "climate" it reads the id from "climate", while ".t5" reads "climate.t5".
 */
type LegacyKeys = readonly (readonly [suffix: string, field: string, form: Form])[]
type Fields = Record<string, unknown>
type LinkParameters = ReadonlyMap<string, string>

export const LEGACY_INPUT_KEYS: LegacyKeys = [
  ['type', 'kind', 'text'],
  ['condition', 'operationCondition', 'text'],
  ['ti', 'insideTemperatureC', 'number'],
  ['hi', 'insideHumidityPct', 'number'],
  ['to', 'outsideTemperatureC', 'number'],
  ['ho', 'outsideHumidityPct', 'number'],
  ['area', 'areaM2', 'number'],
  ['name', 'name', 'text'],
]

const LEGACY_CLIMATE_KEYS: LegacyKeys = [
  ['', 'id', 'text'],
  ['.city', 'locality', 'text'],
  ['.region', 'region', 'text'],
  ['.source', 'source', 'text'],
  ['.country', 'country', 'text'],
  ['.manual', 'manual', 'boolean'],
  ['.t5', 'coldFiveDayC', 'number'],
  ['.days', 'heatingPeriodDays', 'number'],
  ['.tHeat', 'heatingPeriodMeanC', 'number'],
  ['.hCold', 'coldMonthHumidityPct', 'number'],
  ['.tMonths', 'monthlyMeanTemperatureC', 'months'],
  ['.pMonths', 'monthlyVaporPressureHpa', 'months'],
]

const LEGACY_LAYER_KEYS: LegacyKeys = [
  ['uid', 'id', 'text'],
  ['name', 'name', 'text'],
  ['type', 'kind', 'text'],
  ['d', 'thicknessMm', 'number'],
  ['on', 'enabled', 'boolean'],
  ['fraction', 'secondaryFraction', 'number'],
  ['rFactor', 'homogeneity', 'number'],
  ['mass', 'surfaceMassKgM2', 'number'],
  ['R', 'fixedThermalResistance', 'number'],
  ['Rp', 'fixedVaporResistance', 'number'],
]

/**
 * Used under several prefixes: "l0.m" is the id of the first layer's material, "l0.m.rho" its
 * density, and "l0.m2.rho" that of its second material.
 */
const LEGACY_MATERIAL_KEYS: LegacyKeys = [
  ['', 'id', 'text'],
  ['.name', 'name', 'text'],
  ['.category', 'category', 'text'],
  ['.source', 'source', 'text'],
  ['.custom', 'custom', 'boolean'],
  ['.rho', 'densityKgM3', 'number'],
  ['.c', 'heatCapacityKjKgC', 'number'],
  ['.lambdaA', 'conductivityA', 'number'],
  ['.lambdaB', 'conductivityB', 'number'],
  ['.mu', 'vaporPermeability', 'number'],
  ['.sA', 'heatAbsorptionA', 'number'],
  ['.sB', 'heatAbsorptionB', 'number'],
  ['.mass', 'surfaceMassKgM2', 'number'],
  ['.dw', 'allowableMoistureIncreasePct', 'number'],
]

/**
 * These share the layer's own prefix, as in "l0.studWidth", so a suffix here must not repeat one
 * of the layer keys.
 */
const LEGACY_EXECUTION_KEYS: LegacyKeys = [
  ['execution', 'mode', 'text'],
  ['studWidth', 'studWidthMm', 'number'],
  ['studStep', 'studStepMm', 'number'],
  ['flangeWidth', 'profileFlangeWidthMm', 'number'],
  ['unitWidth', 'unitWidthMm', 'number'],
  ['unitHeight', 'unitHeightMm', 'number'],
  ['jointH', 'horizontalJointMm', 'number'],
  ['jointV', 'verticalJointMm', 'number'],
  ['diameter', 'diameterMm', 'number'],
  ['groove', 'grooveWidthMm', 'number'],
]

const LEGACY_CROSS_KEYS: LegacyKeys = [
  ['width', 'memberWidthMm', 'number'],
  ['d', 'memberDepthMm', 'number'],
  ['step', 'memberStepMm', 'number'],
]

function parseLegacyNumber(text: string): number {
  // A number left blank is a legitimate state and comes back as NaN; the check for finite values
  // below must not see it.
  if (text === 'empty') return Number.NaN
  // The pattern is stricter than Number, which would read an empty text as 0 and accept "0x10". A
  // text like "1e999" fits the pattern but overflows to Infinity and is refused.
  const value = /^[+-]?(\d+(\.\d*)?|\.\d+)(e[+-]?\d+)?$/i.test(text) ? Number(text) : Number.NaN
  if (!Number.isFinite(value)) throw damagedLinkError()
  return value
}

function parseLegacyValue(text: string, form: Form): unknown {
  if (form === 'text') return text
  if (form === 'number') return parseLegacyNumber(text)
  if (form === 'boolean') {
    if (text !== '0' && text !== '1') throw damagedLinkError()
    return text === '1'
  }
  // A blank month may be written as "empty", but a missing one may not: a trailing comma leaves an
  // empty text, which fails to parse.
  const months = text.split(',').map(parseLegacyNumber)
  if (months.length !== 12) throw damagedLinkError()
  return months
}

/** The fields of one group. Texts that the link lacks come from the fallback, numbers never do. */
function readLegacyFields(
  parameters: LinkParameters,
  prefix: string,
  keys: LegacyKeys,
  used: Set<string>,
  fallback: object = {},
): Fields {
  const fields: Fields = {}
  // With a catalogue material as fallback, a missing ".name" takes the catalogue's name, but a
  // missing ".rho" leaves the density out. The id has an empty suffix and so comes from the link
  // alone.
  for (const [suffix, field, form] of keys) {
    const text = parameters.get(prefix + suffix)
    if (text !== undefined) {
      used.add(prefix + suffix)
      fields[field] = parseLegacyValue(text, form)
    } else if (form === 'text' && suffix && field in fallback) fields[field] = (fallback as Fields)[field]
  }
  return fields
}

function readLegacyMaterial(
  parameters: LinkParameters,
  prefix: string,
  used: Set<string>,
): Fields | undefined {
  const id = parameters.get(prefix)
  // Without its id a material is not read at all, so a stray "l0.m.rho" stays unused and makes
  // readLegacyLink refuse the link.
  if (id === undefined) return undefined
  return readLegacyFields(parameters, prefix, LEGACY_MATERIAL_KEYS, used, findCatalogueMaterial(id))
}

function readLegacyLayer(parameters: LinkParameters, prefix: string, used: Set<string>): Fields {
  const layer = readLegacyFields(parameters, prefix, LEGACY_LAYER_KEYS, used)
  const material = readLegacyMaterial(parameters, `${prefix}m`, used)
  const secondaryMaterial = readLegacyMaterial(parameters, `${prefix}m2`, used)
  if (material) layer.material = material
  if (secondaryMaterial) layer.secondaryMaterial = secondaryMaterial
  // Has to follow the reading of the material, whose name stands in only when the link gives the
  // layer none.
  if (material) layer.name ??= material.name
  // The mode decides whether an execution exists. Sizes such as "l0.studWidth" without it remain
  // unused and are refused at the end.
  if (parameters.has(`${prefix}execution`)) {
    const execution = readLegacyFields(parameters, prefix, LEGACY_EXECUTION_KEYS, used)
    const crossMaterial = readLegacyMaterial(parameters, `${prefix}cross.m`, used)
    if (crossMaterial)
      execution.cross = {
        ...readLegacyFields(parameters, `${prefix}cross.`, LEGACY_CROSS_KEYS, used),
        material: crossMaterial,
      }
    layer.execution = execution
  }
  return layer
}

/** The construction of an older link; every one of its parameters must have a meaning. */
export function readLegacyLink(query: URLSearchParams, linkKeys: readonly string[]): EnvelopeInput {
  // A map, because a query looks each of its parameters up by going through them all.
  const parameters = new Map(query)
  // These two are read outside the tables, so they are entered by hand; otherwise the final check
  // would reject them.
  const used = new Set(['calc', 'layers'])
  const layers = parameters.get('layers') ?? ''
  const count = Number(layers)
  // The map keeps just the last of repeated parameters, so repeats are refused here instead of
  // being dropped. Limiting the count by the number of parameters as well stops "layers=999999999"
  // before an array of that length is made.
  if (
    new Set(linkKeys).size !== linkKeys.length ||
    !/^\d+$/.test(layers) ||
    count > Math.min(query.size, MAXIMUM_LAYERS)
  )
    throw damagedLinkError()
  const input = readLegacyFields(parameters, '', LEGACY_INPUT_KEYS, used)
  const climateId = parameters.get('climate')
  const normative = NORMATIVE_PROFILES.find(profile => profile.id === climateId)
  const climate = readLegacyFields(parameters, 'climate', LEGACY_CLIMATE_KEYS, used, normative)
  // The profile may have filled in a country; it is kept only if the link states one.
  if (!parameters.has('climate.country')) delete climate.country
  input.climate = climate
  input.layers = Array.from({ length: count }, (_, index) => readLegacyLayer(parameters, `l${index}.`, used))
  // The check for unused keys must come after the climate and the layers, since reading them is
  // what fills the set.
  if (linkKeys.some(key => !used.has(key)) || !isEnvelopeInput(input)) throw damagedLinkError()
  return { ...input, climate: fixSavedClimate(input.climate) }
}
