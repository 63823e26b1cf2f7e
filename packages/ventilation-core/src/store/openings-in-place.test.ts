import * as fc from 'fast-check'
import { expect, it } from 'vitest'
import { wallVertices } from '../building/model.ts'
import {
  direction2d,
  distanceAlong,
  leftNormal,
  movedInPlan,
  planDistance,
} from '../building/plan-vectors.ts'
import type { Building, Wall, WallOpening } from '../building/types.ts'
import type { Point3 } from '../point.ts'
import { buildingOf, rounded, type WallLine, windowOn } from '../testing/buildings.ts'
import { at, openEditor } from '../testing/projects.ts'
import type { EditorStore } from './types.ts'

/** A house of 12 by 7 m with two partitions, which part each of its long façades in three. */
const LINES: WallLine[] = [
  [0, 0, 5, 0],
  [5, 0, 8, 0],
  [8, 0, 12, 0],
  [0, 7, 5, 7],
  [5, 7, 8, 7],
  [8, 7, 12, 7],
  [0, 0, 0, 7],
  [5, 0, 5, 7],
  [8, 0, 8, 7],
  [12, 0, 12, 7],
]

/** Every wall runs either way, and has a window of 1 m anywhere. */
const house = fc
  .tuple(...LINES.map(() => fc.record({ isTurned: fc.boolean(), share: fc.nat(100) })))
  .map(choices => {
    const walls = choices.map(({ isTurned, share }, index) => {
      const [x0, y0, x1, y1] = LINES[index]!
      const line: WallLine = isTurned ? [x1, y1, x0, y0] : [x0, y0, x1, y1]
      return { line, offsetM: (Math.hypot(x1 - x0, y1 - y0) - 1) * (share / 100) }
    })
    const building = buildingOf(
      Object.fromEntries(walls.map(({ line }, index) => [index, line])),
      walls.map(({ offsetM }, index) => windowOn(`${index}`, `w${index}`, offsetM, { name: `№${index}` })),
    )
    return { ...building, wallPresentation: 'sketch' as const }
  })

function lineOf(building: Building, wall: Wall) {
  const { start, end } = wallVertices(building, wall)!
  return { start: start.position, end: end.position, along: direction2d(start.position, end.position)! }
}

/** Where the middle of an opening stands in plan. */
function placeOf(building: Building, { wallId, startOffsetM, widthMm }: WallOpening): Point3 {
  const { start, along } = lineOf(building, building.walls.find(({ id }) => id === wallId)!)
  return movedInPlan(start, along, startOffsetM + widthMm / 2000)
}

function runsThrough(building: Building, wall: Wall, point: Point3): boolean {
  const { start, along } = lineOf(building, wall)
  return Math.abs(distanceAlong(start, leftNormal(along), point)) < 1e-6
}

function hasRoomAt(building: Building, wall: Wall, middle: Point3): boolean {
  const { start, end, along } = lineOf(building, wall)
  const rooms = [distanceAlong(start, along, middle), distanceAlong(middle, along, end)]
  return runsThrough(building, wall, middle) && Math.min(...rooms) > 0.5 - 1e-6
}

/** `places` are where the openings should be, if they can; `mayHold` tells which walls could take one there. */
function expectInPlace(
  { project, notice }: EditorStore,
  places: Point3[],
  mayHold: (wall: Wall, openingIndex: number) => boolean,
): void {
  const building = project.building!
  const named = notice?.split(/[:,] /) ?? []
  for (const [index, opening] of building.openings!.entries()) {
    const place = places[index]!
    const hasRoom =
      places.every(other => other === place || planDistance(other, place) > 1 - 1e-6) &&
      building.walls.some(wall => mayHold(wall, index) && hasRoomAt(building, wall, place))
    const stays = planDistance(placeOf(building, opening), place) < 1e-6
    if (hasRoom) expect(stays, opening.name).toBe(true)
    const hasTurned = !runsThrough(building, building.walls.find(({ id }) => id === opening.wallId)!, place)
    if (!hasTurned) expect(named.includes(opening.name!), opening.name).toBe(!stays)
  }
}

it('leaves windows in place when other walls move, and names those that had to go', async () => {
  const chosen = fc.uniqueArray(fc.nat(LINES.length - 1), { minLength: 1, maxLength: 4 })
  const travel = fc.oneof(fc.constant(0), fc.integer({ min: -30, max: 30 }))
  await fc.assert(
    fc.property(house, chosen, travel, travel, (building, walls, x, y) => {
      const editor = openEditor({ building })
      const before = editor.project.building!
      const delta = at(x / 10, y / 10, 0)
      const selectionIds = walls.map(String)
      if (!editor.moveSelection({ selectionIds, delta })) return

      const isTaken = (index: number) => selectionIds.includes(`${index}`)
      const places = before.openings!.map((opening, index) =>
        movedInPlan(placeOf(before, opening), delta, isTaken(index) ? 1 : 0),
      )
      const isOfSameFacade = (one: number, other: number) =>
        one === other || (one < 6 && !isTaken(other) && Math.floor(one / 3) === Math.floor(other / 3))
      expectInPlace(editor, places, ({ id }, index) => isOfSameFacade(Number(id), index))

      const after = editor.project.building!.openings!
      if (editor.notice || after.some(({ wallId }, index) => wallId !== `${index}`)) return
      editor.moveSelection({ selectionIds, delta: at(-delta.x, -delta.y, 0) })
      expect(rounded(editor.project.building!.openings)).toEqual(rounded(before.openings))
    }),
    { numRuns: 300 },
  )
})

it('leaves windows in place when partitions are drawn, and names those that one runs into', async () => {
  const point = fc.tuple(fc.nat(120), fc.nat(70)).map(([x, y]) => at(x / 10, y / 10, 0))
  const partition = fc.oneof(
    fc.tuple(point, point),
    fc.nat(120).map(x => [at(x / 10, 0, 0), at(x / 10, 7, 0)] as const),
  )
  await fc.assert(
    fc.property(house, partition, (building, ends) => {
      const editor = openEditor({ building })
      const before = editor.project.building!
      editor.enterWallSketch()
      if (ends.map(end => editor.addWallPoint(end)).at(-1)) {
        const places = before.openings!.map(opening => placeOf(before, opening))
        expectInPlace(editor, places, () => true)
      }
    }),
    { numRuns: 300 },
  )
})
