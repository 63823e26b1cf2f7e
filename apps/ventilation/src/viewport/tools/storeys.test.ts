import {
  distance3d,
  type Point3,
  type ProjectFile,
  planDistance,
  segmentEnds,
} from '@marlox/ventilation-core'
import * as fc from 'fast-check'
import { expect, it } from 'vitest'
import type { ScreenPoint } from '../../scene/screen/projector.ts'
import { type Desk, openDesk } from '../testing/desk.ts'
import { emptyProject } from '../testing/drawings.ts'

const CELL_PX = 160

type Offset = readonly [dx: number, dy: number]

/** A hand that hits what it means by up to 4 px. */
const slip = fc.constantFrom<Offset>([0, 0], [4, 0], [0, -4], [-2, 3], [3, 2], [-1, -3], [-4, 0], [0, 4])

/** One duct: by a press, or by its length, typed while the hand points along it. */
const leg = fc.record({ typed: fc.boolean(), slip })

const storey = fc.record({
  /** No pixel lies halfway between two steps of the grid. */
  zoom: fc.integer({ min: 30, max: 600 }).map(share => share / 97.31),
  origin: fc.tuple(fc.integer({ min: 150, max: 300 }), fc.integer({ min: 250, max: 500 })),
  main: fc.array(leg, { minLength: 1, maxLength: 4 }),
  /** Each leaves its duct of the main at its start or somewhere between, and goes up or down the sheet. */
  branches: fc.array(fc.record({ leg, at: fc.constantFrom(0, 0.3, 0.5, 0.71), up: fc.boolean(), slip }), {
    maxLength: 4,
  }),
  riser: fc.record({ at: fc.constantFrom('start', 'branch', 'last duct'), slip }),
})

/** Draws a storey, and gives the movements that did it. */
function movementsOf(
  desk: Desk,
  { origin, main, branches, riser }: typeof storey extends fc.Arbitrary<infer Drawn> ? Drawn : never,
) {
  const movements: (() => void)[] = []
  const act = (movement: () => void) => {
    movements.push(movement)
    movement()
  }
  const place = ({ x, y }: ScreenPoint, [dx, dy]: Offset): ScreenPoint => ({ x: x + dx, y: y + dy })
  const end = () => desk.viewport.lineStart()!
  const choose = (tool: 'line' | 'point') => act(() => desk.state.setTool(tool))
  /** The same place of whatever storey is active. The plan is seen from a little aside, which shifts them. */
  const aim = (at: ScreenPoint) => {
    const seen = desk.viewport.onPlane(at)!
    return () => desk.screen({ ...seen, z: desk.viewport.levelElevationM() })
  }
  const press = (at: ScreenPoint) => {
    const aimed = aim(at)
    act(() => desk.click(aimed()))
  }
  const draw = ({ typed, slip }: (typeof main)[number], towards: ScreenPoint) => {
    if (!typed) return press(place(towards, slip))
    const aimed = aim(place(towards, slip))
    const lengthMm = Math.round(
      ((CELL_PX / desk.viewport.stage.rig.height) * 20_000) / desk.viewport.stage.rig.camera.zoom,
    )
    act(() => {
      const start = end()
      desk.hover(aimed())
      desk.enter(lengthMm)
      expect(distance3d(start, end())).toBeCloseTo(lengthMm / 1000, 6)
    })
  }

  choose('line')
  press({ x: origin[0], y: origin[1] })
  const joints: Point3[] = [end()]
  for (const step of main) {
    const { x, y } = desk.screen(joints.at(-1)!)
    draw(step, { x: x + CELL_PX, y })
    joints.push(end())
  }
  act(() => desk.command('cancelMeasurement'))

  const free = [joints.at(-1)!]
  const tees: Point3[] = []
  branches.slice(0, main.length - 1).forEach(({ leg, at, up, slip }, index) => {
    const [a, b] = [desk.screen(joints[index]!), desk.screen(joints[index + 1]!)]
    press(place({ x: a.x + (b.x - a.x) * at, y: a.y + (b.y - a.y) * at }, slip))
    const { x, y } = desk.screen(end())
    tees.push(end())
    draw(leg, { x, y: y + (up ? -CELL_PX : CELL_PX) })
    free.push(end())
    act(() => desk.command('cancelMeasurement'))
  })
  choose('point')
  for (const point of free) press(place(desk.screen(point), riser.slip))

  const [a, b] = [desk.screen(joints.at(-2)!), desk.screen(joints.at(-1)!)]
  const riserAt =
    riser.at === 'last duct'
      ? { x: a.x * 0.6 + b.x * 0.4, y: a.y * 0.6 + b.y * 0.4 }
      : desk.screen((riser.at === 'branch' && tees[0]) || joints[0]!)
  return { movements, riserAt: place(riserAt, riser.slip) }
}

/** Each node and duct of a level as its kind and its plan points. */
function drawnAt({ nodes, segments }: ProjectFile, elevationM: number): [kind: string, ...ends: Point3[]][] {
  const ducts = segments.map(segment => {
    const { start, end } = segmentEnds({ nodes }, segment)!
    return ['duct', start, end] as [string, Point3, Point3]
  })
  return [...nodes.map(({ kind, position }) => [kind, position] as [string, Point3]), ...ducts].filter(
    ([, ...ends]) => ends.every(({ z }) => Math.abs(z - elevationM) < 1e-6),
  )
}

function isSame(
  [kind, ...ends]: [string, ...Point3[]],
  [otherKind, ...otherEnds]: [string, ...Point3[]],
): boolean {
  const meets = (points: Point3[]) => ends.every((end, index) => planDistance(end, points[index]!) < 1e-6)
  return kind === otherKind && (meets(otherEnds) || meets(otherEnds.toReversed()))
}

it('draws by the same movements the same on two storeys, joined by a riser, and selects what lies on top', async () => {
  await fc.assert(
    fc.property(storey, drawn => {
      const desk = openDesk(emptyProject())
      desk.zoom(drawn.zoom)
      const { movements, riserAt } = movementsOf(desk, drawn)

      desk.state.setTool('line')
      desk.click(riserAt)
      const foot = desk.viewport.lineStart()!
      desk.router.setModifiers(true, false)
      desk.key('ShiftLeft')
      desk.enter(3000)
      desk.router.setModifiers(false, false)
      expect(desk.viewport.lineStart()).toEqual({ ...foot, z: 3 })
      desk.command('cancelMeasurement')

      desk.state.setActiveLayer('layer-1')
      for (const movement of movements) movement()
      const { project } = desk.state
      const [lower, upper] = [drawnAt(project, 0), drawnAt(project, 3)]
      expect(upper).toHaveLength(lower.length)
      expect(lower.filter(object => !upper.some(other => isSame(object, other)))).toEqual([])

      desk.state.setTool('select')
      for (const { id, position } of project.nodes.filter(({ position }) => position.z === 3)) {
        desk.click(desk.screen(position, ...drawn.riser.slip))
        expect(desk.state.selectedIds).toEqual([id])
      }
    }),
    { numRuns: 60 },
  )
})
