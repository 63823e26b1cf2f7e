/*
 * Runs the complete envelope calculation on small walls and checks its yearly moisture verdicts,
 * figures and diagnostics. Layers are listed from the inside out, so the same wool and sheet make
 * a dry wall or a wet one depending on their order. Several tests read the last diagnostic,
 * because the governing plane is reported there.
 */
import { expect, test } from 'vitest'
import { climate, conducting, filmWall, layer, wall } from '../../testing/construction.ts'
import type { EnvelopeInput, EnvelopeLayer } from '../../types.ts'
import { calculateEnvelope } from '../calculate-envelope.ts'

const wool = conducting(0.04, { vaporPermeability: 0.3, densityKgM3: 40, allowableMoistureIncreasePct: 3 })
/**
 * The vapour resistance of 20 mm is 0.02 / 0.005 = 4, against 0.15 / 0.3 = 0.5 for the wool.
 * Inside the wool the sheet holds vapour back; outside it traps it.
 */
const tight = conducting(1, { vaporPermeability: 0.005, densityKgM3: 2000 })
const woolInside = (values: Partial<EnvelopeLayer> = {}) => layer('wool', 150, { material: wool, ...values })
const sheet = layer('sheet', 20, tight)

/**
 * Keeps the order in which the diagnostics were issued, so the exact comparisons below check that
 * order too.
 */
const moistureCodes = (input: EnvelopeInput) =>
  calculateEnvelope(input)
    .diagnostics.map(({ code }) => code)
    .filter(code => /MOISTURE|MONTHLY/.test(code))

test('a wall that stays dry all year has nothing to report', () => {
  const result = calculateEnvelope(wall([sheet, woolInside()]))
  expect(result).toMatchObject({
    annualMoistureAssessment: 'passes',
    moistureCapacityAssessment: 'passes',
    annualCondensationKgM2: 0,
    maxAccumulatedMoistureKgM2: 0,
    annualCondensationMonths: 0,
  })
  // Without a condensing plane no plane governs: the amounts fall back to zero, but the drying
  // potential stays undefined.
  expect(result.annualDryingPotentialKgM2).toBeUndefined()
  expect(moistureCodes(wall([sheet, woolInside()]))).toEqual([])
})

test('the figures of a worked wall are those of its wettest plane', () => {
  const result = calculateEnvelope(filmWall)
  expect(result.annualCondensationKgM2).toBeCloseTo(1.732534, 6)
  expect(result.annualDryingPotentialKgM2).toBeCloseTo(2.109939, 6)
  // The whole winter's, from one year into the next.
  expect(result.maxAccumulatedMoistureKgM2).toBeCloseTo(1.732534, 6)
  expect(result.annualCondensationMonths).toBe(7)
  // Mean of what the materials on either side may take up: (9 + 3.24) / 2 = 6.12, far above the
  // 1.73 stored.
  expect(result.allowableAccumulatedMoistureKgM2).toBeCloseTo((150 * 0.06 + 216 * 0.015) / 2, 9)
  expect(result.moistureCapacityAssessment).toBe('passes')
  expect(result.diagnostics.at(-1)!.message).toContain('«gap», 20,0 мм')
})

test('a uniform wall is wettest between its regular planes, where the humidity peaks', () => {
  const block = conducting(0.15, { vaporPermeability: 0.2, densityKgM3: 500 })
  const result = calculateEnvelope(wall([layer('block', 400, block)], { insideHumidityPct: 65 }))
  // With 64 equal parts the regular planes of a 400 mm block are 6.25 mm apart, at 281.25 and
  // 287.5 mm here; 281.8 mm belongs to neither.
  expect(result.diagnostics.at(-1)!.message).toContain('«block», 281,8 мм')
  expect(result.annualCondensationKgM2).toBeCloseTo(0.03765, 5)
})

test('wool that dries every summer is still too wet in winter behind a tight sheet', () => {
  const result = calculateEnvelope(wall([woolInside(), sheet], { insideHumidityPct: 35 }))
  expect(result.annualMoistureAssessment).toBe('passes')
  expect(result.moistureCapacityAssessment).toBe('risk')
  // 6 kg of wool at 3 %.
  expect(result.allowableAccumulatedMoistureKgM2).toBeCloseTo(0.18, 9)
  expect(result.maxAccumulatedMoistureKgM2).toBeGreaterThan(0.18)
})

