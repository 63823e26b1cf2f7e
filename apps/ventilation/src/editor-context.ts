import type { EditorStore } from '@marlox/ventilation-core'
import { createContext, use } from 'react'
import { type StoreApi, useStore } from 'zustand'

export const EditorContext = createContext<StoreApi<EditorStore> | undefined>(undefined)

/** The store itself, for handlers: they read `getState()` when they run and cause no render. */
export function useEditorStore(): StoreApi<EditorStore> {
  return use(EditorContext)!
}

/** The hover changes the store on every frame, so a view selects no more than it shows. */
export function useEditor<Value>(selector: (state: EditorStore) => Value): Value {
  return useStore(useEditorStore(), selector)
}
