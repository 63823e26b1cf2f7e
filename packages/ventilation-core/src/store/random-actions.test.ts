import * as fc from 'fast-check'
import { expect, it } from 'vitest'
import { isBaseLevel } from '../document/levels.ts'
import { loadProject } from '../document/loading/load-project.ts'
import { byId, segmentEnds, segmentsByNode } from '../document/lookup.ts'
import { selectableIds } from '../document/selection.ts'
import type { ProjectFile } from '../document/types.ts'
import { distance3d, type Point3, pointAtRatio } from '../point.ts'
import { at, drawLine, openEditor, sketchWalls, throughJson, underlay } from '../testing/projects.ts'
import type { EditorStore } from './types.ts'

/** What an action may choose by: two points of a grid that is small enough for things to meet, and a number. */
interface Choice {
  a: Point3
  b: Point3
  n: number
}

const pick = <T>(list: readonly T[] | undefined, n: number) => list?.[n % list.length]
const pickId = (list: readonly { id: string }[] | undefined, n: number) => pick(list, n)?.id ?? 'gone'

const ACTIONS: Record<string, (editor: EditorStore, choice: Choice) => unknown> = {
  click: (editor, { a }) => editor.addLinePoint(a),
  line: (editor, { a, b }) => drawLine(editor, a, b),
  terminal: (editor, { a }) => editor.addTerminal(a),
  source: (editor, { a }) => editor.addSource(a),
  component(editor, { n }) {
    const segment = pick(editor.project.segments, n)
    const ends = segment && segmentEnds(editor.project, segment)
    if (ends) editor.addComponent(segment.id, pointAtRatio(ends.start, ends.end, n / 100), n / 100)
  },
  tool: (editor, { n }) => editor.setTool(pick(['select', 'line', 'wall', 'move'] as const, n)!),
  select: (editor, { n }) =>
    editor.setSelection(selectableIds(editor.project).filter((_, index) => (index + n) % 4 === 0)),
  move: (editor, { a, n }) =>
    editor.moveSelection({ selectionIds: editor.selectedIds, delta: { ...a, z: n % 2 } }),
  remove: editor => editor.deleteSelected(),
  place: (editor, { a, n }) => editor.updateNodePosition(pickId(editor.project.nodes, n), a),
  section: (editor, { n }) =>
    editor.updateSelectedSegments(() => ({
      section: { shape: 'rectangular', widthMm: 100 + n, heightMm: 200 },
    })),
  airflow: (editor, { n }) => editor.updateSelectedTerminals({ airflowLps: n * 10, hasDiffuser: true }),
  settings: (editor, { a }) => editor.updateSettings({ microAngleDeg: a.x, mountingClearanceMm: a.y * 100 }),
  scenario: (editor, { n }) => editor.updateScenario({ maxVelocityMs: n % 4, sectionMode: 'continuous' }),
  addSystem: editor => editor.addSystem(),
  hideSystem: (editor, { n }) =>
    editor.updateSystem(pickId(editor.project.systems, n), { objectsVisible: false }),
  activateSystem: (editor, { n }) => editor.setActiveSystem(pickId(editor.project.systems, n)),
  reorder: (editor, { n }) => editor.reorderSystems([pickId(editor.project.systems, n)]),
  removeSystem: (editor, { n }) =>
    editor.removeSystem(pickId(editor.project.systems, n), n < 70 ? 'transfer' : 'delete'),
  addLevel: editor => editor.addLayer(),
  moveLevel: (editor, { a, n }) =>
    editor.updateLayer(pickId(editor.project.floors, n), { elevationM: a.x + 2.5 }),
  activateLevel: (editor, { n }) => editor.setActiveLayer(pickId(editor.project.floors, n)),
  removeLevel: (editor, { n }) => editor.removeLayer(pickId(editor.project.floors, n)),
  addUnderlay: editor => editor.addUnderlay(underlay(crypto.randomUUID())),
  liftUnderlay: (editor, { a, n }) => editor.setUnderlayElevation(pickId(editor.project.underlays, n), a.x),
  calibrate: (editor, { a, b, n }) =>
    editor.setUnderlayCalibration(pickId(editor.project.underlays, n), a, b, n),
  wall: (editor, { a, b }) => sketchWalls(editor, a, b),
  window(editor, { n }) {
    editor.generateWalls()
    const wallId = pickId(editor.project.building?.walls, n)
    const size = { sillHeightM: 0.9, widthMm: 900, heightMm: 1500 }
    editor.addWallOpening({ id: crypto.randomUUID(), kind: 'window', wallId, startOffsetM: n % 3, ...size })
  },
  plane: editor => editor.cycleSectionPlane('top'),
  movePlane: (editor, { a }) => editor.setSectionPlaneElevation('bottom', a.x),
  calculate: editor => editor.calculate(),
  undo: editor => editor.undo(),
  redo: editor => editor.redo(),
}

