import type { Language } from './current-language.ts'
import english from './messages.en.json' with { type: 'json' }

/** A Russian interface text that has a translation. `{0}`, `{1}`, … stand for its values. */
export type MessageKey = keyof typeof english

export type MessageCatalogue = ReadonlyMap<string, string>

/** Where a finished message fits two keys, the earlier one counts. */
export const MESSAGE_KEYS = Object.keys(english)

const loaded = new Map<Language, MessageCatalogue>([['en', new Map(Object.entries(english))]])

/** Russian has none: the keys are its texts. */
export function catalogueOf(language: Language): MessageCatalogue | undefined {
  return loaded.get(language)
}
