import { createDefaultProject, createEditorStore, type ProjectFile } from '@marlox/ventilation-core'
import { at } from './desk.ts'

type PlanPoint = [x: number, y: number]

/** The default project with its network brought down to the active level, or to another height. */
export function networkAt(z = 0, project = createDefaultProject()): ProjectFile {
  return { ...project, nodes: project.nodes.map(node => ({ ...node, position: { ...node.position, z } })) }
}

export function emptyProject(): ProjectFile {
  return { ...createDefaultProject(), nodes: [], segments: [], fanSlots: [] }
}

/** Walls of 250 mm, still a sketch, along each chain of points. */
export function sketchOf(...chains: PlanPoint[][]): ProjectFile {
  const store = createEditorStore()
  const { setProject, enterWallSketch, addWallPoint, finishWall } = store.getState()
  setProject(emptyProject())
  enterWallSketch()
  for (const chain of chains) {
    for (const [x, y] of chain) addWallPoint(at(x, y))
    finishWall()
  }
  return store.getState().project
}

export function cutAt(
  project: ProjectFile,
  { bottomM, topM }: { bottomM?: number; topM?: number },
): ProjectFile {
  const plane = (elevationM: number | undefined, idleM: number) =>
    ({ elevationM: elevationM ?? idleM, mode: elevationM === undefined ? 'off' : 'clipped' }) as const
  return { ...project, sectionPlanes: { bottom: plane(bottomM, -10), top: plane(topM, 10) } }
}
