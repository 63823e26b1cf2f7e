import { describe, expect, test } from 'vitest'
import { conducting, layer, wall } from '../testing/construction.ts'
import type { EnvelopeInput } from '../types.ts'
import { calculateEnvelope } from './calculate-envelope.ts'
import { buildPressurePlot } from './moisture/pressure-plot.ts'
import { buildEnvelopeProfile, envelopeProfilePoint, saturationCrossing } from './profile.ts'

const profileOf = (input: EnvelopeInput, steps?: number) =>
  buildEnvelopeProfile(input, calculateEnvelope(input), steps)
const concrete = (id: string, thicknessMm: number) => layer(id, thicknessMm, conducting(1))
const wool = layer('wool', 150, conducting(0.04, { vaporPermeability: 0.3 }))
const sheet = layer('sheet', 10, conducting(1, { vaporPermeability: 0.002 }))

describe('the profile follows the layers of the result', () => {
  test('points stand at even steps and faces are not repeated', () => {
    const dryRoom = { insideHumidityPct: 1 }
    const { points, totalThicknessMm } = profileOf(wall([sheet, wool, concrete('a', 100)], dryRoom))
    expect(points).toHaveLength(301)
    expect(points.at(-1)!.distanceMm).toBeCloseTo(totalThicknessMm, 9)
    expect(profileOf(wall([concrete('a', 100)], dryRoom), 1).points).toHaveLength(3)
  })

  test('a film without thickness is a step of the vapour pressure', () => {
    const film = layer('film', 0, { kind: 'membrane', surfaceMassKgM2: 0.1, fixedVaporResistance: 5 })
    const { points } = profileOf(wall([concrete('a', 100), film, concrete('b', 100)]))
    const [inner, outer] = points.filter(point => point.layerId === 'film')
    expect([inner!.distanceMm, outer!.distanceMm]).toEqual([100, 100])
    expect(inner!.vaporPressurePa! - outer!.vaporPressurePa!).toBeGreaterThan(500)
  })

  test('outside a ventilated gap there is air, then nothing', () => {
    const gap = layer('gap', 40, { kind: 'ventilated-gap' })
    const profile = profileOf(wall([concrete('a', 100), gap, concrete('cladding', 10)]))
    const gapPoints = profile.points.filter(point => point.layerId === 'gap')
    expect(gapPoints.map(point => point.temperatureC)).toEqual([-25, -25])
    const cladding = profile.points.filter(point => point.layerId === 'cladding')
    expect(cladding).toHaveLength(2)
    expect(cladding[1]).toMatchObject({ distanceMm: 150, excludedFromCalculation: true })
    expect(cladding[1]!.temperatureC).toBeUndefined()
    expect(profile).toMatchObject({ totalThicknessMm: 150, hasMoisture: true })
    expect(buildPressurePlot(profile)).toBeDefined()
  })

  test('a room too hot for the vapour formula keeps its temperatures', () => {
    const profile = profileOf(wall([concrete('a', 100)], { insideTemperatureC: 50 }))
    expect(profile).toMatchObject({ hasTemperature: true, hasMoisture: false })
    expect(buildPressurePlot(profile)).toBeUndefined()
  })
})

describe('where vapour pressure exceeds saturation', () => {
  const saturated = envelopeProfilePoint(0, 'a', 'a', 10, 0).saturationPressurePa!
  const at = (distanceMm: number, ratio: number) =>
    envelopeProfilePoint(distanceMm, 'a', 'a', 10, saturated * ratio)

  test('the crossing of 100 % is found between two points, but not beside one that stands on it', () => {
    expect(saturationCrossing(at(0, 0.9), at(10, 1.1))!.distanceMm).toBeCloseTo(5, 3)
    expect(saturationCrossing(at(0, 0.9), at(10, 0.95))).toBeUndefined()
    expect(saturationCrossing({ ...at(0, 1), saturationRatioPct: 100 }, at(10, 1.1))).toBeUndefined()
  })

  test('one zone runs from the first crossing to the last', () => {
    const { points, condensationZones } = profileOf(wall([wool, sheet]))
    const over = points.filter(point => point.saturationRatioPct! > 100.01)
    expect(condensationZones).toHaveLength(1)
    const [zone] = condensationZones
    expect(zone!.fromMm).toBeLessThanOrEqual(over[0]!.distanceMm)
    expect(zone!.toMm).toBeGreaterThanOrEqual(over.at(-1)!.distanceMm)
    expect(zone!.toMm - zone!.fromMm).toBeLessThan(160)
    expect(points.filter(point => Math.abs(point.saturationRatioPct! - 100) < 1e-3)).toHaveLength(2)
  })
})

test.each([
  [2314.79, [0, 1000, 2000, 3000]],
  [1500, [0, 500, 1000, 1500]],
  [9673.98, [0, 2500, 5000, 7500, 10000]],
])('a pressure of %s Pa is drawn on the scale %j', (top, ticksPa) => {
  const point = {
    ...envelopeProfilePoint(0, 'a', 'a', 0, top),
    saturationPressurePa: top,
    relativeHumidityPct: 100,
  }
  const plot = buildPressurePlot({
    points: [point, { ...point, distanceMm: 100, vaporPressurePa: 0 }],
    condensationZones: [],
    totalThicknessMm: 100,
    hasTemperature: true,
    hasMoisture: true,
  })!
  expect(plot.ticksPa).toEqual(ticksPa)
  expect(plot.maximumPa).toBe(ticksPa.at(-1))
  expect(plot.vaporPoints.split(/[ ,]/).map(Number)).toEqual([
    115,
    expect.closeTo(plot.toY(top), 2),
    685,
    260,
  ])
})
