import { createStore, type StoreApi } from 'zustand/vanilla'
import { createDefaultProject } from '../document/default-project.ts'
import { createStoreCore } from './core.ts'
import { createDocumentActions } from './document-actions.ts'
import { createLevelActions } from './level-actions.ts'
import { createNetworkActions } from './network-actions.ts'
import { createOpeningActions } from './opening-actions.ts'
import { createSectionPlaneActions } from './section-plane-actions.ts'
import { createSelectionActions } from './selection-actions.ts'
import { createSelectionEditActions } from './selection-edit-actions.ts'
import { initialState } from './state.ts'
import { createSystemActions } from './system-actions.ts'
import { createToolActions } from './tool-actions.ts'
import type { EditorStore } from './types.ts'
import { createUnderlayActions } from './underlay-actions.ts'
import { createWallActions } from './wall-actions.ts'

export type EditorStoreApi = StoreApi<EditorStore>

/**
 * A store that holds the default project. With `freezeDocuments` a write into a document throws where it
 * happens; that walks every new record, so it is for tests.
 */
export function createEditorStore({ freezeDocuments = false } = {}): EditorStoreApi {
  return createStore<EditorStore>((set, get) => {
    const core = createStoreCore(get, set, freezeDocuments)
    return {
      ...initialState(createDefaultProject()),
      ...createDocumentActions(core),
      ...createSelectionActions(core),
      ...createToolActions(core),
      ...createNetworkActions(core),
      ...createSelectionEditActions(core),
      ...createSystemActions(core),
      ...createLevelActions(core),
      ...createUnderlayActions(core),
      ...createSectionPlaneActions(core),
      ...createWallActions(core),
      ...createOpeningActions(core),
    }
  })
}
