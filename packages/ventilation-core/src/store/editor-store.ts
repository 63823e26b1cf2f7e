import { createStore, type StoreApi } from 'zustand/vanilla'
import { createDefaultProject } from '../document/default-project.ts'
import { createDocumentActions } from './actions/document-actions.ts'
import { createLevelActions } from './actions/level-actions.ts'
import { createNetworkActions } from './actions/network-actions.ts'
import { createOpeningActions } from './actions/opening-actions.ts'
import { createSectionPlaneActions } from './actions/section-plane-actions.ts'
import { createSelectionActions } from './actions/selection-actions.ts'
import { createSelectionEditActions } from './actions/selection-edit-actions.ts'
import { createSystemActions } from './actions/system-actions.ts'
import { createToolActions } from './actions/tool-actions.ts'
import { createUnderlayActions } from './actions/underlay-actions.ts'
import { createWallActions } from './actions/wall-actions.ts'
import { createStoreCore } from './core.ts'
import { initialState } from './state.ts'
import type { EditorStore } from './types.ts'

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
