import { expect, test } from 'vitest'
import { emptyAnalysis } from '../../model/calculation-state.ts'
import { diagramDistanceAt, nearestProfilePoint } from './diagram-geometry.ts'

test('reads the profile under the pointer', () => {
  const points = [0, 10, 20, 40].map(distanceMm => ({ distanceMm, layerId: 'a', layerName: '' }))
  const profile = { ...emptyAnalysis.profile, points, totalThicknessMm: 40 }
  const nearest = (distance: number) => nearestProfilePoint(profile, distance)?.distanceMm
  expect([-5, 4, 5, 29.9, 30, 99].map(nearest)).toEqual([0, 0, 10, 20, 40, 40])
  expect(nearestProfilePoint(emptyAnalysis.profile, 0)).toBeUndefined()

  const at = (x: number, y: number, totalThicknessMm = 400) => diagramDistanceAt({ x, y, totalThicknessMm })
  expect([at(115, 72), at(400, 100), at(685, 260)]).toEqual([0, 200, 400])
  expect([at(114, 100), at(400, 261), at(400, 100, 0), at(Number.NaN, 100)]).toEqual(Array(4).fill(undefined))
})
