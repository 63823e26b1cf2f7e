/*
 * Tests the view arithmetic by following points of the map plane to their place on the screen.
 * Fixed examples cover centring, resizing and the zoom limits, and generated ones check that
 * zooming holds its anchor point still.
 */
import { mapProjection } from '@marlox/reference-assets/map-plane'
import * as fc from 'fast-check'
import { expect, test } from 'vitest'
import { type MapView, moved, viewAround, viewTransform, WHOLE_MAP, zoomAt } from './map-view.ts'

/**
 * Here the width sets the scale: 1000 / 96 is about 10.42 and 490 / 46 about 10.65, and the
 * smaller counts.
 */
const size = { width: 1000, height: 490 }

function onScreen([x, y]: [number, number], view: MapView, onSize = size): [number, number] {
  const transform = viewTransform(view, onSize)
  return [x * transform.s + transform.x, y * transform.s + transform.y]
}

test('the whole map has its middle in the middle, and a settlement comes there', () => {
  expect(onScreen([57, -61], WHOLE_MAP)).toEqual([500, 245])
  expect(viewTransform(WHOLE_MAP, size).s).toBeCloseTo(1000 / 96)
  // The projection takes the longitude first, `viewAround` the latitude.
  const [x, y] = onScreen(mapProjection(-170, 65), viewAround(65, -170))
  expect([x, y].map(Math.round)).toEqual([500, 245])
})

test('a settlement stays in the middle of a map that changes its size', () => {
  // Now the height sets the scale: 350 / 46 is less than 870 / 96.
  const narrower = { width: 870, height: 350 }
  const [x, y] = onScreen(mapProjection(37.6, 55.8), viewAround(55.8, 37.6), narrower)
  expect([x, y].map(Math.round)).toEqual([435, 175])
})

test('the zoom goes by its steps and stops at both ends', () => {
  const zooms = (factor: number, steps: number) => {
    let view = WHOLE_MAP
    return Array.from({ length: steps }, () => {
      view = zoomAt(view, factor, size)
      return Number(view.zoom.toFixed(3))
    })
  }
  // The slice starts at the fifth step, 1.5 to the power of 5. The eleventh would reach about 86.5
  // and is held at 60.
  expect(zooms(1.5, 12).slice(4)).toEqual([7.594, 11.391, 17.086, 25.629, 38.443, 57.665, 60, 60])
  expect(zooms(1 / 1.5, 3)).toEqual([0.667, 0.6, 0.6])
})

test('the point under the cursor stays there, and without a cursor the middle does', async () => {
  const pixels = fc.integer({ min: -2000, max: 2000 })
  const view = fc
    .record({ zoom: fc.double({ min: 0.6, max: 60, noNaN: true }), x: pixels, y: pixels })
    .map(({ zoom, ...by }) => moved({ ...WHOLE_MAP, zoom }, by, size))
  const factor = fc.double({ min: 0.01, max: 100, noNaN: true })
  const point = fc.record({ x: fc.nat(1000), y: fc.nat(490) })
  await fc.assert(
    fc.property(view, factor, fc.option(point, { nil: undefined }), (before, factor, point) => {
      const { x, y } = point ?? { x: 500, y: 245 }
      const transform = viewTransform(before, size)
      // The inverse of `onScreen`: the plane point that lies under the cursor before the zoom.
      const under: [number, number] = [(x - transform.x) / transform.s, (y - transform.y) / transform.s]
      const [afterX, afterY] = onScreen(under, zoomAt(before, factor, size, point))
      expect(Math.hypot(afterX - x, afterY - y)).toBeLessThan(0.001)
    }),
  )
})