const gridPoint = fc
  .tuple(fc.integer({ min: -4, max: 4 }), fc.integer({ min: -4, max: 4 }))
  .map(([x, y]) => at(x, y))
const step = fc.tuple(
  fc.constantFrom(...Object.keys(ACTIONS)),
  fc.record({ a: gridPoint, b: gridPoint, n: fc.nat(100) }),
)

function expectValid({ project, selectedIds, selectedId, lineStartNodeId }: EditorStore): void {
  const { nodes, segments, inlineComponents, fanSlots, underlays, floors, systems, building } = project
  const objects = [...nodes, ...segments, ...inlineComponents, ...fanSlots]
  const ids = [objects, underlays, floors, systems, building?.walls ?? [], building?.openings ?? []]
    .flat()
    .map(({ id }) => id)
  expect(new Set(ids).size).toBe(ids.length)
  expect(objects.filter(({ systemId }) => !byId(systems).has(systemId))).toEqual([])
  expect(systems.at(-1)!.id).toBe('system-default')
  expect(byId(systems).get(project.activeSystemId)!.objectsVisible).not.toBe(false)
  expect(floors.filter(isBaseLevel)).toHaveLength(1)
  expect(byId(floors).has(project.activeFloorId)).toBe(true)
  expect(
    segments.filter(segment => !segmentEnds(project, segment) || segment.startNodeId === segment.endNodeId),
  ).toEqual([])
  const lone = nodes.filter(({ id, kind }) => kind === 'junction' && !segmentsByNode(segments).has(id))
  expect(lone.filter(({ id }) => id !== lineStartNodeId)).toEqual([])
  for (const { segmentId, position, positionRatio } of inlineComponents) {
    const { start, end } = segmentEnds(project, byId(segments).get(segmentId)!)!
    expect(distance3d(position, pointAtRatio(start, end, positionRatio))).toBeLessThan(1e-6)
  }
  const selectable = new Set(selectableIds(project))
  expect(
    [...selectedIds, selectedId, lineStartNodeId].filter(id => id !== undefined && !selectable.has(id)),
  ).toEqual([])
  // A stored result is that of the stored document: opening keeps no other.
  if (project.result) expect(loadProject(throughJson(project)).result, 'the result').toEqual(project.result)
}

/** Loading shows a system by leaving its flag out. */
function asLoaded(project: ProjectFile): ProjectFile {
  const systems = project.systems.map(({ objectsVisible, ...system }) =>
    objectsVisible === false ? { ...system, objectsVisible } : system,
  )
  return throughJson({ ...project, systems })
}

/** Without what no step takes back: on which level and system one works, and that this system is shown. */
function contentOf({ activeFloorId, levelChosen, activeSystemId, systems, ...content }: ProjectFile) {
  return { ...content, systems: systems.map(({ objectsVisible, ...system }) => system) }
}

it('keeps the document valid, able to be saved and opened, and able to be undone to its start', async () => {
  await fc.assert(
    fc.property(fc.array(step, { minLength: 10, maxLength: 40, size: 'max' }), steps => {
      const editor = openEditor()
      const start = editor.project
      // What is done without a step of its own is undone with the step before it.
      editor.addComponent('s1', at(0.5, 0), 0.5)
      for (const [name, choice] of steps) {
        // No action makes more than three undo steps, and the history must not overflow.
        if (editor.history.length > 47) break
        if (name !== 'undo' || editor.history.length > 1) ACTIONS[name]!(editor, choice)
        expectValid(editor)
      }
      editor.finishLine()
      const end = editor.project
      expect(loadProject(throughJson(end))).toEqual(asLoaded(end))

      const depth = editor.history.length
      for (let count = 0; count < depth; count++) editor.undo()
      expect(contentOf(editor.project)).toEqual(contentOf(start))
      for (let count = 0; count < depth; count++) editor.redo()
      expect(contentOf(editor.project)).toEqual(contentOf(end))
    }),
    { numRuns: 300 },
  )
})
