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
