import { wallPresentationOf } from '../building/model.ts'
import { findLevel } from '../document/levels.ts'
import { agrees, replaceSome } from '../document/sharing.ts'
import { findSystem } from '../document/systems.ts'
import type { ProjectFile } from '../document/types.ts'

const HISTORY_LIMIT = 50

/** Documents are immutable, so a step of the history is only a reference to one. */
interface History {
  history: ProjectFile[]
  future: ProjectFile[]
}

/** The document with its history, as they are at one time. */
export interface Moment extends History {
  project: ProjectFile
}

export function pushHistory(history: ProjectFile[], snapshot: ProjectFile): History {
  return { history: [...history, snapshot].slice(-HISTORY_LIMIT), future: [] }
}

export function undoHistory(
  history: ProjectFile[],
  future: ProjectFile[],
  current: ProjectFile,
): Moment | undefined {
  const project = history.at(-1)
  if (!project) return undefined
  return { project, history: history.slice(0, -1), future: [current, ...future].slice(0, HISTORY_LIMIT) }
}

export function redoHistory(
  history: ProjectFile[],
  future: ProjectFile[],
  current: ProjectFile,
): Moment | undefined {
  const [project, ...later] = future
  if (!project) return undefined
  return { project, history: [...history, current].slice(-HISTORY_LIMIT), future: later }
}

/**
 * A document of the history as one goes on in it. Its name, and the level and the system on which one works, are no
 * steps, so none changes them, unless it brings or removes them. Sketched walls are seen on their own level only.
 */
export function goingOnIn(past: ProjectFile, now: ProjectFile): ProjectFile {
  const isSketch = [past, now].some(({ building }) => wallPresentationOf(building) === 'sketch')
  const keepsLevel = !isSketch && findLevel(past, now.activeFloorId) && findLevel(now, past.activeFloorId)
  const keepsSystem = findSystem(past, now.activeSystemId) && findSystem(now, past.activeSystemId)
  const { activeFloorId } = keepsLevel ? now : past
  const { activeSystemId } = keepsSystem ? now : past
  const systems = replaceSome(past.systems, system =>
    system.id === activeSystemId && system.objectsVisible === false
      ? { ...system, objectsVisible: true }
      : system,
  )
  const project = { ...past, name: now.name, activeFloorId, activeSystemId, systems }
  if (now.levelChosen) project.levelChosen = true
  return agrees(project, past) ? past : project
}
