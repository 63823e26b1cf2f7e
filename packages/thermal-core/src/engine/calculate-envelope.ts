/*
 * Turns a description of a building envelope into its thermal resistance, heat losses, moisture
 * balance and a list of diagnostics. The exported function normalises the layers, hands them to
 * the inner calculation and then merges in the faults found in the input itself. The inner
 * calculation migrates the input, splits the construction into section entries and works on those
 * not marked as excluded, while mass, thickness and the layer results cover all entries. The
 * entries are shared, mutable objects: resistances written into them midway are what the layer
 * results read later, so the order of the steps matters. Validity is settled before the physical
 * findings are added.
 */
import type { EnvelopeClimate, EnvelopeDiagnostic, EnvelopeInput, EnvelopeResult } from '../types.ts'
import { certainResistance } from './execution/parallel-paths.ts'
import { heatFlux, requiredResistance, seasonalHeatLoss } from './heat-loss.ts'
import { airDiagnostics, inputDiagnostics, requireEnvelope } from './input-checks.ts'
import { layerResistances } from './layers/layer-resistances.ts'
import { layerResults } from './layers/layer-results.ts'
import { shownLayer } from './layers/shown-layer.ts'
import { migrateInput } from './migration.ts'
import { monthlyMoistureBalance } from './moisture/moisture-balance.ts'
import { degreeDays, surfaceCoefficients } from './norms.ts'
import { hasVentilatedGap, type SectionEntry, sectionEntries, soundThickness } from './section.ts'
import { saturationPressure } from './vapor.ts'

const METHOD_VERSION = 'Quenvar-SP50-2024.5'
export const NORM_CLIMATE_VERSION = 'СП 131.13330.2025 · таблицы 5.1, 7.1, 11.1'

/**
 * Has the level 'error', unlike the other constants here, so pushing it makes the result invalid
 * and holds back the findings on vapour range, condensation and required resistance.
 */
const NO_THERMAL_LAYERS: EnvelopeDiagnostic = {
  code: 'NO_THERMAL_LAYERS',
  level: 'error',
  message: 'Добавьте слой со стороны помещения перед вентилируемой прослойкой.',
}
const FRAME_PATHS: EnvelopeDiagnostic = {
  code: 'FRAME_PARALLEL_PATHS',
  level: 'info',
  message:
    'Каркас: приближённый расчёт отдельных путей тепла с учётом площади стоек и поверхностной теплоотдачи. Перфорация и боковое растекание тепла не учитываются; температуры усреднены. Стойки в нескольких слоях приняты совмещёнными, перекрёстные бруски — перпендикулярными. Локальную температуру на мостике холода эта оценка не определяет.',
}
const VAPOR_RANGE: EnvelopeDiagnostic = {
  code: 'VAPOR_TEMPERATURE_RANGE',
  level: 'info',
  message:
    'Влажностный профиль доступен при температурах от −65 до +45 °C (ниже −40 °C — расчётная экстраполяция формулы СП 50). Тепловой расчёт сохраняется.',
}
const CONDENSATION: EnvelopeDiagnostic = {
  code: 'CONDENSATION',
  level: 'warning',
  message: 'При заданных температурах парциальное давление превышает давление насыщения внутри конструкции.',
}
const BELOW_REQUIRED: EnvelopeDiagnostic = {
  code: 'R_BELOW_REQUIRED',
  level: 'warning',
  message: 'Сопротивление конструкции ниже базового нормативного значения.',
}

/**
 * Climates whose source kind begins with 'era5' are labelled with their own source and dataset
 * version; the rest, a missing source kind included, get the norm's version.
 */
function climateCatalogVersion({ sourceKind, source, datasetVersion = '' }: EnvelopeClimate): string {
  return sourceKind?.startsWith('era5') ? `${source} · ${datasetVersion}` : NORM_CLIMATE_VERSION
}

/**
 * Both tests are needed: an older frame without a make-up record has the kind but no frame
 * geometry, and gets no note on parallel paths.
 */
function isFramed({ layer: { kind, execution } }: SectionEntry): boolean {
  return (kind === 'frame' || kind === 'cross-frame') && execution?.mode === 'frame'
}

/** Mass and thickness of the whole construction, the layers outside a ventilated gap included. */
function bulk(
  entries: SectionEntry[],
): Pick<EnvelopeResult, 'actualThicknessMm' | 'massPerAreaKgM2' | 'averageDensityKgM3'> {
  const actualThicknessMm = entries.reduce((sum, { layer }) => sum + soundThickness(layer), 0)
  // An entry without a mass counts as NaN, which spoils the whole sum. The mass then comes out
  // undefined instead of as a partial figure that looks complete. With a known mass, 300 kg/m²
  // over 400 mm gives 300 / 0.4 = 750 kg/m³.
  const mass = entries.reduce((sum, entry) => sum + (entry.mass ?? Number.NaN), 0)
  const massPerAreaKgM2 = Number.isFinite(mass) ? mass : undefined
  return {
    actualThicknessMm,
    massPerAreaKgM2,
    averageDensityKgM3:
      massPerAreaKgM2 !== undefined && actualThicknessMm > 0
        ? massPerAreaKgM2 / (actualThicknessMm / 1000)
        : undefined,
  }
}

