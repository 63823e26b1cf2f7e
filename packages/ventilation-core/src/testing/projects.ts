import { createDefaultProject, DEFAULT_DUCT, DEFAULT_SCENARIO } from '../document/default-project.ts'
import type {
  CalculationScenario,
  DuctSegment,
  NetworkNode,
  ProjectFile,
  Underlay,
} from '../document/types.ts'
import type { Point3 } from '../point.ts'
import { createEditorStore } from '../store/editor-store.ts'
import type { EditorStore } from '../store/types.ts'

/** A point at the height of the default project's ducts, unless another is given. */
export function at(x: number, y: number, z = 3): Point3 {
  return { x, y, z }
}

export function node(id: string, position: Point3, more?: Partial<NetworkNode>): NetworkNode {
  return { id, systemId: 'sys-p1', position, kind: 'junction', ...more }
}

/** The duct "a-b" runs from node "a" to node "b". */
export function duct(id: string, more?: Partial<DuctSegment>): DuctSegment {
  const [startNodeId = '', endNodeId = ''] = id.split('-')
  return { id, systemId: 'sys-p1', startNodeId, endNodeId, ...DEFAULT_DUCT, ...more }
}

export function underlay(id: string, more?: Partial<Underlay>): Underlay {
  return {
    id,
    name: 'план.png',
    mimeType: 'image/png',
    dataUrl: 'data:image/png;base64,AAAA',
    floorId: 'layer-default',
    position: at(0, 0, 0),
    positionAnchor: 'lower-left',
    rotationDeg: 0,
    widthM: 10,
    heightM: 7,
    opacity: 0.45,
    locked: false,
    ...more,
  }
}

export function projectWith(
  fields: Partial<ProjectFile>,
  scenario?: Partial<CalculationScenario>,
): ProjectFile {
  return { ...createDefaultProject(), scenarios: [{ ...DEFAULT_SCENARIO, ...scenario }], ...fields }
}

/** What a saved file gives back. */
export function throughJson<T>(value: T): T {
  return JSON.parse(JSON.stringify(value))
}

/** A store with frozen documents, whose every field always reads as it is now. */
export function openEditor(fields?: Partial<ProjectFile>): EditorStore {
  const store = createEditorStore({ freezeDocuments: true })
  if (fields) store.getState().setProject(projectWith(fields))
  return new Proxy(store.getState(), { get: (_, key) => store.getState()[key as keyof EditorStore] })
}

export function drawLine(editor: EditorStore, ...points: Point3[]): void {
  for (const point of points) editor.addLinePoint(point)
  editor.finishLine()
}

/** Draws walls on the active level and leaves them as a sketch. Answers their ids. */
export function sketchWalls(editor: EditorStore, ...points: Point3[]): string[] {
  const before = editor.project.building?.walls.length ?? 0
  editor.enterWallSketch()
  for (const point of points) editor.addWallPoint(point)
  editor.finishWall()
  return editor.project.building!.walls.slice(before).map(wall => wall.id)
}

export function addWindow(editor: EditorStore, id: string, wallId: string, startOffsetM: number): void {
  const size = { sillHeightM: 0.9, widthMm: 1200, heightMm: 1500 }
  const answer = editor.addWallOpening({ id, kind: 'window', wallId, startOffsetM, ...size })
  if (!answer.ok) throw new Error(answer.message)
}
