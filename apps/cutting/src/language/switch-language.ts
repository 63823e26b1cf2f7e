import type { Language } from '@marlox/product-shell/language'
import { loadCatalogue } from './catalogues.ts'
import { applyLanguage } from './current-language.ts'

let latestRequest = 0

/** Only the latest request takes effect. Fails, and changes nothing, when the catalogue cannot be loaded. */
export async function switchLanguage(language: Language): Promise<void> {
  const request = ++latestRequest
  await loadCatalogue(language)
  if (request === latestRequest) applyLanguage(language)
}
