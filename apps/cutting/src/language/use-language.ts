import type { Language } from '@marlox/product-shell/language'
import { useSyncExternalStore } from 'react'
import { currentLanguage, subscribeLanguage } from './current-language.ts'

/** Renders the view again when the language changes. The root needs it, and so does every memoised view. */
export function useLanguage(): Language {
  return useSyncExternalStore(subscribeLanguage, currentLanguage)
}
