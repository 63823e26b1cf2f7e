import {
  byId,
  type CalculationResult,
  calculateProject,
  closestPointOnSegment,
  type EditorStore,
  type EditorTool,
  loadProject,
  type Point3,
  type ProjectFile,
  segmentEnds,
} from '@marlox/ventilation-core'
import { createScenePrimitives } from './scene/primitives/network-primitives.ts'
import type { ShortcutAction } from './shell/keys/shortcuts.ts'
import type { toolIcons } from './tool-icons.ts'

type CommitActions = Pick<EditorStore, 'addLinePoint' | 'addTerminal' | 'addSource' | 'addComponent'>

interface CommitRequest {
  document: ProjectFile
  point: Point3
  /** What was picked under the pointer. */
  objectId?: string
  objectType?: 'segment'
  actions: CommitActions
}

interface ToolDefinition {
  id: EditorTool
  label: string
  shortcut: ShortcutAction
  cursor: 'select' | 'move' | 'line' | 'point' | 'measure' | 'element'
  placement: 'free' | 'line' | 'point' | 'on-object'
  icon: keyof typeof toolIcons
  panelId?: 'terminal-kind' | 'component-picker'
  /** Applies a picked point, and tells whether it did. */
  onCommit?: (request: CommitRequest) => boolean
}

/** What a design discipline contributes to the studio. */
interface DisciplineDescriptor {
  id: string
  title: string
  storageKey: string
  document: {
    normalize: (project: ProjectFile) => ProjectFile
    serialize: (project: ProjectFile) => unknown
    deserialize: (stored: unknown) => ProjectFile
  }
  tools: ToolDefinition[]
  createScenePrimitives: typeof createScenePrimitives
  buildingObjectReadiness?: (project: ProjectFile, objectId: string) => 'ready' | 'not-applicable'
  properties: {
    objectTypes: string[]
    label: (project: ProjectFile, objectId: string) => string | undefined
  }[]
  calculation: {
    title: string
    run: (project: ProjectFile) => CalculationResult
    hasResult: (project: ProjectFile) => boolean
  }
}

const ventilationTools: ToolDefinition[] = [
  { id: 'select', label: 'Выбор', shortcut: 'select', cursor: 'select', placement: 'free', icon: 'select' },
  { id: 'move', label: 'Двигать', shortcut: 'move', cursor: 'move', placement: 'free', icon: 'move' },
  {
    id: 'line',
    label: 'Воздуховод',
    shortcut: 'line',
    cursor: 'line',
    placement: 'line',
    icon: 'line',
    onCommit: commitWith('addLinePoint'),
  },
  {
    id: 'point',
    label: 'Точка вентиляции',
    shortcut: 'point',
    cursor: 'point',
    placement: 'point',
    icon: 'point',
    panelId: 'terminal-kind',
    onCommit: commitWith('addTerminal'),
  },
  {
    id: 'source',
    label: 'Источник',
    shortcut: 'source',
    cursor: 'point',
    placement: 'point',
    icon: 'source',
    onCommit: commitWith('addSource'),
  },
  {
    id: 'measure',
    label: 'Рулетка',
    shortcut: 'measure',
    cursor: 'measure',
    placement: 'line',
    icon: 'measure',
  },
  {
    id: 'component',
    label: 'Врезной элемент',
    shortcut: 'component',
    cursor: 'element',
    placement: 'on-object',
    icon: 'component',
    panelId: 'component-picker',
    onCommit: commitComponent,
  },
]

export const ventilationDiscipline: DisciplineDescriptor = {
  id: 'ventilation',
  title: 'LUFTARO',
  storageKey: 'luftaro',
  document: {
    normalize: loadProject,
    serialize: project => project,
    deserialize: stored => stored as ProjectFile,
  },
  tools: ventilationTools,
  createScenePrimitives,
  buildingObjectReadiness: ({ building }, id) =>
    byId(building?.walls).has(id) || byId(building?.openings).has(id) ? 'ready' : 'not-applicable',
  properties: [
    { objectTypes: ['segment', 'node', 'component', 'wall', 'window', 'opening'], label: objectLabel },
  ],
  calculation: {
    title: 'Расчёт вентиляционной сети',
    run: calculateProject,
    hasResult: project => project.result !== undefined,
  },
}

interface ToolPoint extends CommitActions {
  tool: EditorTool
  project: ProjectFile
  point: Point3
  segmentId?: string
}

/** Hands a snapped point to the tool, and tells whether the tool took it. */
export function commitToolPoint({ tool, project, point, segmentId, ...actions }: ToolPoint): boolean {
  const onCommit = ventilationTools.find(({ id }) => id === tool)?.onCommit
  const objectType = segmentId === undefined ? undefined : 'segment'
  return onCommit?.({ document: project, point, objectId: segmentId, objectType, actions }) ?? false
}

function commitWith(action: 'addLinePoint' | 'addTerminal' | 'addSource') {
  return ({ point, actions }: CommitRequest) => {
    actions[action](point)
    return true
  }
}

function commitComponent({ document, point, objectId = '', actions }: CommitRequest): boolean {
  const segment = byId(document.segments).get(objectId)
  const ends = segment && segmentEnds(document, segment)
  if (!ends) return false
  const nearest = closestPointOnSegment(point, ends.start, ends.end)
  actions.addComponent(objectId, nearest.point, nearest.ratio)
  return true
}

function objectLabel({ building, segments, nodes, inlineComponents }: ProjectFile, id: string) {
  if (byId(building?.walls).has(id)) return 'Стена'
  const opening = byId(building?.openings).get(id)
  if (opening) return opening.kind === 'window' ? 'Окно' : 'Проём'
  if (byId(segments).has(id)) return id
  return (byId(nodes).get(id) ?? byId(inlineComponents).get(id))?.name
}
