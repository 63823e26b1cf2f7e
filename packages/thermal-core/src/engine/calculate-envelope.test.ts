import { describe, expect, test } from 'vitest'
import { climate, conducting, layer, material, wall } from '../testing/construction.ts'
import type {
  ConstructionKind,
  EnvelopeInput,
  EnvelopeLayer,
  FrameExecution,
  LayerKind,
  ThermalMaterial,
} from '../types.ts'
import { calculateEnvelope } from './calculate-envelope.ts'

const codes = (input: EnvelopeInput) => calculateEnvelope(input).diagnostics.map(({ code }) => code)
const concrete = layer('concrete', 200, conducting(1))
const surfaces = 1 / 8.7 + 1 / 23

test('a wall in Moscow has known losses and surface temperatures', () => {
  const thickness = (3.2 - surfaces) * 1000
  const result = calculateEnvelope(wall([layer('x', thickness, conducting(1))], { areaM2: 10 }))
  expect(result.valid).toBe(true)
  expect(result.thermalResistance).toBeCloseTo(3.2, 9)
  expect(result.heatLossWM2).toBeCloseTo(14.0625, 9)
  expect(result.seasonalEnergyKwhM2).toBeCloseTo(34.13, 2)
  expect(result.totalHeatLossW).toBeCloseTo(140.625, 9)
  expect(result.layers[0]!.temperatureInsideC).toBeCloseTo(20 - 45 / 8.7 / 3.2, 9)
  expect(result.layers[0]!.temperatureOutsideC).toBeCloseTo(-25 + 45 / 23 / 3.2, 9)
})

test.each<[ConstructionKind, number, number, number]>([
  ['wall', 2.99285, 1.8855, 1.2931],
  ['roof', 4.4755, 3.5804, 1.7241],
  ['attic-floor', 3.94795, 3.1584, 1.5517],
  ['floor-over-passage', 4.4755, 3.5804, 2.5862],
  ['floor-over-ventilated-basement', 3.94795, 3.1584, 1.93966],
  ['floor-over-unheated-basement-openings', 3.94795, 3.1584, 1.93966],
  ['floor-over-unheated-basement-closed', 3.94795, 3.1584, 1.55172],
])('a %s in Moscow needs %s, by whole-building check %s, for comfort %s', (kind, base, least, sanitary) => {
  const { requiredResistance } = calculateEnvelope(wall([concrete], { kind }))
  expect(requiredResistance.base).toBeCloseTo(base, 9)
  expect(requiredResistance.element).toBe(requiredResistance.base)
  expect(requiredResistance.conditionalMinimum).toBeCloseTo(least, 4)
  expect(requiredResistance.sanitary).toBeCloseTo(sanitary, 4)
})

test('steel studs on old brickwork make the resistance unsure, timber ones do not', () => {
  const onBrickwork = (stud: ThermalMaterial, execution: Partial<FrameExecution>) =>
    calculateEnvelope(
      wall([
        layer('brickwork', 510, conducting(0.81)),
        layer('wool', 150, {
          kind: 'frame',
          material: conducting(0.047),
          secondaryMaterial: stud,
          execution: { mode: 'frame', studWidthMm: 50, studStepMm: 600, ...execution },
        }),
        layer('plaster', 10, conducting(0.93)),
      ]),
    )
  const steel = onBrickwork(conducting(58), { studWidthMm: 1.2, profileFlangeWidthMm: 50 })
  // The temperature field of this section gives 2.12.
  expect(steel.thermalResistance).toBeCloseTo(3.1, 2)
  expect(steel.certainResistance).toBeCloseTo(1.72, 2)
  expect(onBrickwork(conducting(0.18), {}).certainResistance).toBeUndefined()
})

test('what lies outside a ventilated gap counts in mass and thickness only', () => {
  const result = calculateEnvelope(
    wall([
      concrete,
      layer('gap', 40, { kind: 'ventilated-gap', fixedThermalResistance: 1 }),
      layer('inner cladding', 10, conducting(1)),
      layer('off', 500, { material: conducting(1), enabled: false }),
    ]),
  )
  expect(result.thermalResistance).toBeCloseTo(0.2 + 1 / 8.7 + 1 / 12, 12)
  expect(result).toMatchObject({ valid: true, actualThicknessMm: 250, massPerAreaKgM2: 210 })
  expect(result.averageDensityKgM3).toBeCloseTo(840, 9)
  const [, gap, cladding] = result.layers
  expect(gap).toMatchObject({
    excludedFromThermalCalculation: true,
    temperatureInsideC: -25,
    temperatureOutsideC: -25,
  })
  expect(cladding!.excludedFromThermalCalculation).toBe(true)
  expect(cladding!.temperatureInsideC).toBeUndefined()
})

test.each<[string, Partial<EnvelopeLayer>]>([
  ['solid', { material: conducting(0.5) }],
  ['log', { material: conducting(0.18), execution: { mode: 'log', diameterMm: 200, grooveWidthMm: 100 } }],
  ['membrane', { fixedVaporResistance: 2, surfaceMassKgM2: 0.1 }],
  ['air-gap', {}],
])('nothing counts of what a layer was before it became of kind %s', (kind, fields) => {
  const former: Partial<EnvelopeLayer> = {
    material: conducting(40, { densityKgM3: -1 }),
    secondaryMaterial: conducting(50, { densityKgM3: -1 }),
    secondaryFraction: 0.5,
    homogeneity: 0.3,
    ...(kind !== 'air-gap' && { fixedThermalResistance: 3 }),
    ...(kind !== 'membrane' && { fixedVaporResistance: 50, surfaceMassKgM2: 9 }),
    ...(kind !== 'log' && { execution: { mode: 'frame', studWidthMm: 50, studStepMm: 600 } }),
  }
  if (kind === 'membrane') delete former.material
  const resultOf = (values: Partial<EnvelopeLayer>) => {
    const changed = layer('x', 50, { ...values, kind: kind as LayerKind })
    return { ...calculateEnvelope(wall([concrete, changed, concrete])), calculatedAt: '' }
  }
  const anew = resultOf(fields)
  expect(anew.valid).toBe(true)
  expect(resultOf({ ...former, ...fields })).toEqual(anew)
})

