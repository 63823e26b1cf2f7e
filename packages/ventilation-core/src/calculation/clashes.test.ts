import * as fc from 'fast-check'
import { expect, it } from 'vitest'
import type { DuctSegment } from '../document/types.ts'
import type { Point3 } from '../point.ts'
import { at, duct, node, projectWith } from '../testing/projects.ts'
import { detectClashes } from './clashes.ts'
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

/** About the corner of the sheet. */
function turned({ x, y, z }: Point3, angle: number): Point3 {
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
  return { x: x * cos - y * sin, y: x * sin + y * cos, z }
}

/** The pairs among ducts from one point to another, by their places in the list. */
function clashingPairs(ducts: [start: Point3, end: Point3][], angle = 0): string[] {
  const nodes = ducts.flatMap(([start, end], index) => [
    node(`s${index}`, turned(start, angle)),
    node(`e${index}`, turned(end, angle)),
  ])
  const segments = ducts.map((_, index) => duct(`s${index}-e${index}`, { id: `${index}` }))
  return detectClashes(projectWith({ nodes, segments }))
    .map(clash => [clash.firstObjectId, clash.secondObjectId].sort().join())
    .sort()
}

it.each<[string, Point3, Point3, boolean]>([
  ['turns away aslant 0.4 m beside it', at(4, 0.4), at(7, 3.4), false],
  ['turns away aslant 0.4 m above it', at(4, 0, 3.4), at(7, 0, 5), false],
  ['rises 0.4 m beside it', at(4, 0.4, 0), at(4, 0.4, 6), false],
  ['ends aslant 0.3 m before it', at(4, 3), at(5, 0.3), true],
  ['passes aslant 0.5 m above it', at(3, -2, 3.2), at(5, 2, 3.8), false],
  ['passes aslant 0.3 m above it', at(3, -2, 3), at(5, 2, 3.6), true],
])('judges a duct that %s, however the building stands on the sheet', (_, start, end, clashes) => {
  const main: [Point3, Point3] = [at(0, 0), at(8, 0)]
  for (const angle of [0, 0.5, 2])
    expect(clashingPairs([main, [start, end]], angle)).toEqual(clashes ? ['0,1'] : [])
})

it('finds the pairs that a test of every pair finds, and on a turned sheet all of them that meet', async () => {
  const coordinate = fc.integer({ min: 0, max: 20 }).map(step => step * 0.3)
  const start = fc.record({ x: coordinate, y: coordinate, z: coordinate })
  const span = fc
    .tuple(start, fc.constantFrom('x', 'y', 'z'), coordinate)
    .map(([start, axis, lengthM]): [Point3, Point3] => [
      start,
      { ...start, [axis]: start[axis] + lengthM + 0.3 },
    ])
  await fc.assert(
    fc.property(fc.array(span, { maxLength: 20 }), fc.constantFrom(0.4, 2), (ducts, angle) => {
      /** Judges each pair by the gaps between the two axes in x, y and z. */
      const pairsWhere = (meet: (gapsM: number[]) => boolean) =>
        ducts.flatMap(([start, end], first) =>
          ducts.flatMap(([otherStart, otherEnd], second) => {
            const gapsM = (['x', 'y', 'z'] as const).map(axis =>
              Math.max(0, otherStart[axis] - end[axis], start[axis] - otherEnd[axis]),
            )
            return first < second && meet(gapsM) ? [[`${first}`, `${second}`].sort().join()] : []
          }),
        )
      const clashing = clashingPairs(ducts)
      expect(clashing).toEqual(pairsWhere(gapsM => Math.max(...gapsM) < 0.35).sort())
      expect(clashingPairs(ducts, angle)).toEqual(
        expect.arrayContaining(pairsWhere(gapsM => Math.hypot(...gapsM) < 0.35)),
      )
    }),
  )
})
