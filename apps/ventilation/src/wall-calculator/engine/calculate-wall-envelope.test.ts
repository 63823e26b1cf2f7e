import { OWN_CLIMATE_SOURCE } from '@marlox/climate-selector'
import {
  CONSTRUCTION_KINDS,
  calculateEnvelope,
  type EnvelopeClimate,
  type EnvelopeInput,
  type EnvelopeLayer,
} from '@marlox/thermal-core'
import { climate, conducting, layer, wall } from '@marlox/thermal-core/testing'
import { expect, test } from 'vitest'
import { defaultWallInput } from '../reference/default-input.ts'
import { wallMaterialById } from '../reference/materials.ts'
import { calculateWallEnvelope } from './calculate-wall-envelope.ts'
import { annualVerdict, condensationVerdict, resistanceVerdict } from './verdicts.ts'

const near = (value: number, digits = 3) => expect.closeTo(value, digits)
const of = (id: string, thicknessMm: number) => layer(id, thicknessMm, wallMaterialById(id)!)
const codes = (input: EnvelopeInput) => calculateWallEnvelope(input).diagnostics.map(({ code }) => code)

test('the default wall', () => {
  const input = defaultWallInput()
  const result = calculateWallEnvelope(input)
  const degreeDays = (20 - input.climate.heatingPeriodMeanC) * input.climate.heatingPeriodDays
  expect(result).toMatchObject({
    valid: true,
    methodVersion: 'Quenvar-SP50-2024.1',
    climateCatalogVersion: 'СП 131.13330.2025 · таблицы 5.1, 7.1, 11.1',
    thermalResistance: near(4.206),
    massPerAreaKgM2: near(191.75),
    actualThicknessMm: 425,
    averageDensityKgM3: near(451.2, 1),
    requiredResistance: { sanitary: near(43 / (4 * 8.7)), base: near(1.4 + 0.00035 * degreeDays) },
    totalHeatLossW: near(430 / 4.2059, 2),
    seasonalEnergyKwhM2: near((0.024 * degreeDays) / 4.2059, 2),
  })
  expect(JSON.parse(JSON.stringify(result))).toStrictEqual(result)
  expect(calculateWallEnvelope({ ...input, operationCondition: 'A' }).thermalResistance).toBeCloseTo(4.682, 3)
  const { climate } = input
  for (const cold of [
    { climate: { ...climate, coldFiveDayC: -26 } },
    { climate: { ...climate, coldFiveDayC: -26, manual: true }, outsideTemperatureC: -40 },
    { climate: { ...climate, source: OWN_CLIMATE_SOURCE }, outsideTemperatureC: -26 },
  ])
    expect(calculateWallEnvelope({ ...input, ...cold }).requiredResistance.sanitary).toBeCloseTo(1.322, 3)
})

test.each(CONSTRUCTION_KINDS)('a plain %s has the resistance that the thermal calculator finds', kind => {
  const input = { ...defaultWallInput(), kind }
  const { thermalResistance, requiredResistance } = calculateEnvelope(input)
  expect(calculateWallEnvelope(input)).toMatchObject({
    thermalResistance: near(thermalResistance!, 9),
    requiredResistance,
  })
})

const second = conducting(0.2, { densityKgM3: 500, vaporPermeability: 0.6 })

test.each<[string, Partial<EnvelopeLayer>, number, number, number]>([
  ['logs', { kind: 'log' }, 1, 100, 1],
  ['a non-uniform layer', { kind: 'heterogeneous', homogeneity: 0.8 }, 0.8, 100, 1],
  ['no uniformity at all', { kind: 'heterogeneous', homogeneity: 0 }, 0.01, 100, 1],
  ['a frame', { kind: 'frame', secondaryMaterial: second }, 0.909, 95, 0.667],
  ['all mortar', { kind: 'masonry', secondaryMaterial: second, secondaryFraction: 1 }, 0.5, 50, 0.167],
  [
    'a film',
    { kind: 'membrane', thicknessMm: 0, surfaceMassKgM2: 0.15, fixedVaporResistance: 7 },
    0,
    0.15,
    7,
  ],
  ['a gap', { kind: 'air-gap', fixedThermalResistance: 0.16 }, 0.16, 0, 0],
  ['a former gap', { fixedThermalResistance: 0.16 }, 1, 100, 1],
  ['a former film', { surfaceMassKgM2: 0.15, fixedVaporResistance: 7 }, 1, 100, 1],
])('resistance, mass and vapour resistance of %s', (_, values, resistance, mass, vapor) => {
  const { valid, layers } = calculateWallEnvelope(
    wall([layer('a', 100, { material: conducting(0.1), ...values })]),
  )
  expect(valid).toBe(true)
  expect(layers).toMatchObject([
    { thermalResistance: near(resistance), massPerAreaKgM2: near(mass), vaporResistance: near(vapor) },
  ])
})

