import { expect, test } from 'vitest'
import { cappedVaporPressure, peakSaturationRatio, saturationPressure, tangencyPoint } from './vapor.ts'

test.each([
  [-65, 1.368, 3],
  [-20, 130.45, 2],
  [0, 610.57, 2],
  [20, 2314.79, 2],
  [45, 9673.98, 2],
  [-65.001, Number.NaN, 0],
  [45.001, Number.NaN, 0],
])('saturation pressure at %s °C is %s Pa', (temperature, pressure, digits) => {
  if (Number.isNaN(pressure)) expect(saturationPressure(temperature)).toBeNaN()
  else expect(saturationPressure(temperature)).toBeCloseTo(pressure, digits)
})

test('air holds no more vapour than saturation', () => {
  expect(cappedVaporPressure(0, 500)).toBe(500)
  expect(cappedVaporPressure(0, 900)).toBe(saturationPressure(0))
  expect(cappedVaporPressure(0, -1)).toBeNaN()
  expect(cappedVaporPressure(50, 100)).toBeNaN()
})

test('the highest humidity of a layer is found inside it', () => {
  const faces = [18, -20, 1200, 130] as const
  const found = tangencyPoint(...faces)!
  const ratio = (x: number) => (1200 - 1070 * x) / saturationPressure(18 - 38 * x)
  const scanned = Array.from({ length: 10_001 }, (_, step) => step / 10_000)
  const highest = scanned.reduce((best, x) => (ratio(x) > ratio(best) ? x : best))
  expect(found).toBeCloseTo(highest, 3)
  expect(peakSaturationRatio(...faces)).toBeCloseTo(ratio(highest), 6)
})

test('there is no such point where the humidity only rises, or the pressure runs against the temperature', () => {
  expect(tangencyPoint(18, -20, 1200, 1100)).toBeUndefined()
  expect(tangencyPoint(18, -20, 130, 1200)).toBeUndefined()
  expect(tangencyPoint(50, -20, 1200, 130)).toBeUndefined()
})