test('a plane that cannot dry in summer accumulates, and governs', () => {
  // Shifting the whole year by 25 degrees takes away the summer drying, while the vapour pressures
  // stay as given and exceed saturation in some months.
  const cold = climate.monthlyMeanTemperatureC!.map(temperature => temperature - 25)
  const board = layer('board', 20, conducting(0.2, { vaporPermeability: 0.01 }))
  const input = wall([board, woolInside(), sheet], {
    climate: { ...climate, monthlyMeanTemperatureC: cold },
  })
  const result = calculateEnvelope(input)
  expect(result.annualMoistureAssessment).toBe('risk')
  expect(moistureCodes(input)).toEqual([
    'MONTHLY_AIR_SATURATION_LIMIT',
    'ANNUAL_MOISTURE',
    'MOISTURE_CAPACITY',
    'MOISTURE_PLANE',
  ])
  // The outer face of the wool, where it meets the sheet. A yearly surplus outranks an exceeded
  // limit, so this plane governs whatever the planes within the wool hold.
  expect(result.diagnostics.at(-1)!.message).toContain('«wool», 150,0 мм')
  // Half of what either neighbour may take up: 6 kg of wool at 3 %, 40 kg of sheet at 2 %.
  expect(result.allowableAccumulatedMoistureKgM2).toBeCloseTo((6 * 0.03 + 40 * 0.02) / 2, 9)
})

test('months whose air could not hold the given vapour are named', () => {
  // Index 1 is the second month; the message counts months from one.
  const humid = climate.monthlyVaporPressureHpa!.map((pressure, month) => (month === 1 ? 9 : pressure))
  const input = wall([sheet, woolInside()], { climate: { ...climate, monthlyVaporPressureHpa: humid } })
  const [first] = calculateEnvelope(input).diagnostics.filter(({ code }) => code.startsWith('MONTHLY'))
  expect(first!.message).toContain('(месяцы: 2)')
})

test('a wet layer without Δw is named, and the rest is still judged', () => {
  // The explicit undefined overrides the 3 % that the spread brings along.
  const unknown = { ...wool, name: 'Вата', allowableMoistureIncreasePct: undefined }
  const input = wall([woolInside({ material: unknown }), sheet])
  const result = calculateEnvelope(input)
  expect(result.moistureCapacityAssessment).not.toBe('passes')
  const data = result.diagnostics.find(({ code }) => code === 'MOISTURE_CAPACITY_DATA')!
  expect(data).toMatchObject({ layerId: 'wool', level: 'info' })
  expect(data.message).toContain('Слой «wool — Вата»: «Вата»: не задан корректный допустимый прирост')
  // Issued only if some condensing plane still has a known capacity.
  expect(moistureCodes(input)).toContain('MOISTURE_CAPACITY_PARTIAL')
})

test('a plane that cannot be judged governs before a wetter one that may be as wet', () => {
  const block = conducting(0.15, {
    vaporPermeability: 0.2,
    densityKgM3: 500,
    allowableMoistureIncreasePct: 6,
  })
  const plaster = conducting(0.7, { allowableMoistureIncreasePct: undefined })
  const result = calculateEnvelope(wall([layer('block', 400, block), layer('plaster', 20, plaster)]))
  expect(result.maxAccumulatedMoistureKgM2).toBeCloseTo(0.128554, 6)
  // The outer face of the block touches the plaster, whose limit is unknown. That ranks it above
  // planes within the block that are within their limit, even if those store more.
  expect(result.diagnostics.at(-1)!.message).toContain('«block», 400,0 мм')
})

test('moisture between films with no material has no limit to meet', () => {
  const film = (id: string, resistance: number) =>
    layer(id, 0, { kind: 'membrane', surfaceMassKgM2: 0.1, fixedVaporResistance: resistance })
  const gap = layer('gap', 100, { kind: 'air-gap', fixedThermalResistance: 3 })
  const input = wall([film('inner', 0.5), gap, film('outer', 20)], { insideHumidityPct: 35 })
  expect(calculateEnvelope(input).moistureCapacityAssessment).toBe('insufficient-data')
  // The absence of MOISTURE_CAPACITY_PARTIAL shows that no condensing plane had a capacity at all.
  expect(moistureCodes(input)).toEqual(['MOISTURE_CAPACITY_DATA', 'MOISTURE_PLANE'])
})

test('a month colder than the formula stops the moisture check only', () => {
  // Below the −65 °C at which the saturation formula's range ends. The rest of the result must
  // stay valid.
  const polar = climate.monthlyMeanTemperatureC!.with(0, -70)
  const input = wall([sheet, woolInside()], { climate: { ...climate, monthlyMeanTemperatureC: polar } })
  expect(moistureCodes(input)).toEqual(['ANNUAL_MOISTURE_DATA'])
  expect(calculateEnvelope(input)).toMatchObject({
    valid: true,
    annualMoistureAssessment: 'insufficient-data',
  })
})