test('layers outside a ventilated gap only weigh', () => {
  const gap = layer('gap', 40, { kind: 'ventilated-gap', fixedThermalResistance: 0.1 })
  const off = { ...of('osb', 9), enabled: false }
  const result = calculateWallEnvelope(wall([of('aerated-d500', 320), off, gap, of('brick-solid', 120)]))
  expect(result).toMatchObject({
    thermalResistance: near(2.258),
    massPerAreaKgM2: near(376),
    actualThicknessMm: 480,
    layers: [{}, { excludedFromThermalCalculation: false }, { excludedFromThermalCalculation: true }],
  })
  expect(result.layers[2]).not.toHaveProperty('temperatureOutsideC')
  expect(result).not.toHaveProperty('totalHeatLossW')
})

test('vapour condenses behind insulation on the inside', () => {
  const input = wall([of('mineral-wool-40', 100), of('concrete-heavy', 200)])
  expect(calculateWallEnvelope(input).layers[0]).toMatchObject({
    temperatureOutsideC: near(-22.431),
    vaporPressureOutsidePa: near(1224.775),
    saturationPressureOutsidePa: near(81.446),
    condensationRisk: true,
  })
  expect(codes(input)).toEqual(['CONDENSATION', 'R_BELOW_REQUIRED', 'MOISTURE_CAPACITY', 'ANNUAL_MOISTURE'])
})

// Condensation, drying, maximum and allowance were worked out apart from this code.
test.each([
  ['dries out', [of('aerated-d500', 400), of('brick-solid', 120)], 'passes', 5, [1.234, 3.603, 1.234, 7.62]],
  [
    'never dries',
    [of('mineral-wool-40', 100), of('concrete-heavy', 200)],
    'risk',
    7,
    [9.935, 6.202, 5.953, 4.86],
  ],
  ['dries, but takes up too much', defaultWallInput().layers, 'risk', 3, [0.338, 26.99, 0.338, 0.3]],
  [
    'dries, but takes up too much at the drier boundary',
    [of('aerated-d400', 300), of('cement-plaster', 5), of('brick-hollow', 120)],
    'risk',
    5,
    [1.357, 4.789, 1.357, 1.17],
  ],
  [
    'dries, but takes up too much at the boundary that dries more',
    [of('mineral-wool-80', 50), of('brick-solid', 250), of('brick-hollow', 120)],
    'risk',
    6,
    [10.17, 15.81, 10.17, 3.435],
  ],
] as const)(
  'the year of a wall that %s',
  (_, layers, assessment, months, [condensed, dried, most, allowed]) => {
    expect(calculateWallEnvelope(wall([...layers]))).toMatchObject({
      annualMoistureAssessment: assessment,
      moistureCapacityAssessment: assessment,
      annualCondensationMonths: months,
      annualCondensationKgM2: near(condensed),
      annualDryingPotentialKgM2: near(dried),
      maxAccumulatedMoistureKgM2: near(most),
      allowableAccumulatedMoistureKgM2: near(allowed),
    })
  },
)

test('wool inside of concrete gathers what the monthly fluxes add up to, and outside of it stays dry', () => {
  const layers = [of('mineral-wool-40', 100), of('concrete-heavy', 200)]
  const steady = { monthlyMeanTemperatureC: Array(12).fill(0), monthlyVaporPressureHpa: Array(12).fill(5) }
  // By hand: 1283.4 Pa inside and 663.4 Pa at the boundary (1.142 °C) give 1835.4 mg/(m²·h).
  expect(calculateWallEnvelope(wall(layers, { climate: { ...climate, ...steady } }))).toMatchObject({
    annualCondensationKgM2: near(16.089),
    annualCondensationMonths: 12,
    annualDryingPotentialKgM2: 0,
  })
  expect(calculateWallEnvelope(wall(layers.toReversed()))).toMatchObject({
    annualMoistureAssessment: 'passes',
    annualCondensationMonths: 0,
  })
})

const block = of('aerated-d500', 500)
const withBlock = (other: Partial<EnvelopeLayer>) => ({ layers: [block, layer('other', 10, other)] })
const inClimate = (values: Partial<EnvelopeClimate>) => ({ climate: { ...climate, ...values } })

