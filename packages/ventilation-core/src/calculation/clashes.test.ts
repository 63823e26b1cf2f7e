import * as fc from 'fast-check'
import { expect, it } from 'vitest'
import type { DuctSegment } from '../document/types.ts'
import type { Point3 } from '../point.ts'
import { at, duct, node, projectWith } from '../testing/projects.ts'
import { detectClashes, segmentBoundingBox } from './clashes.ts'
import { runCalculation } from './run.ts'

/** Two ducts of 4 m along x, of different systems; the first one carries 540 l/s. */
function parallel(apartM: number, second?: Partial<DuctSegment>) {
  const systemId = 'system-default'
  return projectWith({
    nodes: [
      node('a', at(0, 0), { kind: 'source' }),
      node('b', at(4, 0), { kind: 'supply', airflowLps: 540 }),
      node('c', at(-1, apartM), { systemId }),
      node('d', at(3, apartM), { systemId }),
    ],
    segments: [duct('a-b'), duct('c-d', { systemId, sizeMode: 'fixed', ...second })],
  })
}

it('gives the middle and the volume of an overlap, the leftmost duct first', () => {
  expect(detectClashes(parallel(0.3))).toEqual([
    {
      id: 'clash-c-d-a-b',
      firstObjectId: 'c-d',
      secondObjectId: 'a-b',
      point: { x: expect.closeTo(1.5, 9), y: expect.closeTo(0.15, 9), z: expect.closeTo(3, 9) },
      overlapVolumeM3: expect.closeTo(3.35 * 0.05 * 0.35, 9),
      status: 'open',
    },
  ])
})

it.each<[string, number, Partial<DuctSegment>, number]>([
  ['apart', 0.4, {}, 0],
  ['touching', 0.35, {}, 0],
  ['insulated', 0.4, { insulationMm: 55 }, 1],
  ['of a tall rectangle', 0.4, { section: { shape: 'rectangular', widthMm: 100, heightMm: 400 } }, 1],
  ['joined at a node', 0.3, { startNodeId: 'a' }, 0],
])('judges ducts that are %s', (_, apartM, second, count) => {
  expect(detectClashes(parallel(apartM, second))).toHaveLength(count)
})

it('tests an automatic duct at the size that the same run has chosen', () => {
  expect(runCalculation(parallel(0.4)).clashes).toHaveLength(1)
})

it('finds the pairs that a test of every pair finds, however the building stands on the sheet', async () => {
  const coordinate = fc.integer({ min: 0, max: 20 }).map(step => step * 0.3)
  const start = fc.record({ x: coordinate, y: coordinate, z: coordinate })
  const spans = fc.array(fc.tuple(start, fc.constantFrom('x', 'y', 'z'), coordinate), { maxLength: 20 })
  await fc.assert(
    fc.property(spans, fc.constantFrom(0, 0.4, 2), (drawn, turnedBy) => {
      // The square around a riser is not turned with the building.
      const ducts = drawn.filter(([, axis]) => turnedBy === 0 || axis !== 'z')
      const clashesOf = (place: (point: Point3) => Point3) => {
        const project = projectWith({
          nodes: ducts.flatMap(([start, axis, lengthM], index) => [
            node(`s${index}`, place(start)),
            node(`e${index}`, place({ ...start, [axis]: start[axis] + lengthM + 0.3 })),
          ]),
          segments: ducts.map((_, index) => duct(`s${index}-e${index}`)),
        })
        const pairs = detectClashes(project).map(clash => [clash.firstObjectId, clash.secondObjectId])
        return { project, pairs: pairs.map(pair => pair.sort().join()).sort() }
      }
      const { project, pairs } = clashesOf(point => point)
      const boxes = project.segments.map(segment => segmentBoundingBox(project, segment)!)
      const expected = boxes.flatMap((a, index) =>
        boxes
          .slice(index + 1)
          .filter(b =>
            (['x', 'y', 'z'] as const).every(axis => a.min[axis] < b.max[axis] && b.min[axis] < a.max[axis]),
          )
          .map(b => [a.objectId, b.objectId].sort().join()),
      )
      expect(pairs).toEqual(expected.sort())
      const [cos, sin] = [Math.cos(turnedBy), Math.sin(turnedBy)]
      const turned = clashesOf(({ x, y, z }) => ({ x: x * cos - y * sin, y: x * sin + y * cos, z }))
      expect(turned.pairs).toEqual(pairs)
    }),
  )
})
