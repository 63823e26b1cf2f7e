'use client'

import {
  isSupportedLanguage,
  LANGUAGE_CHANGE_EVENT,
  type Language,
  storedLanguage,
} from '@marlox/product-shell/language'
import { useSyncExternalStore } from 'react'

/** The current site language: that of the address, else the stored one, else the language of the page. */
export function useSiteLanguage(initialLanguage: Language = 'ru'): Language {
  // The last function serves the server and the first drawing in the browser, where both must
  // agree; the address and the store are read afterwards.
  return useSyncExternalStore(
    subscribe,
    () => currentLanguage(initialLanguage),
    () => initialLanguage,
  )
}

function currentLanguage(initialLanguage: Language): Language {
  const asked = new URLSearchParams(location.search).get('lang')
  // An unsupported `lang` is passed over as if absent, and so is an unsupported stored value.
  if (isSupportedLanguage(asked)) return asked
  const stored = storedLanguage()
  return isSupportedLanguage(stored) ? stored : initialLanguage
}

/**
 * Back and forward can change `lang` without a language event, hence `popstate`. Being outside the
 * hook, this function stays the same between drawings, so React does not subscribe anew each time.
 */
function subscribe(changed: () => void): () => void {
  window.addEventListener(LANGUAGE_CHANGE_EVENT, changed)
  window.addEventListener('popstate', changed)
  return () => {
    window.removeEventListener(LANGUAGE_CHANGE_EVENT, changed)
    window.removeEventListener('popstate', changed)
  }
}
