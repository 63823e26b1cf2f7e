import type {
  EnvelopeClimate,
  EnvelopeDiagnostic,
  EnvelopeInput,
  EnvelopeResult,
  RequiredResistance,
} from '../types.ts'
import { layerResistances } from './layer-resistances.ts'
import { layerResults } from './layer-results.ts'
import { migrateInput } from './migration.ts'
import { monthlyMoistureBalance } from './moisture-balance.ts'
import { degreeDays, type SurfaceCoefficients, surfaceCoefficients } from './norms.ts'
import { hasVentilatedGap, type SectionEntry, sectionEntries, soundThickness } from './section.ts'
import { saturationPressure } from './vapor.ts'

const methodVersion = 'Quenvar-SP50-2024.5'
const normClimateVersion = 'СП 131.13330.2025 · таблицы 5.1, 7.1, 11.1'

const frameNote =
  'Каркас: приближённый расчёт отдельных путей тепла с учётом площади стоек и поверхностной теплоотдачи. Перфорация и боковое растекание тепла не учитываются; температуры усреднены. Стойки в нескольких слоях приняты совмещёнными, перекрёстные бруски — перпендикулярными. Локальную температуру на мостике холода эта оценка не определяет.'

/** Broken numbers are the calculation's business; a record of another shape is not. */
function requireEnvelope({ layers, climate }: EnvelopeInput): void {
  const isRecord = (value: unknown) => typeof value === 'object' && value !== null
  if (!isRecord(climate) || !Array.isArray(layers) || !layers.every(isRecord))
    throw new Error('Данные конструкции повреждены.')
}

function climateCatalogVersion({ sourceKind, source, datasetVersion = '' }: EnvelopeClimate): string {
  return sourceKind?.startsWith('era5') ? `${source} · ${datasetVersion}` : normClimateVersion
}

function isHumidity(value: number): boolean {
  return value > 0 && value <= 100
}

function airDiagnostics(input: EnvelopeInput): EnvelopeDiagnostic[] {
  const diagnostics: EnvelopeDiagnostic[] = []
  if (!input.layers.some(layer => layer.enabled))
    diagnostics.push({
      code: 'NO_LAYERS',
      level: 'error',
      message: 'Добавьте хотя бы один включённый слой.',
    })
  if (![input.insideTemperatureC, input.outsideTemperatureC].every(Number.isFinite))
    diagnostics.push({
      code: 'TEMPERATURE',
      level: 'error',
      message: 'Укажите корректные температуры воздуха.',
    })
  if (!isHumidity(input.insideHumidityPct) || !isHumidity(input.outsideHumidityPct))
    diagnostics.push({
      code: 'HUMIDITY',
      level: 'error',
      message: 'Относительная влажность должна быть от 1 до 100 %.',
    })
  return diagnostics
}

/** Requirements of SP 50.13330, m²·°C/W. */
function requiredResistance(
  input: EnvelopeInput,
  surfaces: SurfaceCoefficients,
  heatingDegreeDays: number,
): RequiredResistance {
  const base = surfaces.baseA + surfaces.baseB * heatingDegreeDays
  const conditionalCoefficient = input.kind === 'wall' ? 0.63 : 0.8
  return {
    sanitary:
      (surfaces.n * (input.insideTemperatureC - input.climate.coldFiveDayC)) /
      (surfaces.deltaTn * surfaces.insideHeatTransferCoefficient),
    element: base,
    base,
    conditionalMinimum: base * conditionalCoefficient,
    conditionalCoefficient,
  }
}

