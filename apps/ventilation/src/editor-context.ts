import type { EditorStore, EditorStoreApi } from '@marlox/ventilation-core'
import { createContext, use } from 'react'
import { useStore } from 'zustand'

export const EditorContext = createContext<EditorStoreApi | undefined>(undefined)

/** The store itself, for handlers: they read `getState()` when they run and cause no render. */
export function useEditorStore(): EditorStoreApi {
  return use(EditorContext)!
}

/** The hover changes the store on every frame, so a view selects no more than it shows. */
export function useEditor<Value>(selector: (state: EditorStore) => Value): Value {
  return useStore(useEditorStore(), selector)
}