function computeEnvelopeResult(given: EnvelopeInput): EnvelopeResult {
  const { input } = migrateInput(given)
  const { kind, insideTemperatureC: insideC, outsideTemperatureC: outsideC, climate, areaM2 } = input
  const surfaces = surfaceCoefficients(kind, hasVentilatedGap(input))
  const { insideR, outsideR, n } = surfaces
  const { entries, diagnostics: layerDiagnostics } = sectionEntries(input)
  // The filter copies references, not entries, so a change made through this list also shows in
  // the full list.
  const calculated = entries.filter(entry => !entry.excluded)

  const section =
    calculated.length > 0
      ? layerResistances(calculated, kind, insideC, outsideC, insideR, outsideR, input.operationCondition)
      : undefined
  // Must be summed before the loop below overwrites the entries' resistances. It keeps the plain
  // layer-by-layer total, surfaces included, that certainResistance later compares with the
  // section's total. An entry without a resistance makes it NaN.
  const byLayers = calculated.reduce((sum, entry) => sum + entry.thermalResistance!, insideR + outsideR)
  section?.values.forEach((value, index) => {
    calculated[index]!.thermalResistance = value
  })
  const total = section?.total

  // Degree days that can't be derived count as zero, so the required resistance is still worked
  // out.
  const heatingDegreeDays = degreeDays(insideC, climate) ?? 0
  const required = requiredResistance(kind, insideC, climate.coldFiveDayC, heatingDegreeDays, surfaces)
  // A total that is undefined, zero or NaN gives no heat loss, which avoids dividing by it.
  const heatLossWM2 = total ? heatFlux(insideC, outsideC, n, total) : undefined
  const seasonalEnergyKwhM2 = total ? seasonalHeatLoss(heatingDegreeDays, n, total) : undefined
  // Scales a figure per square metre to the whole element: 12 W/m² over 10 m² is 120 W. Without an
  // area, or with an area of zero, the figure stays undefined.
  const ofElement = (value: number | undefined) =>
    value !== undefined && areaM2 ? value * areaM2 : undefined

  // Partial pressure is the saturation pressure times the relative humidity, so 50 % gives half of
  // it.
  const insidePa = (saturationPressure(insideC) * input.insideHumidityPct) / 100
  const outsidePa = (saturationPressure(outsideC) * input.outsideHumidityPct) / 100
  const layers = layerResults(input, entries, insideR, total, insidePa, outsidePa)
  const condensationRisk = layers.some(layer => layer.condensationRisk)
  const moisture = monthlyMoistureBalance(input, calculated, total, insideR)

  const diagnostics = [...airDiagnostics(input), ...layerDiagnostics]
  // An empty construction doesn't get this error; it is meant for one whose layers are all
  // excluded.
  if (entries.length > 0 && calculated.length === 0) diagnostics.push(NO_THERMAL_LAYERS)
  if (calculated.some(isFramed)) diagnostics.push(FRAME_PATHS)
  // Later pushes don't alter this value, so it reflects only the diagnostics gathered up to here.
  const valid = !diagnostics.some(({ level }) => level === 'error')
  // What follows from a refused value is no finding.
  if (valid) {
    if (![insidePa, outsidePa].every(Number.isFinite)) diagnostics.push(VAPOR_RANGE)
    if (condensationRisk) diagnostics.push(CONDENSATION)
    // A NaN total fails the comparison and raises no warning.
    if (total !== undefined && total < required.base) diagnostics.push(BELOW_REQUIRED)
    diagnostics.push(...moisture.diagnostics)
  }

  // The moisture fields are spread first so that the keys below win; its own diagnostics are
  // replaced by the full list, which already holds them when the result is valid.
  return {
    ...moisture,
    valid,
    calculatedAt: new Date().toISOString(),
    methodVersion: METHOD_VERSION,
    climateCatalogVersion: climateCatalogVersion(climate),
    thermalResistance: total,
    certainResistance: total && certainResistance(total, byLayers),
    requiredResistance: required,
    heatLossWM2,
    seasonalEnergyKwhM2,
    totalHeatLossW: ofElement(heatLossWM2),
    totalSeasonalEnergyKwh: ofElement(seasonalEnergyKwhM2),
    ...bulk(entries),
    condensationRisk,
    layers,
    diagnostics,
  }
}

/** Thermal protection of one construction (SP 50.13330.2024). */
export function calculateEnvelope(given: EnvelopeInput): EnvelopeResult {
  requireEnvelope(given)
  // A new object takes the mapped layers, so the caller's input keeps its own list. The
  // calculation and the input checks both read this same version.
  const input = { ...given, layers: given.layers.map(shownLayer) }
  const result = computeEnvelopeResult(input)
  // Any fault makes the result invalid, whatever its level, yet the figures are still returned
  // with it. Faults come first in the merged list.
  const faults = inputDiagnostics(input)
  return {
    ...result,
    valid: result.valid && faults.length === 0,
    diagnostics: [...faults, ...result.diagnostics],
  }
}
