import { type Point3, type ProjectFile, segmentEnds } from '@marlox/ventilation-core'
import * as fc from 'fast-check'
import { expect, it } from 'vitest'
import { at, type Desk, openDesk } from '../testing/desk.ts'
import { emptyProject } from '../testing/drawings.ts'

const LEVELS = [...emptyProject().floors, { id: 'layer-2', name: 'Уровень 2', elevationM: 6 }]

/** How high a main runs over its level, brought there by a riser of its own or by a move. No two storeys meet. */
const MAINS = [
  { riseM: 0 },
  { riseM: 2.6, by: 'riser' },
  { riseM: -0.3, by: 'riser' },
  { riseM: 2.5, by: 'move' },
  { riseM: -0.2, by: 'move' },
] as const

/** A place of the plan, hit by a hand that is up to 3 px off. */
const place = fc.record({
  x: fc.constantFrom<number>(-6, -3, 0, 3, 6),
  y: fc.constantFrom<number>(-4, 0, 4),
  slip: fc.constantFrom([0, 0], [3, 0], [0, -3], [-2, 2], [2, 1], [-1, -2]),
})
type Place = typeof place extends fc.Arbitrary<infer Drawn> ? Drawn : never

const branch = fc.record({ ratio: fc.constantFrom(0, 0.25, 0.5, 0.8, 1), end: place })
const storey = fc
  .record({
    level: fc.constantFrom(...LEVELS),
    main: fc.constantFrom(...MAINS),
    start: place,
    end: place,
    branches: fc.array(branch, { minLength: 1, maxLength: 3 }),
    /** Drawn when all storeys have their first ones. */
    later: fc.array(branch, { minLength: 1, maxLength: 2 }),
  })
  // Ducts that run along one another are never joined.
  .filter(({ start, end, branches, later }) => {
    const [dx, dy] = [end.x - start.x, end.y - start.y]
    const besideM = ({ x, y }: Place) =>
      Math.abs(dx * (y - start.y) - dy * (x - start.x)) / Math.hypot(dx, dy)
    return [...branches, ...later].every(({ end }) => besideM(end) > 0.5)
  })
type Storey = typeof storey extends fc.Arbitrary<infer Drawn> ? Drawn : never

const house = fc.uniqueArray(storey, { selector: ({ level }) => level.id, minLength: 2, maxLength: 3 })

function press(desk: Desk, { x, y, slip: [dx, dy] }: Place, z: number): void {
  desk.click(desk.screen(at(x, y, z), dx, dy))
}

function selectAll(desk: Desk): void {
  desk.state.setTool('select')
  desk.drag({ x: 5, y: 5 }, { x: 1195, y: 795 })
}

function drawMain(desk: Desk, { level, main, start, end, ...drawn }: Storey): void {
  const foot = desk.screen(at(start.x, start.y, level.elevationM))
  const beyond = { x: foot.x, y: foot.y - 60 * Math.sign(main.riseM) }
  const riseMm = Math.abs(main.riseM) * 1000
  desk.state.setActiveLayer(level.id)
  desk.state.setTool('line')
  press(desk, start, level.elevationM)
  if ('by' in main && main.by === 'riser') {
    desk.hover(beyond, { shift: true })
    desk.enter(riseMm)
  }
  press(desk, end, desk.viewport.lineStart()!.z)
  desk.command('cancelMeasurement')
  if ('by' in main && main.by === 'move') {
    selectAll(desk)
    desk.state.setTool('move')
    press(desk, start, level.elevationM)
    desk.key('ArrowUp')
    desk.hover(beyond)
    desk.enter(riseMm)
  }
  drawBranches(desk, { level, main, start, end, ...drawn }, drawn.branches)
}

function drawBranches(desk: Desk, { level, main, start, end }: Storey, branches: Storey['branches']): void {
  const z = level.elevationM + main.riseM
  desk.state.setActiveLayer(level.id)
  for (const branch of branches) {
    const [x, y] = [start.x + (end.x - start.x) * branch.ratio, start.y + (end.y - start.y) * branch.ratio]
    desk.state.setTool('line')
    press(desk, { x, y, slip: start.slip }, z)
    press(desk, branch.end, z)
    desk.command('cancelMeasurement')
    desk.state.setTool('point')
    press(desk, branch.end, z)
  }
}

function drawn(house: readonly Storey[], later = house): Desk {
  const desk = openDesk({ ...emptyProject(), floors: LEVELS, activeFloorId: 'layer-2' })
  for (const storey of house) drawMain(desk, storey)
  for (const storey of later) drawBranches(desk, storey, storey.later)
  return desk
}

/** Each node and duct as its kind and its places to the millimetre. */
function contentOf(project: ProjectFile, ids?: readonly string[]): string[] {
  const text = ({ x, y, z }: Point3) => [x, y, z].map(metres => Math.round(metres * 1000)).join(' ')
  const isMeant = ({ id }: { id: string }) => !ids || ids.includes(id)
  const ducts = project.segments.filter(isMeant).map(segment => {
    const { start, end } = segmentEnds(project, segment)!
    return ['duct', ...[text(start), text(end)].sort()].join(' | ')
  })
  const nodes = project.nodes.filter(isMeant).map(({ kind, position }) => `${kind} | ${text(position)}`)
  return [...nodes, ...ducts].sort()
}

it('draws, selects and deletes each storey of a house as if it were alone, in whatever order', async () => {
  await fc.assert(
    fc.property(house, fc.boolean(), (storeys, turned) => {
      const desk = drawn(storeys, turned ? storeys.toReversed() : storeys)
      const alone = storeys.map(storey => contentOf(drawn([storey]).state.project))
      expect(contentOf(desk.state.project)).toEqual(alone.flat().sort())
      storeys.forEach(({ level }, index) => {
        desk.state.setActiveLayer(level.id)
        selectAll(desk)
        expect(contentOf(desk.state.project, desk.state.selectedIds)).toEqual(alone[index])
        desk.state.deleteSelected()
        expect(contentOf(desk.state.project)).toEqual(
          alone
            .slice(index + 1)
            .flat()
            .sort(),
        )
      })
    }),
    { numRuns: 60 },
  )
})
