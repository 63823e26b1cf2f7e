import { type EnvelopeInput, type EnvelopeResult, saturationPressure } from '@marlox/thermal-core'

export interface SurfaceCondensation {
  tone: 'safe' | 'warning' | 'danger' | 'unavailable'
  label: string
  /** Of the room's air at the inner surface; above 100 where water condenses. */
  relativeHumidityPct?: number
}

const UNAVAILABLE: SurfaceCondensation = { tone: 'unavailable', label: 'Нет данных' }

/** Whether the room's air leaves water on the inner surface. */
export function surfaceCondensationCheck(
  insideTemperatureC: number,
  insideHumidityPct: number,
  surfaceTemperatureC: number | undefined,
): SurfaceCondensation {
  if (!(insideHumidityPct >= 0 && insideHumidityPct <= 100) || surfaceTemperatureC === undefined)
    return UNAVAILABLE
  // Outside its range the saturation pressure is NaN.
  const relativeHumidityPct =
    (saturationPressure(insideTemperatureC) * insideHumidityPct) / saturationPressure(surfaceTemperatureC)
  if (!Number.isFinite(relativeHumidityPct)) return UNAVAILABLE
  if (relativeHumidityPct >= 100 - 1e-9)
    return { tone: 'danger', label: 'Конденсация на поверхности есть', relativeHumidityPct }
  if (relativeHumidityPct >= 90)
    return { tone: 'warning', label: 'Конденсация на поверхности возможна', relativeHumidityPct }
  return { tone: 'safe', label: 'Конденсации на поверхности нет', relativeHumidityPct }
}

/** The temperatures of the construction's two surfaces, where the result has them. */
export function surfaceTemperatures({ layers }: EnvelopeResult): { insideC?: number; outsideC?: number } {
  const included = layers.filter(layer => !layer.excludedFromThermalCalculation)
  return { insideC: included[0]?.temperatureInsideC, outsideC: included.at(-1)?.temperatureOutsideC }
}

/**
 * The check of a calculated construction; only a valid result tells its surface temperature. That is a mean: before
 * studs of steel the surface is much colder, so a dry mean does not clear it.
 */
export function innerSurfaceCheck(input: EnvelopeInput, result: EnvelopeResult): SurfaceCondensation {
  const check = surfaceCondensationCheck(
    input.insideTemperatureC,
    input.insideHumidityPct,
    result.valid ? surfaceTemperatures(result).insideC : undefined,
  )
  return check.tone === 'safe' && result.certainResistance !== undefined ? UNAVAILABLE : check
}
