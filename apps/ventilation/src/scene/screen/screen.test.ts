import type { Point3 } from '@marlox/ventilation-core'
import { expect, it } from 'vitest'
import { angleLabelDeg, projectDimensionLabel } from './dimension-label.ts'
import { polygonIntersectsRect } from './screen-geometry.ts'

/** 100 px to the metre; the height stands for the depth. */
const flat = ({ x, y, z }: Point3) => ({ x: x * 100, y: y * 100, depth: z })

it.each([
  [
    'beside its ends',
    3,
    { first: { x: 100, y: 117 }, second: { x: 300, y: 117 }, label: { x: 200, y: 112 }, value: '2000 мм' },
  ],
  [
    'as a tick when it is tiny',
    1.05,
    { first: { x: 92, y: 83 }, second: { x: 108, y: 83 }, label: { x: 100, y: 78 } },
  ],
])('draws a dimension %s', (_, endX, expected) => {
  expect(projectDimensionLabel({ x: 1, y: 1, z: 0 }, { x: endX, y: 1, z: 0 }, flat)).toMatchObject(expected)
})

it('leaves a dimension out only when both its ends are behind the camera', () => {
  const behind = { x: 0, y: 0, z: 2 }
  expect(projectDimensionLabel(behind, { x: 1, y: 0, z: 2 }, flat)).toBeUndefined()
  expect(projectDimensionLabel(behind, { x: 1, y: 0, z: 0 }, flat)).toBeDefined()
})

it('names no angle for a square or a straight joint', () => {
  expect([90.05, 179.95, 90.2, 37.46].map(angleLabelDeg)).toEqual([undefined, undefined, 90.2, 37.5])
})

it.each([
  ['with a corner inside', '5,5 20,5 20,20', true],
  ['that only crosses', '-5,5 20,5 20,6', true],
  ['that surrounds it', '-50,-10 50,-10 0,90', true],
  ['that passes its corner', '8,15 15,8 20,20', false],
])('tells whether a polygon %s touches a rectangle', (_, corners, touches) => {
  const polygon = corners.split(' ').map(corner => {
    const [x, y] = corner.split(',').map(Number)
    return { x: x!, y: y! }
  })
  expect(polygonIntersectsRect(polygon, { left: 0, top: 0, right: 10, bottom: 10 })).toBe(touches)
})
