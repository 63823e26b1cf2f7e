/*
 * Guards the shape of an envelope input and turns unusable values into diagnostics. A record of
 * the wrong shape throws, while bad numbers are collected as errors with a code and a message, so
 * several can be reported at once. Both diagnostic functions read their climate and temperature
 * verdicts from the same set of impossible conditions, and both return an empty list when they
 * find nothing.
 */
import type { EnvelopeDiagnostic, EnvelopeInput } from '../types.ts'
import { impossibleConditions } from './condition-limits.ts'

/** Broken numbers are the calculation's business; a record of another shape is not. */
export function requireEnvelope({ layers, climate }: EnvelopeInput): void {
  // The null test is needed because typeof null is also 'object'. Arrays pass as objects here.
  const isObject = (value: unknown) => typeof value === 'object' && value !== null
  if (!isObject(climate) || !Array.isArray(layers) || !layers.every(isObject))
    throw new Error('Данные конструкции повреждены.')
}

export function isAmount(value: number | undefined): value is number {
  // Zero is an amount; NaN, infinities and undefined are not. The finite test comes first, which
  // is what makes the assertion on value hold.
  return Number.isFinite(value) && value! >= 0
}

/** Whether air can have that relative humidity, in percent. */
export function isHumidity(value: number): boolean {
  // NaN fails both comparisons and so is not a humidity.
  return value > 0 && value <= 100
}

/** Values that no step of the calculation would miss, though its figures mean nothing without them. */
export function inputDiagnostics(input: EnvelopeInput): EnvelopeDiagnostic[] {
  const { areaM2, layers } = input
  const impossible = impossibleConditions(input)
  const diagnostics: EnvelopeDiagnostic[] = []
  // An area left out is accepted; one that is present must be a finite number of at least 0.
  if (areaM2 !== undefined && !isAmount(areaM2))
    diagnostics.push({
      code: 'AREA_INPUT',
      level: 'error',
      message: 'Укажите площадь ограждения не меньше 0 м².',
    })
  if (impossible.has('heatingPeriodDays'))
    diagnostics.push({
      code: 'CLIMATE_DAYS_INPUT',
      level: 'error',
      message: 'Отопительный период должен составлять от 0 до 366 суток.',
    })
  if (impossible.has('heatingPeriodMeanC') || impossible.has('coldFiveDayC'))
    diagnostics.push({
      code: 'CLIMATE_TEMPERATURE_INPUT',
      level: 'error',
      message: 'Заполните температуры отопительного периода и холодной пятидневки.',
    })
  // Disabled layers are skipped, and an absent density is not an error here. A layer whose two
  // materials both have a bad density gets two diagnostics with the same layerId.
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

/** Whether there is a construction at all, and air on both sides of it. */
export function airDiagnostics(input: EnvelopeInput): EnvelopeDiagnostic[] {
  const impossible = impossibleConditions(input)
  const diagnostics: EnvelopeDiagnostic[] = []
  // An empty list of layers is caught too, as some() is false for it.
  if (!input.layers.some(layer => layer.enabled))
    diagnostics.push({
      code: 'NO_LAYERS',
      level: 'error',
      message: 'Добавьте хотя бы один включённый слой.',
    })
  if (impossible.has('insideTemperatureC') || impossible.has('outsideTemperatureC'))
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
