/*
 * Pins the profile's mirroring, the curve's scaling and the choice of cold zones on small profiles
 * that can be worked out by hand.
 */
import { expect, test } from 'vitest'
import { coldZoneMarkers, screedCurve, surfaceTemperatureAt } from './floor-profile.ts'
import { pipeRow } from './section-geometry.ts'

/** Over a spacing of 100 mm, in equal steps. */
const profileOf = (...temperatures: number[]) =>
  temperatures.map((temperatureC, index) => ({
    xMm: (100 * index) / (temperatures.length - 1),
    temperatureC,
  }))

/**
 * The knots are 30 °C at 0 mm, 26 at 50 and 28 at 100. For example, 125 mm mirrors to 75, halfway
 * between 26 and 28, hence 27.
 */
const PROFILE = profileOf(30, 26, 28)

test('the profile is mirrored about both axes and repeats', () => {
  const places = [0, 25, 100, 125, 175, 200, 225, -25]
  expect(places.map(xMm => surfaceTemperatureAt(PROFILE, xMm, 100))).toEqual([30, 28, 28, 27, 28, 30, 28, 28])
})

test('the curve runs from edge to edge, symmetric, between the top of the screed and the pipes', () => {
  const row = pipeRow(16, 100)
  const points = screedCurve(PROFILE, row)
    .points.split(' ')
    .map(point => point.split(',').map(Number))
  // Zero is the warmest, one the coldest. The edge at -40 mm mirrors to 40, where it is 26.8 °C:
  // (30 - 26.8) / 4 = 0.8.
  const levels = [0.8, 0, 1, 0.5, 1, 0, 0.8]
  expect(points).toEqual(
    [-40, 0, 50, 100, 150, 200, 240].map((xMm, index) => [
      expect.closeTo(-4 + ((xMm + 40) * 368) / 280),
      expect.closeTo(40 + levels[index]! * (row.pipeTopY - 40)),
    ]),
  )
})

test('an even floor lays the curve on the top of the screed', () => {
  // Here the range is zero, so scaling by it would divide zero by zero.
  expect(screedCurve(profileOf(20, 20, 20), pipeRow(16, 100)).yAt(33)).toBe(40)
})

test.each([
  ['between the pipes', PROFILE, [50, 150]],
  ['over the return pipe', profileOf(30, 28, 27), []],
  ['nowhere', profileOf(20, 20 - 1e-9, 20), []],
])('a floor that is coldest %s has its cold zones marked', (_, profile, places) => {
  expect(coldZoneMarkers(profile, 100).map(zone => zone.xMm)).toEqual(places)
})