test('vapour that meets the cold inside is reported', () => {
  const wool = conducting(0.04, { vaporPermeability: 0.3 })
  const sheet = conducting(50, { vaporPermeability: 0.001 })
  const tightOutside = calculateEnvelope(wall([layer('wool', 150, wool), layer('sheet', 1, sheet)]))
  const tightInside = calculateEnvelope(wall([layer('sheet', 1, sheet), layer('wool', 150, wool)]))
  expect(tightOutside.condensationRisk).toBe(true)
  expect(tightOutside.layers.map(({ condensationRisk }) => condensationRisk)).toContain(true)
  expect(tightOutside.diagnostics.map(({ code }) => code)).toContain('CONDENSATION')
  expect(tightInside.condensationRisk).toBe(false)

  // Too humid in its middle only, at neither face.
  const block = conducting(0.15, { vaporPermeability: 0.2 })
  const [uniform] = calculateEnvelope(wall([layer('block', 400, block)], { insideHumidityPct: 60 })).layers
  expect(uniform!.vaporPressureOutsidePa).toBeLessThan(uniform!.saturationPressureOutsidePa!)
  expect(uniform!.condensationRisk).toBe(true)
})

describe('missing and broken values become diagnostics', () => {
  const bare = material('Без данных')
  const gap = (thicknessMm: number) => layer('gap', thicknessMm, { kind: 'air-gap' })
  const thin = ['R_BELOW_REQUIRED']
  const noMoisture = ['ANNUAL_MOISTURE_DATA']
  test.each<[string, EnvelopeInput, string[]]>([
    ['no enabled layer', wall([{ ...concrete, enabled: false }]), ['NO_LAYERS']],
    ['only a ventilated gap', wall([layer('gap', 40, { kind: 'ventilated-gap' })]), ['NO_THERMAL_LAYERS']],
    [
      'no air data',
      wall([concrete], { outsideTemperatureC: Number.NaN, insideHumidityPct: 0 }),
      ['TEMPERATURE', 'HUMIDITY'],
    ],
    [
      'a hot room',
      wall([concrete], { insideTemperatureC: 50 }),
      ['VAPOR_TEMPERATURE_RANGE', ...thin, ...noMoisture],
    ],
    [
      'a material without data',
      wall([layer('x', 100, bare)]),
      ['MISSING_CONDUCTIVITY', 'MISSING_DENSITY', 'MISSING_VAPOR'],
    ],
    ['a negative thickness', wall([layer('x', -100, conducting(1))]), ['THICKNESS']],
    [
      'a negative thickness outside a ventilated gap',
      wall([concrete, layer('gap', 40, { kind: 'ventilated-gap' }), layer('x', -20, conducting(1))]),
      ['THICKNESS'],
    ],
    ['a gap too thin for the norm', wall([concrete, gap(5)]), ['AIR_GAP_RESISTANCE']],
    [
      'logs without sizes',
      wall([layer('x', 200, { kind: 'log', material: conducting(0.18) })]),
      ['EXECUTION_GEOMETRY'],
    ],
    [
      'a film whose mass and resistance were cleared',
      wall([
        concrete,
        layer('film', 0, { kind: 'membrane', material: conducting(0.3), surfaceMassKgM2: Number.NaN }),
      ]),
      ['MISSING_DENSITY', 'MISSING_VAPOR', ...thin, ...noMoisture],
    ],
    [
      'area, climate and density',
      wall([layer('x', 200, conducting(1, { densityKgM3: -1 }))], {
        areaM2: -1,
        climate: { ...climate, heatingPeriodDays: 367, coldFiveDayC: Number.NaN },
      }),
      ['AREA_INPUT', 'CLIMATE_DAYS_INPUT', 'CLIMATE_TEMPERATURE_INPUT', 'DENSITY_INPUT', ...thin],
    ],
  ])('%s', (_name, input, expected) => {
    expect(codes(input).filter(code => !code.startsWith('MOISTURE') && code !== 'CONDENSATION')).toEqual(
      expected,
    )
  })
})

test('an unknown heating period leaves the constant part of the requirement', () => {
  const result = calculateEnvelope(
    wall([concrete], { climate: { ...climate, heatingPeriodMeanC: Number.NaN } }),
  )
  expect(result.requiredResistance.base).toBe(1.4)
  expect(result.valid).toBe(false)
  expect(result.seasonalEnergyKwhM2).toBe(0)
})

test('the climate of a reanalysis is named with its data set', () => {
  const reanalysis = {
    ...climate,
    source: 'ERA5',
    sourceKind: 'era5-corrected',
    datasetVersion: 'v7',
  } as const
  expect(calculateEnvelope(wall([concrete])).climateCatalogVersion).toContain('СП 131')
  expect(calculateEnvelope(wall([concrete], { climate: reanalysis })).climateCatalogVersion).toBe('ERA5 · v7')
})
