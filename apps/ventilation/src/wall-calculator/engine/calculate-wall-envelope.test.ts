import { calculateEnvelope, type EnvelopeInput, type EnvelopeLayer } from '@marlox/thermal-core'
import { describe, expect, test } from 'vitest'
import { kindChoice, materialChoice, newLayer } from '../layers/layer-edits.ts'
import { defaultWallInput } from '../reference/default-input.ts'
import { wallMaterialById } from '../reference/materials.ts'
import { calculateWallEnvelope } from './calculate-wall-envelope.ts'
import { condensationVerdict, resistanceVerdict } from './verdicts.ts'

const SURFACES_R = 1 / 8.7 + 1 / 23

const calculated = (changes: Partial<EnvelopeInput> = {}) =>
  calculateWallEnvelope({ ...defaultWallInput(), ...changes })
const codes = (changes: Partial<EnvelopeInput>) => calculated(changes).diagnostics.map(({ code }) => code)

function layer(materialId: string, thicknessMm: number, changes: Partial<EnvelopeLayer> = {}): EnvelopeLayer {
  return { ...newLayer(), thicknessMm, ...materialChoice(materialId), ...changes }
}

function ofKind(kind: EnvelopeLayer['kind'], base = layer('mineral-wool-40', 100)): EnvelopeLayer {
  return { ...base, ...kindChoice(base, kind) }
}

test('the default wall has its known figures', () => {
  const { climate } = defaultWallInput()
  const result = calculated({ climate: { ...climate, coldFiveDayC: -26 } })
  expect(result).toMatchObject({ valid: true, methodVersion: 'Quenvar-SP50-2024.1', actualThicknessMm: 425 })
  expect(result.thermalResistance).toBeCloseTo(4.206, 3)
  expect(calculated({ operationCondition: 'A' }).thermalResistance).toBeCloseTo(4.682, 3)
  expect(result.massPerAreaKgM2).toBeCloseTo(191.75, 6)
  expect(result.averageDensityKgM3).toBeCloseTo(451.2, 1)
  expect(result.requiredResistance.sanitary).toBeCloseTo(1.322, 3)
})

test.each(['wall', 'roof', 'floor-over-unheated-basement-closed'] as const)(
  'a plain %s has the resistance and the requirements of the thermal calculator',
  kind => {
    const input = { ...defaultWallInput(), kind }
    const [own, large] = [calculateWallEnvelope(input), calculateEnvelope(input)]
    expect(own.thermalResistance).toBeCloseTo(large.thermalResistance!, 10)
    expect(own.requiredResistance).toEqual(large.requiredResistance)
  },
)

test.each([
  ['a frame mixes wool and pine', ofKind('frame'), 0.1 / (0.9 * 0.045 + 0.1 * 0.18), 8.6],
  ['a share above all is all', { ...ofKind('masonry'), secondaryFraction: 1.5 }, 0.1 / 0.18, 50],
  ['no homogeneity counts as a hundredth', { ...ofKind('heterogeneous'), homogeneity: 0 }, 0.1 / 4.5, 4],
  ['a closed gap has its fixed resistance', ofKind('air-gap'), 0.16, 0],
  ['a membrane has only its mass', layer('vapor-membrane', 0), 0, 0.15],
])('%s', (_, only, resistance, massKgM2) => {
  const result = calculated({ layers: [only] })
  expect(result.valid).toBe(true)
  expect(result.thermalResistance).toBeCloseTo(SURFACES_R + resistance, 9)
  expect(result.massPerAreaKgM2).toBeCloseTo(massKgM2, 9)
})

test('what lies behind a ventilated gap weighs, and keeps no heat in', () => {
  const result = calculated({
    layers: [layer('aerated-d400', 260), ofKind('ventilated-gap'), layer('brick-solid', 120)],
  })
  expect(result.thermalResistance).toBeCloseTo(SURFACES_R + 2, 9)
  expect(result).toMatchObject({ actualThicknessMm: 480, massPerAreaKgM2: 320 })
  expect(result.layers[2]).toMatchObject({ excludedFromThermalCalculation: true, condensationRisk: false })
  expect(result.layers[2]).not.toHaveProperty('temperatureOutsideC')
})

test.each<[string, Partial<EnvelopeInput>, string[]]>([
  ['no layer', { layers: [] }, ['NO_LAYERS']],
  ['no humidity', { insideHumidityPct: 0, outsideTemperatureC: Number.NaN }, ['TEMPERATURE', 'HUMIDITY']],
  ['no thickness', { layers: [layer('osb', 0)] }, ['THICKNESS']],
  [
    'a frame of one material',
    { layers: [layer('osb', 100, { kind: 'frame' })] },
    ['MISSING_CONDUCTIVITY', 'MISSING_DENSITY', 'MISSING_VAPOR'],
  ],
])('a construction with %s is invalid', (_, changes, first) => {
  expect(calculated(changes).valid).toBe(false)
  expect(codes(changes).slice(0, first.length)).toEqual(first)
})

describe('the year', () => {
  const woolInside = [layer('mineral-wool-40', 100), layer('concrete-heavy', 200)]

  test('wool inside of concrete gathers what the monthly fluxes add up to', () => {
    const { climate } = defaultWallInput()
    const steady = { monthlyMeanTemperatureC: Array(12).fill(0), monthlyVaporPressureHpa: Array(12).fill(5) }
    const changes = { layers: woolInside, climate: { ...climate, ...steady } }
    // By hand: 1283.4 Pa inside and 663.4 Pa at the boundary (1.142 °C) give 1835.4 mg/(m²·h).
    const result = calculated(changes)
    expect(result.annualCondensationKgM2).toBeCloseTo(16.089, 3)
    expect(result).toMatchObject({ annualCondensationMonths: 12, annualDryingPotentialKgM2: 0 })
    expect(result.allowableAccumulatedMoistureKgM2).toBeCloseTo(0.06 + 4.8, 9)
    expect(codes(changes)).toEqual([
      'CONDENSATION',
      'R_BELOW_REQUIRED',
      'MOISTURE_CAPACITY',
      'ANNUAL_MOISTURE',
    ])
  })

  test('wool outside of concrete stays dry', () => {
    expect(calculated({ layers: woolInside.toReversed() })).toMatchObject({
      annualMoistureAssessment: 'passes',
      annualCondensationMonths: 0,
    })
  })

  test('is not judged without its months, nor the wetting without Δw', () => {
    const { climate } = defaultWallInput()
    expect(codes({ climate: { ...climate, monthlyMeanTemperatureC: undefined } })).toContain(
      'ANNUAL_MOISTURE_DATA',
    )
    expect(codes({ layers: [woolInside[0]!, layer('osb', 12)] })).toContain('MOISTURE_CAPACITY_DATA')
  })
})

test('neither an unchecked condensation nor a cold inner surface is a pass', () => {
  const material = { ...wallMaterialById('osb')!, vaporPermeability: undefined }
  expect(condensationVerdict(calculated({ layers: [layer('osb', 12, { material })] }))).toBe('unchecked')
  const climate = { ...defaultWallInput().climate, heatingPeriodDays: 0, coldFiveDayC: -50 }
  const result = calculated({ climate, layers: [layer('aerated-d500', 250)] })
  expect(result.thermalResistance).toBeGreaterThan(result.requiredResistance.base)
  expect(resistanceVerdict(result).meets).toBe(false)
})