test.each<[string, Partial<EnvelopeInput>, boolean, string]>([
  ['no layers', { layers: [] }, false, 'NO_LAYERS R_BELOW_REQUIRED ANNUAL_MOISTURE_DATA'],
  ['no air', { outsideTemperatureC: Number.NaN, insideHumidityPct: 0 }, false, 'TEMPERATURE HUMIDITY'],
  ['a freezer', { insideTemperatureC: -5 }, false, 'TEMPERATURE'],
  [
    'a design air as warm as the room',
    { ...inClimate({ source: OWN_CLIMATE_SOURCE }), outsideTemperatureC: 20 },
    false,
    'TEMPERATURE CLIMATE_TEMPERATURE_INPUT',
  ],
  ['a negative heating period', inClimate({ heatingPeriodDays: -205 }), false, 'CLIMATE_DAYS_INPUT'],
  ['a heating period in summer', inClimate({ heatingPeriodMeanC: 22 }), false, 'CLIMATE_TEMPERATURE_INPUT'],
  ['an empty area', { areaM2: Number.NaN }, true, ''],
  ['the ends of humidity', { insideHumidityPct: 0.5, outsideHumidityPct: 100 }, true, ''],
  [
    'an empty frame',
    withBlock({ kind: 'frame', thicknessMm: 0 }),
    false,
    'THICKNESS MISSING_CONDUCTIVITY MISSING_DENSITY MISSING_VAPOR ANNUAL_MOISTURE_DATA',
  ],
  [
    'a frame whose fill conducts nothing',
    withBlock({ kind: 'frame', material: conducting(0), secondaryMaterial: second }),
    false,
    'MISSING_CONDUCTIVITY ANNUAL_MOISTURE_DATA',
  ],
  [
    'more mortar than wall',
    withBlock({ kind: 'masonry', material: second, secondaryMaterial: second, secondaryFraction: 1.5 }),
    false,
    'EXECUTION_GEOMETRY',
  ],
  [
    'a negative gap',
    withBlock({ kind: 'air-gap', fixedThermalResistance: -5 }),
    false,
    'MISSING_CONDUCTIVITY ANNUAL_MOISTURE_DATA',
  ],
  [
    'a negative density',
    { layers: [layer('a', 500, conducting(0.1, { densityKgM3: -1 }))] },
    true,
    'MISSING_DENSITY ANNUAL_MOISTURE_DATA',
  ],
  [
    'a wet boundary without Δw',
    { layers: [block, of('osb', 20)] },
    true,
    'CONDENSATION MOISTURE_CAPACITY_DATA ANNUAL_MOISTURE',
  ],
  [
    'a wet boundary without a limit beside a wetter one that keeps its own',
    { layers: [of('aerated-d500', 300), of('brick-solid', 120), of('osb', 9)] },
    true,
    'CONDENSATION R_BELOW_REQUIRED MOISTURE_CAPACITY_DATA',
  ],
  [
    'a blank month',
    inClimate({ monthlyVaporPressureHpa: climate.monthlyVaporPressureHpa!.with(3, Number.NaN) }),
    true,
    'ANNUAL_MOISTURE_DATA',
  ],
  [
    'a negative pressure',
    inClimate({ monthlyVaporPressureHpa: Array(12).fill(-1) }),
    true,
    'ANNUAL_MOISTURE_DATA',
  ],
  [
    'a dry room where the months have more vapour than their air can hold',
    {
      ...inClimate({ monthlyVaporPressureHpa: Array(12).fill(40) }),
      insideHumidityPct: 1,
      layers: [of('concrete-heavy', 200), of('eps-20', 150), of('cement-plaster', 5)],
    },
    true,
    '',
  ],
])('diagnostics for %s', (_, values, valid, expected) => {
  const input = wall([of('gypsum-plaster', 10), block], values)
  expect([calculateWallEnvelope(input).valid, codes(input).join(' ')]).toEqual([valid, expected])
})

test('the dew point of the room, 10.7 °C, may not lie above the temperature of the inner surface', () => {
  const result = (thicknessMm: number) =>
    calculateWallEnvelope(wall([layer('block', thicknessMm, conducting(0.5))]))
  expect([195, 205].map(thicknessMm => condensationVerdict(result(thicknessMm)).tone)).toEqual([
    'risk',
    'pass',
  ])
  const messages = result(195).diagnostics.map(({ message }) => message)
  expect(messages.join()).toMatch(/^Внутренняя поверхность холоднее точки росы(?!.*внутри конструкции)/)
})

test('what was not checked, or fails the sanitary requirement alone, is no pass', () => {
  const film = layer('film', 0, { kind: 'membrane' })
  expect(condensationVerdict(calculateWallEnvelope(wall([block]))).tone).toBe('pass')
  expect(condensationVerdict(calculateWallEnvelope(wall([block, film]))).tone).toBe('muted')
  const year = (...layers: EnvelopeLayer[]) => {
    const { tone, title } = annualVerdict(calculateWallEnvelope(wall(layers)))
    return `${tone}: ${title}`
  }
  expect(year(of('brick-solid', 250), of('mineral-wool-80', 150))).toBe('pass: Годовая проверка пройдена')
  expect(year(of('reinforced-concrete', 70))).toBe('muted: Годовую проверку нельзя выполнить')
  expect(year(of('wood-pine', 200), of('osb', 10))).toMatch(/^muted: .*предел Δw не проверен$/)
  // What condenses is within the limits of both layers together, but perhaps not of the one that gets it.
  expect(year(of('aerated-d500', 400), of('brick-solid', 120))).toMatch(
    /^muted: .*предел каждого слоя не проверен$/,
  )
  const frost = { ...climate, heatingPeriodDays: 0, coldFiveDayC: -50 }
  const result = calculateWallEnvelope(wall([of('aerated-d500', 240)], { climate: frost }))
  expect(result.thermalResistance).toBeGreaterThan(result.requiredResistance.base)
  expect(resistanceVerdict(result)).toEqual({ title: 'Ниже требования', tone: 'risk' })
})
