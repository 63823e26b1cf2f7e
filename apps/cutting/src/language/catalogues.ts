import type { Language } from '@marlox/product-shell/language'
import { loadOnce } from '../controls/load-once.ts'
import { LOAD_FAILURE_TEXTS } from './load-failure-texts.ts'
import english from './messages.en.json' with { type: 'json' }

/**
 * A Russian interface text that has a translation. `{0}`, `{1}`, … stand for its values, and
 * `{0|доска|доски|досок}` for the form of a word that the value asks for.
 */
export type MessageKey = keyof typeof english

type MessageCatalogue = ReadonlyMap<string, string>

/** Where a finished message fits two keys, the earlier one counts. */
export const MESSAGE_KEYS = Object.keys(english)

const loaded = new Map<Language, MessageCatalogue>([['en', new Map(Object.entries(english))]])

/** Fetched as data, not imported: a browser may remember a failed import for the life of the page. */
function catalogueLoader(language: Language, address: URL): () => Promise<void> {
  return loadOnce(async () => {
    const response = await fetch(address)
    if (!response.ok) throw new Error(LOAD_FAILURE_TEXTS.ru.error)
    loaded.set(language, new Map(Object.entries<string>(await response.json())))
  })
}

const LOADERS: Partial<Record<Language, () => Promise<void>>> = {
  de: catalogueLoader('de', new URL('./messages.de.json', import.meta.url)),
  es: catalogueLoader('es', new URL('./messages.es.json', import.meta.url)),
  fr: catalogueLoader('fr', new URL('./messages.fr.json', import.meta.url)),
}

export async function loadCatalogue(language: Language): Promise<void> {
  await LOADERS[language]?.()
}

/** Russian has none: the keys are its texts. */
export function catalogueOf(language: Language): MessageCatalogue | undefined {
  return loaded.get(language)
}
