import { calculateEnvelope } from '@marlox/thermal-core'
import { expect, test } from 'vitest'
import { dryFrame, entryLayers } from '../testing/constructions.ts'
import { fuelEquivalents } from './fuel-equivalents.ts'
import { historyMonthX, historyValueY } from './history-scales.ts'
import { type MoistureFacts, moistureVerdict } from './moisture-verdict.ts'
import { type ResistanceGauge, resistanceGauge } from './resistance-gauge.ts'
import { innerSurfaceCheck, surfaceCondensationCheck } from './surface-condensation.ts'

const muted = { meetsRequirement: false, tone: 'muted' }

test.each<[string, Parameters<typeof resistanceGauge>, Partial<ResistanceGauge>]>([
  [
    'the requirement never stands at the right end',
    [1.5, 0.75, 2.5, -2],
    {
      maximum: 3,
      actualRatio: 0.5,
      sanitaryRatio: 0.25,
      requiredRatio: 2.5 / 3,
      conditionalRatio: undefined,
    },
  ],
  ['a resistance equal to the requirement meets it', [3, 1, 3, 2], { meetsRequirement: true, tone: 'pass' }],
  ['a high resistance sets the scale', [6, 1, 3, 2], { maximum: 6, actualRatio: 1, requiredRatio: 0.5 }],
  ['no resistance is a value', [0, 1, 2.5, 2], { maximum: 3, actualRatio: 0, tone: 'risk' }],
  ['between the minima it warns', [1.5, 1, 3, 2], { tone: 'warning', meetsRequirement: false }],
  ['no sanitary requirement', [3, 0, 3, 2], { tone: 'muted', sanitaryRatio: 0 }],
  ['a negative sanitary value has no place', [3, -1, 3, 2], { tone: 'muted', sanitaryRatio: undefined }],
])('resistance scale: %s', (_, values, expected) => {
  expect(resistanceGauge(...values)).toMatchObject(expected)
})

test.each<Parameters<typeof resistanceGauge>>([
  [undefined, 1, 3, 2],
  [Number.NaN, 1, 3, 2],
  [-1, 1, 3, 2],
  [3, 1, 0, 2],
  [3, 1, undefined, 2],
])('without a resistance and a requirement there is no scale: %s, %s, %s, %s', (...values) => {
  expect(resistanceGauge(...values)).toEqual(muted)
})

const dry: MoistureFacts = {
  valid: true,
  insideHumidityPct: 40,
  hasMoisture: true,
  surface: surfaceCondensationCheck(20, 40, 18),
  condensationRisk: false,
  annualMoistureAssessment: 'passes',
  moistureCapacityAssessment: 'passes',
  annualCondensationKgM2: 0,
  diagnostics: [],
}
const partial = { code: 'MOISTURE_CAPACITY_PARTIAL', level: 'warning', message: '' } as const

test.each<[Partial<MoistureFacts>, string]>([
  [{}, 'pass: Внутри 40 %: конденсации нет'],
  [{ condensationRisk: true }, 'pass: Внутри 40 %: конденсация есть, Предел Δw не превышен'],
  [{ annualCondensationKgM2: 0.01 }, 'pass: Внутри 40 %: конденсация есть, Предел Δw не превышен'],
  [{ valid: false, annualMoistureAssessment: 'risk' }, 'muted: Недостаточно данных'],
  [
    { surface: surfaceCondensationCheck(20, 40, -4.5), hasMoisture: false },
    'risk: Внутри 40 %: конденсация есть, Конденсация на поверхности есть',
  ],
  [
    { surface: surfaceCondensationCheck(20, 55, 12), condensationRisk: true },
    'warning: Внутри 40 %: конденсация есть, На поверхности возможна',
  ],
  [{ hasMoisture: false }, 'muted: Недостаточно данных'],
  [
    { hasMoisture: false, annualMoistureAssessment: 'risk', moistureCapacityAssessment: 'risk' },
    'risk: Внутри 40 %: конденсация есть, Идёт влагонакопление',
  ],
  [{ moistureCapacityAssessment: 'risk' }, 'warning: Внутри 40 %: конденсация есть, Превышен предел Δw'],
  [
    { annualMoistureAssessment: 'insufficient-data', moistureCapacityAssessment: 'insufficient-data' },
    'warning: Внутри 40 %: конденсации нет, Годовой режим не проверен',
  ],
  [
    { moistureCapacityAssessment: 'insufficient-data', condensationRisk: true },
    'warning: Внутри 40 %: конденсация есть, Предел Δw не проверен',
  ],
  [
    { moistureCapacityAssessment: 'insufficient-data', diagnostics: [partial] },
    'warning: Внутри 40 %: конденсации нет, Предел Δw проверен частично',
  ],
])('moisture of %o is told as %s', (facts, told) => {
  const { tone, label, detail } = moistureVerdict({ ...dry, ...facts })
  expect(`${tone}: ${[label, detail].filter(Boolean).join(', ')}`).toBe(told)
})

test.each([
  [20, 55, 18, 'safe', 62.32],
  [20, 55, 12, 'warning', 91.65],
  [20, 55, 5, 'danger', 146.77],
  [20, 100, 20, 'danger', 100],
  [20, 0, 5, 'safe', 0],
  [50, 40, 18, 'unavailable', undefined],
  [20, 101, 18, 'unavailable', undefined],
  [20, Number.NaN, 18, 'unavailable', undefined],
  [20, 55, undefined, 'unavailable', undefined],
  [20, 55, -70, 'unavailable', undefined],
])('air of %d °C and %d %% on a surface of %s °C: %s', (inside, humidity, surface, tone, atSurface) => {
  const check = surfaceCondensationCheck(inside, humidity, surface)
  expect(check.tone).toBe(tone)
  if (atSurface === undefined) expect(check.relativeHumidityPct).toBeUndefined()
  else expect(check.relativeHumidityPct).toBeCloseTo(atSurface, 1)
})

test('a mean temperature clears no surface before studs of steel', () => {
  const steelFrame = { ...dryFrame, layers: entryLayers('assembly:metal-frame-wool') }
  const tones = [dryFrame, steelFrame].map(input => innerSurfaceCheck(input, calculateEnvelope(input)).tone)
  expect(tones).toEqual(['safe', 'unavailable'])
})

test('a season of 1000 kWh in fuels', () => {
  const fuels = Object.values(fuelEquivalents(1000, 'birch'))
  expect(fuels.map(amount => Number(amount.toFixed(4)))).toEqual([119.4743, 86.8056, 160.751, 0.1905, 0.9524])
  expect(fuelEquivalents(1000, 'pine').woodStackedM3).toBeCloseTo(1.0204, 4)
  expect(fuelEquivalents(1000, 'oak').woodStackedM3).toBeCloseTo(0.8929, 4)
  expect(Object.values(fuelEquivalents(0, 'oak'))).toEqual([0, 0, 0, 0, 0])
  expect([undefined, -1, Number.NaN].map(energy => fuelEquivalents(energy, 'oak'))).toEqual([{}, {}, {}])
})

test('sixty months fill the moisture chart', () => {
  expect([historyMonthX(60), historyValueY(2, 2), historyValueY(0, 2)]).toEqual([672, 30, 204])
})
