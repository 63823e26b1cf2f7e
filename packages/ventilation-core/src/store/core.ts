import { freeze, Immer } from 'immer'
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

/** Changes the document, and with it the editor state in `also`, in one notification. */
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
}

const { produce } = new Immer({ autoFreeze: false })

function edited(project: ProjectFile, edit: Edit): ProjectFile {
  return produce(project, draft => {
    edit(draft)
    draft.updatedAt = new Date().toISOString()
  })
}

export function createStoreCore(
  get: () => EditorStore,
  setState: (change: Partial<EditorState>) => void,
  freezeDocuments: boolean,
): StoreCore {
  function set(change: Partial<EditorState>): void {
    if (freezeDocuments) freeze(change.project, true)
    setState(change)
  }

  const commitWithoutHistory: Commit = (edit, also) =>
    set({ project: edited(get().project, edit), saveState: 'unsaved', ...also })

  const commitViewEdit: Commit = (edit, also) =>
    commitWithoutHistory(edit, { ...pushHistory(get().history, withoutLoneLineStart(get())), ...also })

  const commitModelEdit: Commit = (edit, also) =>
    commitViewEdit(
      draft => {
        edit(draft)
        delete draft.result
        draft.clashes = []
      },
      { calculationRevision: get().calculationRevision + 1, ...also },
    )

  return { get, set, commitModelEdit, commitViewEdit, commitWithoutHistory }
}
