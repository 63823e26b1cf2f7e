import * as fc from 'fast-check'
import { describe, expect, test } from 'vitest'
import { climate, conducting, layer, wall } from '../testing/construction.ts'
import {
  CONSTRUCTION_KINDS,
  type EnvelopeInput,
  type EnvelopeLayer,
  LAYER_KINDS,
  type LayerExecution,
  type ThermalMaterial,
} from '../types.ts'
import { analyseEnvelope, answerRequest } from './analysis.ts'

const concrete = layer('concrete', 200, conducting(1))

describe('a request gets one answer', () => {
  test('that can cross to the page', () => {
    const answer = answerRequest({ id: 7, input: wall([concrete]) })
    expect(answer).toMatchObject({
      id: 7,
      data: { result: { valid: true }, moistureHistory: { available: true } },
    })
    expect(structuredClone(answer)).toEqual(answer)
  })

  test.each([
    ['no climate', { ...wall([concrete]), climate: undefined }],
    ['no layers', { ...wall([concrete]), layers: undefined }],
    ['a layer that is no record', { ...wall([concrete]), layers: [5] }],
    ['an unknown kind', { ...wall([concrete]), kind: 'tent' }],
  ])('with an error for %s', (_name, input) => {
    const answer = answerRequest({ id: 8, input: input as unknown as EnvelopeInput })
    expect(answer).toEqual({ id: 8, error: expect.stringMatching(/^[А-Я].+\.$/) })
  })

  test('with a general error when the failure says nothing', () => {
    const input = Object.defineProperty(wall([]), 'layers', {
      get: () => {
        throw new Error()
      },
    })
    expect(answerRequest({ id: 9, input })).toEqual({ id: 9, error: 'Не удалось выполнить расчёт.' })
  })
})

test('a construction that is only a ventilated gap is answered without a plot', () => {
  const analysis = analyseEnvelope(wall([layer('gap', 40, { kind: 'ventilated-gap' })]))
  expect(analysis.result.valid).toBe(false)
  expect(analysis.profile.points).toHaveLength(2)
  expect(analysis.pressurePlot).toBeUndefined()
  expect(analysis.seasonalDetails.available).toBe(false)
  expect(analysis.moistureHistory.available).toBe(false)
})

/** Numbers as users leave them: sound, missing, empty, senseless. */
const amount = (sound: number) =>
  fc.oneof(
    { weight: 12, arbitrary: fc.double({ min: sound / 4, max: sound * 2, noNaN: true }) },
    { weight: 1, arbitrary: fc.constantFrom(Number.NaN, 0, -sound, Number.POSITIVE_INFINITY, 1e9, 1e-9) },
  )
const maybe = <T>(arbitrary: fc.Arbitrary<T>) => fc.option(arbitrary, { nil: undefined, freq: 8 })

const anyMaterial: fc.Arbitrary<ThermalMaterial> = fc.record({
  id: fc.constantFrom('x', 'bonolit-d500'),
  name: fc.constantFrom('Вата', 'Сталь', ''),
  category: fc.constant(''),
  source: fc.constant(''),
  densityKgM3: maybe(amount(600)),
  conductivityA: maybe(amount(0.2)),
  conductivityB: maybe(amount(0.2)),
  vaporPermeability: maybe(amount(0.1)),
  allowableMoistureIncreasePct: maybe(amount(5)),
})

const anyExecution: fc.Arbitrary<LayerExecution> = fc.oneof(
  fc.record({
    mode: fc.constant('frame' as const),
    studWidthMm: fc.oneof(amount(50), fc.constant(1)),
    studStepMm: amount(600),
    profileFlangeWidthMm: fc.option(amount(45), { nil: undefined }),
    cross: maybe(
      fc.record({
        material: anyMaterial,
        memberWidthMm: amount(50),
        memberDepthMm: amount(30),
        memberStepMm: amount(600),
      }),
    ),
  }),
  fc.record({
    mode: fc.constant('masonry' as const),
    unitWidthMm: amount(250),
    unitHeightMm: amount(65),
    horizontalJointMm: amount(12),
    verticalJointMm: amount(10),
  }),
  fc.record({ mode: fc.constant('log' as const), diameterMm: amount(400), grooveWidthMm: amount(80) }),
)

const anyLayer: fc.Arbitrary<EnvelopeLayer> = fc.record({
  id: fc.uuid(),
  name: fc.constant('Слой'),
  kind: fc.constantFrom(...LAYER_KINDS),
  thicknessMm: amount(120),
  enabled: fc.boolean(),
  material: maybe(anyMaterial),
  secondaryMaterial: maybe(anyMaterial),
  secondaryFraction: maybe(amount(0.2)),
  homogeneity: maybe(amount(0.8)),
  surfaceMassKgM2: maybe(amount(0.2)),
  fixedThermalResistance: fc.option(amount(0.2), { nil: undefined }),
  fixedVaporResistance: fc.option(amount(1), { nil: undefined }),
  execution: fc.option(anyExecution, { nil: undefined }),
})

const anyInput: fc.Arbitrary<EnvelopeInput> = fc.record({
  name: fc.constant(''),
  kind: fc.constantFrom(...CONSTRUCTION_KINDS),
  operationCondition: fc.constantFrom('A', 'B'),
  insideTemperatureC: amount(20),
  insideHumidityPct: amount(45),
  outsideTemperatureC: amount(20).map(value => -value),
  outsideHumidityPct: amount(45),
  areaM2: maybe(amount(10)),
  climate: fc.record({
    locality: fc.constant(''),
    region: fc.constant(''),
    source: fc.constant(''),
    coldFiveDayC: amount(20).map(value => -value),
    heatingPeriodDays: amount(150),
    heatingPeriodMeanC: amount(2),
    coldMonthHumidityPct: amount(45),
    monthlyMeanTemperatureC: maybe(fc.constant(climate.monthlyMeanTemperatureC!)),
    monthlyVaporPressureHpa: maybe(fc.array(amount(8), { minLength: 12, maxLength: 12 })),
  }),
  layers: fc.array(anyLayer, { maxLength: 5 }),
})

test('whatever a construction lacks, it is answered, and a valid answer has its figures', async () => {
  let valid = 0
  await fc.assert(
    fc.property(anyInput, input => {
      const before = structuredClone(input)
      const { result, pressurePlot } = analyseEnvelope(input)
      expect(input).toEqual(before)
      expect(result.valid).toBe(result.diagnostics.every(({ level }) => level !== 'error'))
      expect(`${pressurePlot?.vaporPoints} ${pressurePlot?.saturationPoints}`).not.toContain('NaN')
      if (!result.valid) return
      valid++
      const figures = [result.thermalResistance, result.heatLossWM2, result.seasonalEnergyKwhM2]
      expect(figures.filter(Number.isFinite)).toHaveLength(3)
      expect(Object.entries(result).filter(([, value]) => Number.isNaN(value))).toEqual([])
    }),
    { numRuns: 500 },
  )
  expect(valid).toBeGreaterThan(0)
})
