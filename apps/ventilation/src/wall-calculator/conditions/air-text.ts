import type { EnvelopeInput } from '@marlox/thermal-core'
import { formatGiven } from '@marlox/ui'

/** The air on both sides of the construction. */
export function airText(input: EnvelopeInput): string {
  const air = (temperatureC: number, humidityPct: number) =>
    `${formatGiven(temperatureC)}\u00a0°C, ${formatGiven(humidityPct)}\u00a0%`
  return [
    `внутри ${air(input.insideTemperatureC, input.insideHumidityPct)}`,
    `снаружи ${air(input.outsideTemperatureC, input.outsideHumidityPct)}`,
  ].join(' · ')
}
