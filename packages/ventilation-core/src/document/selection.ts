import { wallPresentationOf } from '../building/model.ts'
import { byId } from './lookup.ts'
import type { ProjectFile, SelectionCategory, SelectionGroup } from './types.ts'

export const selectionCategories: readonly SelectionCategory[] = [
  { id: 'ducts', label: 'Воздуховоды' },
  { id: 'walls', label: 'Стены' },
  { id: 'windows', label: 'Окна' },
  { id: 'openings', label: 'Проёмы' },
  { id: 'terminals', label: 'Терминалы' },
  { id: 'sources', label: 'Источники' },
  { id: 'junctions', label: 'Соединительные узлы' },
  { id: 'components', label: 'Оборудование' },
]

export function selectionCategoryOf(project: ProjectFile, id: string): SelectionGroup | undefined {
  if (byId(project.building?.walls).has(id)) return 'walls'
  const opening = byId(project.building?.openings).get(id)
  if (opening) return opening.kind === 'window' ? 'windows' : 'openings'
  if (byId(project.segments).has(id)) return 'ducts'
  if (byId(project.inlineComponents).has(id)) return 'components'
  const node = byId(project.nodes).get(id)
  if (!node) return undefined
  if (node.kind === 'source') return 'sources'
  return node.kind === 'junction' ? 'junctions' : 'terminals'
}

export function filterByCategory(
  project: ProjectFile,
  ids: readonly string[],
  group: SelectionGroup,
): string[] {
  return ids.filter(id => selectionCategoryOf(project, id) === group)
}

export function retainSelectionGroup(
  project: ProjectFile,
  ids: readonly string[],
  group: SelectionGroup | undefined,
): SelectionGroup | undefined {
  return group && filterByCategory(project, ids, group).length > 0 ? group : undefined
}

/** Of the network only the active system can be selected. */
export function selectableIds(project: ProjectFile): string[] {
  const { nodes, segments, inlineComponents, underlays, building, activeSystemId } = project
  const ids: string[] = []
  for (const records of [nodes, segments, inlineComponents]) {
    for (const { id, systemId } of records) if (systemId === activeSystemId) ids.push(id)
  }
  for (const records of [underlays, building?.walls ?? [], building?.openings ?? []]) {
    for (const { id } of records) ids.push(id)
  }
  return ids
}

/** The selectable ones of `ids`. A sketch that is not being edited is selected as a whole. */
export function filterSelection(
  project: ProjectFile,
  ids: readonly string[],
  wallSketchEditing = true,
): string[] {
  const wanted = new Set(ids)
  const selectable = new Set(selectableIds(project).filter(id => wanted.has(id)))
  const kept = [...wanted].filter(id => selectable.has(id))
  const { building, activeFloorId } = project
  if (wallSketchEditing || !building || wallPresentationOf(building) !== 'sketch') return kept

  const outline = new Set(
    building.walls.filter(wall => wall.baseLevelId === activeFloorId).map(wall => wall.id),
  )
  const others = kept.filter(id => !outline.has(id))
  return others.length === kept.length ? kept : [...others, ...outline]
}
