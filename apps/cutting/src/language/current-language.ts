import type { Language } from '@marlox/product-shell/language'

const LANGUAGE_LOCALES: Record<Language, string> = {
  de: 'de-DE',
  en: 'en-GB',
  es: 'es-ES',
  fr: 'fr-FR',
  ru: 'ru-RU',
}

let current: Language = 'ru'
const subscribers = new Set<() => void>()

export function currentLanguage(): Language {
  return current
}

/** The locale of every number and date that is shown. */
export function currentLocale(): string {
  return LANGUAGE_LOCALES[current]
}

export function subscribeLanguage(subscriber: () => void): () => void {
  subscribers.add(subscriber)
  return () => subscribers.delete(subscriber)
}

/** Its catalogue must be loaded: `switchLanguage` sees to that. */
export function applyLanguage(language: Language): void {
  current = language
  for (const subscriber of [...subscribers]) subscriber()
}
