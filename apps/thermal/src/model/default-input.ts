import { NORMATIVE_PROFILES } from '@marlox/climate-selector/normative-profiles'
import { defaultLayers, type EnvelopeInput } from '@marlox/thermal-core'
import { defaultInsideHumidity } from './outside-conditions.ts'

/** The construction that the calculator opens with when there is nothing to continue. */
export function defaultEnvelopeInput(): EnvelopeInput {
  const climate = NORMATIVE_PROFILES.find(profile => profile.locality === 'Москва')!
  return {
    name: 'Наружная стена',
    kind: 'wall',
    operationCondition: 'B',
    insideTemperatureC: 20,
    insideHumidityPct: defaultInsideHumidity('B'),
    outsideTemperatureC: climate.coldFiveDayC,
    outsideHumidityPct: climate.coldMonthHumidityPct,
    areaM2: 10,
    climate: structuredClone(climate),
    layers: defaultLayers(),
  }
}
