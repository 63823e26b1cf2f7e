import { expect, it } from 'vitest'
import { at, drawLine, duct, node, openEditor, projectWith } from '../testing/projects.ts'
import { createDefaultProject } from './default-project.ts'
import { idsOnStorey, workingLevel } from './storeys.ts'
import type { NetworkNode } from './types.ts'

const floors = [...createDefaultProject().floors, { id: 'layer-2', name: 'Уровень 2', elevationM: 6 }]

/** The numbers of the levels on whose storeys an object counts, from the lowest. */
function storeysOf(id: string, nodes: NetworkNode[], ducts: string[]): number[] {
  const project = projectWith({ floors, nodes, segments: ducts.map(ends => duct(ends)) })
  return floors.flatMap((level, number) => (idsOnStorey(project, level).has(id) ? number : []))
}

it.each<[string, number[], Record<string, number>, string[]]>([
  ['at a level', [1], { main: 3 }, []],
  ['that nothing tells of', [0, 1], { main: 2.6 }, []],
  ['under the ceiling, on a riser', [0], { foot: 0, main: 2.6 }, ['foot-main']],
  ['lowered from its level', [1], { foot: 3, main: 2.6 }, ['main-foot']],
  ['that goes on to the next level', [0], { foot: 0, main: 2.6, head: 3 }, ['foot-main', 'main-head']],
  ['fed through the floor', [1], { foot: 0, main: 5.6 }, ['foot-main']],
  ['fed from the main below', [1], { foot: 0, low: 2.6, main: 5.6 }, ['foot-low', 'low-main']],
  ['fed through the ceiling', [0], { roof: 8, main: 2.6 }, ['roof-main']],
  ['far from its riser', [1], { foot: 3, bend: 2.6, main: 2.6 }, ['bend-main', 'foot-bend']],
  ['over the last level', [2], { main: 8.6 }, []],
  ['under the first level', [0], { main: -0.4 }, []],
])('gives to its storey a main %s', (_, storeys, heights, ducts) => {
  const nodes = Object.entries(heights).map(([id, z], index) => node(id, at(index, 0, z)))
  expect(storeysOf('main', nodes, ducts)).toEqual(storeys)
})

it('counts a riser on each storey that it reaches or passes', () => {
  const nodes = [node('a', at(0, 0, 0)), node('b', at(0, 0, 6))]
  expect(storeysOf('a-b', nodes, ['a-b'])).toEqual([0, 1, 2])
})

it('keeps ducts on their storey that were lifted from its level, or that the level has left', () => {
  const editor = openEditor({ floors, nodes: [], segments: [] })
  for (const z of [0, 3]) drawLine(editor, at(0, 0, z), at(5, 0, z))
  const [lower, upper] = editor.project.segments.map(({ id }) => id)
  const idsOn = (level: number) => idsOnStorey(editor.project, editor.project.floors[level]!)
  editor.moveSelection({ selectionIds: [lower!], delta: at(0, 0, 2.6) })
  editor.updateLayer('layer-1', { elevationM: 3.3 })
  expect([0, 1].map(level => [lower!, upper!].filter(id => idsOn(level).has(id)))).toEqual([[lower], [upper]])
})

it('takes the whole house for one storey until a level is chosen, and then follows a duct that leaves the storey', () => {
  const editor = openEditor({ floors })
  const levelIdAt = (heightM: number) => workingLevel(editor.project, heightM)?.id
  expect(levelIdAt(0)).toBeUndefined()
  editor.setActiveLayer('layer-1')
  expect([0, 0.1, 3, 5.9, 6].map(levelIdAt)).toEqual([
    'layer-default',
    'layer-1',
    'layer-1',
    'layer-1',
    'layer-2',
  ])
  editor.setActiveLayer('layer-default')
  expect(levelIdAt(0)).toBe('layer-default')
})
