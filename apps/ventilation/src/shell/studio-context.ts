import { createContext, use } from 'react'
import { useStore } from 'zustand'
import { type ShortcutAction, shortcutKeyLabel } from './keys/shortcuts.ts'
import type { ScreenState, Studio } from './studio.ts'

export const StudioContext = createContext<Studio | undefined>(undefined)

export function useStudio(): Studio {
  return use(StudioContext)!
}

export function useScreen<Value>(selector: (state: ScreenState) => Value): Value {
  return useStore(useStudio().screen, selector)
}

export function useShortcutLabel(action: ShortcutAction): string {
  return useScreen(({ shortcuts }) => shortcutKeyLabel(shortcuts[action]))
}
