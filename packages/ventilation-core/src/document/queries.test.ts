import { expect, it } from 'vitest'
import { addWindow, at, openEditor, projectWith, sketchWalls, underlay } from '../testing/projects.ts'
import { createDefaultProject } from './default-project.ts'
import { levelAtElevation, nextLevelElevationM, nextLevelName } from './levels.ts'
import { selectionCategoryOf } from './selection.ts'
import { countSystemObjects, DEFAULT_SYSTEM, nextSystemName, systemIdOfObject } from './systems.ts'
import { isComponentVisible, visibleSegmentSpan } from './visibility.ts'

const levels = (...elevations: number[]) => ({
  floors: elevations.map(elevationM => ({ id: `${elevationM}`, name: 'Уровень', elevationM })),
})

it('names a new system whatever the case of the others, a new level exactly', () => {
  expect(nextSystemName({ systems: ['Сеть 1', 'сеть 2'].map(name => ({ ...DEFAULT_SYSTEM, name })) })).toBe(
    'Сеть 3',
  )
  const floors = ['Уровень 1', 'уровень 2'].map(name => ({ id: name, name, elevationM: 3 }))
  expect(nextLevelName({ floors })).toBe('Уровень 2')
})

it('places a new level above the highest, and finds the nearest one within half a millimetre', () => {
  expect(nextLevelElevationM(levels(-3))).toBe(3)
  expect(nextLevelElevationM(levels(0, 6.0004, 3))).toBe(9)
  expect(levelAtElevation(levels(3, 3.0006), 3.0004)?.id).toBe('3.0006')
  expect(levelAtElevation(levels(0, 3), 3.0006)).toBeUndefined()
})

it('knows what belongs to a system', () => {
  const project = createDefaultProject()
  expect(countSystemObjects(project, 'sys-p1')).toEqual({
    nodes: 6,
    segments: 5,
    components: 0,
    fanSlots: 1,
    total: 12,
  })
  expect(['n1', 's1', 'fan-slot-1', 'layer-1'].map(id => systemIdOfObject(project, id))).toEqual([
    'sys-p1',
    'sys-p1',
    'sys-p1',
    undefined,
  ])
})

it('hides the objects of a hidden system, and a component without its duct', () => {
  const editor = openEditor()
  editor.addComponent('s0', at(-4, 0), 0.5)
  const [segment] = editor.project.segments
  const [component] = editor.project.inlineComponents
  expect(visibleSegmentSpan(editor.project, segment!)).toEqual({
    start: at(-6, 0),
    end: at(-2, 0),
    startRatio: 0,
    endRatio: 1,
  })
  expect(isComponentVisible(editor.project, component!)).toBe(true)
  expect(isComponentVisible(projectWith({ segments: [] }), component!)).toBe(false)

  editor.addSystem()
  editor.updateSystem('sys-p1', { objectsVisible: false })
  expect(visibleSegmentSpan(editor.project, segment!)).toBeUndefined()
  expect(isComponentVisible(editor.project, component!)).toBe(false)
})

it('sorts every kind of object into its group', () => {
  const editor = openEditor({ underlays: [underlay('u')] })
  editor.addComponent('s0', at(-4, 0), 0.5)
  const [wallId] = sketchWalls(editor, at(0, 0), at(5, 0))
  editor.generateWalls()
  addWindow(editor, 'w', wallId!, 1)
  const ids = ['s0', wallId!, 'w', 'n3', 'n0', 'n1', editor.project.inlineComponents[0]!.id, 'u']
  expect(ids.map(id => selectionCategoryOf(editor.project, id))).toEqual([
    'ducts',
    'walls',
    'windows',
    'terminals',
    'sources',
    'junctions',
    'components',
    undefined,
  ])
})
