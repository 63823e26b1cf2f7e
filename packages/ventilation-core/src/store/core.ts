import { freeze, Immer } from 'immer'
import { agrees } from '../document/sharing.ts'
import type { ProjectFile } from '../document/types.ts'
import { pushHistory } from './history.ts'
import { withoutLoneLineStart } from './line-start.ts'
import type { EditorState } from './state.ts'
import type { EditorStore } from './types.ts'

/**
 * Writes one edit into a draft of the document. Search `get().project` beforehand and only write here: every
 * record that is read through the draft costs a proxy.
 */
export type Edit = (draft: ProjectFile) => void

/**
 * Changes the document, and with it the editor state in `also`, in one notification. An edit that leaves the document
 * as it was is none, and only `also` happens.
 */
type Commit = (edit: Edit, also?: Partial<EditorState>) => void

/** What the actions are made of. */
export interface StoreCore {
  get(): EditorStore
  set(change: Partial<EditorState>): void
  /** An undo step that outdates the calculation: its result and its clashes go. */
  commitModelEdit: Commit
  /** An undo step that the calculation does not depend on. */
  commitViewEdit: Commit
  /** No undo step, and the calculation stays. */
  commitWithoutHistory: Commit
  /** A revision that no document has had yet. */
  nextRevision(): number
}

const { produce } = new Immer({ autoFreeze: false })

export function createStoreCore(
  get: () => EditorStore,
  setState: (change: Partial<EditorState>) => void,
  freezeDocuments: boolean,
): StoreCore {
  let latestRevision = 0

  function set(change: Partial<EditorState>): void {
    if (freezeDocuments) freeze(change.project, true)
    setState(change)
  }

  function nextRevision(): number {
    latestRevision = Math.max(latestRevision, get().calculationRevision) + 1
    return latestRevision
  }

  const commitAs =
    (changeTo: (edited: ProjectFile) => Partial<EditorState>): Commit =>
    (edit, also = {}) => {
      const { project } = get()
      const edited = produce(project, draft => {
        edit(draft)
      })
      if (agrees(edited, project)) return set(also)
      const change = changeTo({ ...edited, updatedAt: new Date().toISOString() })
      set({ saveState: 'unsaved', notice: undefined, ...change, ...also })
    }

  const step = () => pushHistory(get().history, withoutLoneLineStart(get()))

  return {
    get,
    set,
    nextRevision,
    commitModelEdit: commitAs(({ result: _outdated, ...project }) => ({
      project: { ...project, clashes: [] },
      calculationRevision: nextRevision(),
      ...step(),
    })),
    commitViewEdit: commitAs(project => ({ project, ...step() })),
    commitWithoutHistory: commitAs(project => ({ project })),
  }
}