/** Mass and thickness of the whole construction, the layers outside a ventilated gap included. */
function bulk(
  entries: SectionEntry[],
): Pick<EnvelopeResult, 'actualThicknessMm' | 'massPerAreaKgM2' | 'averageDensityKgM3'> {
  const actualThicknessMm = entries.reduce((sum, { layer }) => sum + soundThickness(layer), 0)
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

export function computeEnvelopeResult(given: EnvelopeInput): EnvelopeResult {
  requireEnvelope(given)
  const { input } = migrateInput(given)
  const { kind, insideTemperatureC: insideC, outsideTemperatureC: outsideC, areaM2 } = input
  const { entries, diagnostics: layerDiagnostics } = sectionEntries(input)
  const diagnostics = [...airDiagnostics(input), ...layerDiagnostics]

  const surfaces = surfaceCoefficients(kind, hasVentilatedGap(input))
  const { insideR, outsideR, n } = surfaces
  const calculated = entries.filter(entry => !entry.excluded)
  if (entries.length > 0 && calculated.length === 0)
    diagnostics.push({
      code: 'NO_THERMAL_LAYERS',
      level: 'error',
      message: 'Добавьте слой со стороны помещения перед вентилируемой прослойкой.',
    })

  const section =
    calculated.length > 0
      ? layerResistances(calculated, kind, insideC, outsideC, insideR, outsideR, input.operationCondition)
      : undefined
  section?.values.forEach((value, index) => {
    calculated[index]!.thermalResistance = value
  })
  const total = section?.total
  if (
    calculated.some(
      ({ layer }) =>
        (layer.kind === 'frame' || layer.kind === 'cross-frame') && layer.execution?.mode === 'frame',
    )
  )
    diagnostics.push({ code: 'FRAME_PARALLEL_PATHS', level: 'info', message: frameNote })

  const heatingDegreeDays = degreeDays(insideC, input.climate) ?? 0
  const required = requiredResistance(input, surfaces, heatingDegreeDays)
  const heatLossWM2 = total ? (n * (insideC - outsideC)) / total : undefined
  const seasonalEnergyKwhM2 = total ? (24 * n * heatingDegreeDays) / (total * 1000) : undefined
  const ofElement = (value: number | undefined) =>
    value !== undefined && areaM2 ? value * areaM2 : undefined

  const insidePa = (saturationPressure(insideC) * input.insideHumidityPct) / 100
  const outsidePa = (saturationPressure(outsideC) * input.outsideHumidityPct) / 100
  if (!Number.isFinite(insidePa) || !Number.isFinite(outsidePa))
    diagnostics.push({
      code: 'VAPOR_TEMPERATURE_RANGE',
      level: 'info',
      message:
        'Влажностный профиль доступен при температурах от −65 до +45 °C (ниже −40 °C — расчётная экстраполяция формулы СП 50). Тепловой расчёт сохраняется.',
    })

  const layers = layerResults(input, entries, insideR, total, insidePa, outsidePa)
  const condensationRisk = layers.some(layer => layer.condensationRisk)
  if (condensationRisk)
    diagnostics.push({
      code: 'CONDENSATION',
      level: 'warning',
      message:
        'При заданных температурах парциальное давление превышает давление насыщения внутри конструкции.',
    })
  if (total !== undefined && total < required.base)
    diagnostics.push({
      code: 'R_BELOW_REQUIRED',
      level: 'warning',
      message: 'Сопротивление конструкции ниже базового нормативного значения.',
    })

  const moisture = monthlyMoistureBalance(input, calculated, total, insideR)
  diagnostics.push(...moisture.diagnostics)

  return {
    ...moisture,
    valid: !diagnostics.some(({ level }) => level === 'error'),
    calculatedAt: new Date().toISOString(),
    methodVersion,
    climateCatalogVersion: climateCatalogVersion(input.climate),
    thermalResistance: total,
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

function inputDiagnostics({ areaM2, climate, layers }: EnvelopeInput): EnvelopeDiagnostic[] {
  const diagnostics: EnvelopeDiagnostic[] = []
  const isAmount = (value: number) => Number.isFinite(value) && value >= 0
  if (areaM2 !== undefined && !isAmount(areaM2))
    diagnostics.push({
      code: 'AREA_INPUT',
      level: 'error',
      message: 'Укажите площадь ограждения не меньше 0 м².',
    })
  if (!isAmount(climate.heatingPeriodDays) || climate.heatingPeriodDays > 366)
    diagnostics.push({
      code: 'CLIMATE_DAYS_INPUT',
      level: 'error',
      message: 'Отопительный период должен составлять от 0 до 366 суток.',
    })
  if (![climate.heatingPeriodMeanC, climate.coldFiveDayC].every(Number.isFinite))
    diagnostics.push({
      code: 'CLIMATE_TEMPERATURE_INPUT',
      level: 'error',
      message: 'Заполните температуры отопительного периода и холодной пятидневки.',
    })
  for (const { id: layerId, name, enabled, material, secondaryMaterial } of layers)
    for (const density of enabled ? [material?.densityKgM3, secondaryMaterial?.densityKgM3] : [])
      if (density !== undefined && !isAmount(density))
        diagnostics.push({
          code: 'DENSITY_INPUT',
          level: 'error',
          message: `Проверьте плотность материала слоя «${name}».`,
          layerId,
        })
  return diagnostics
}

/** Thermal protection of one construction (SP 50.13330.2024). */
export function calculateEnvelope(input: EnvelopeInput): EnvelopeResult {
  const result = computeEnvelopeResult(input)
  const faults = inputDiagnostics(input)
  return {
    ...result,
    valid: result.valid && faults.length === 0,
    diagnostics: [...faults, ...result.diagnostics],
  }
}
