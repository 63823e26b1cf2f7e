import { createEditorStore, type EditorTool } from '@marlox/ventilation-core'
import { expect, test } from 'vitest'
import { commitToolPoint, ventilationDiscipline } from './discipline.ts'
import { walledOffice } from './testing/projects.ts'

function commit(tool: EditorTool, segmentId?: string) {
  const store = createEditorStore()
  const handled = commitToolPoint({ ...store.getState(), tool, segmentId, point: { x: 9, y: 1, z: 0 } })
  return { handled, ...store.getState() }
}

test.each<[EditorTool, string | undefined]>([
  ['line', 'junction'],
  ['point', 'supply'],
  ['source', 'source'],
  ['component', undefined],
  ['measure', undefined],
  ['wall', undefined],
])('a point in empty space gives the %s tool: %s', (tool, kind) => {
  const { handled, project } = commit(tool)
  expect([handled, project.nodes[6]?.kind, project.inlineComponents]).toEqual([kind !== undefined, kind, []])
})

test('a component beyond the end of its duct lands on that end', () => {
  expect(commit('component', 's2').project.inlineComponents).toMatchObject([
    { segmentId: 's2', positionRatio: 1, position: { x: 7, y: 0, z: 3 } },
  ])
})

test('objects are labelled by kind or name, and only those of the building are ready', () => {
  const project = walledOffice()
  const { properties, buildingObjectReadiness } = ventilationDiscipline
  const ids = [project.building!.walls[0]!.id, 'window-1', 'door', 's1', 'n3', 'n1']
  expect(ids.map(id => properties[0]!.label(project, id))).toEqual([
    'Стена',
    'Окно',
    'Проём',
    's1',
    'Диффузор 1',
    undefined,
  ])
  expect(ids.filter(id => buildingObjectReadiness!(project, id) === 'ready')).toEqual(ids.slice(0, 3))
})
