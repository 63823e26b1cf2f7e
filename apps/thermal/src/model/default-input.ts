import { NORMATIVE_PROFILES } from '@marlox/climate-selector/normative-profiles'
import {
  cloneMaterial,
  type EnvelopeInput,
  type EnvelopeLayer,
  findCatalogueMaterial,
  type ThermalMaterial,
} from '@marlox/thermal-core'
import { defaultInsideHumidity } from './outside-conditions.ts'

export function newLayerId(): string {
  return crypto.randomUUID()
}

/** A catalogue material to put into a construction. */
export function catalogueMaterial(id: string): ThermalMaterial | undefined {
  const material = findCatalogueMaterial(id)
  return material && cloneMaterial(material)
}

const startingLayers = [
  ['Внутренняя штукатурка', 15, 'gypsum-plaster'],
  ['Газобетон D500', 300, 'aerated-d500'],
  ['Минеральная вата', 100, 'mineral-wool-80'],
  ['Наружная штукатурка', 10, 'cement-plaster'],
] as const

export function defaultLayers(): EnvelopeLayer[] {
  return startingLayers.map(([name, thicknessMm, materialId]) => ({
    id: newLayerId(),
    name,
    kind: 'solid',
    thicknessMm,
    material: catalogueMaterial(materialId)!,
    enabled: true,
  }))
}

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
