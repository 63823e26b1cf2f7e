export const SUPPORTED_LANGUAGES = ['de', 'en', 'es', 'fr', 'ru'] as const

export type Language = (typeof SUPPORTED_LANGUAGES)[number]

/** The own name of each language. */
export const LANGUAGE_NAMES: Record<Language, string> = {
  ru: 'Русский',
  en: 'English',
  de: 'Deutsch',
  es: 'Español',
  fr: 'Français',
}

export const LANGUAGE_STORAGE_KEY = 'quenvar-language'

/** Fired on the window each time a language is applied. */
export const LANGUAGE_CHANGE_EVENT = 'quenvar-language-change'

const COUNTRIES: Record<Language, string> = {
  ru: 'RU BY KZ KG',
  de: 'DE AT LI',
  fr: 'FR MC',
  es: 'ES AR BO CL CO CR CU DO EC GQ GT HN MX NI PA PE PR PY SV UY VE',
  en: 'AU CA GB IE NZ US',
}

const COUNTRY_LANGUAGES: ReadonlyMap<string, Language> = new Map(
  SUPPORTED_LANGUAGES.flatMap(language =>
    COUNTRIES[language].split(' ').map(country => [country, language] as const),
  ),
)

/** The answer of `/api/locale`: two upper-case letters, or null for a request without a usable country. */
export interface LocaleReply {
  country: string | null
}

/** Only there to read relative addresses; it never reaches a result. */
const BASE_ORIGIN = 'http://portal.invalid'

export function isSupportedLanguage(value: unknown): value is Language {
  return SUPPORTED_LANGUAGES.includes(value as Language)
}

/** The upper-case form of a text of exactly two ASCII letters. */
export function countryCode(text: unknown): string | null {
  return typeof text === 'string' && /^[A-Za-z]{2}$/.test(text) ? text.toUpperCase() : null
}

export function languageForCountry(country: unknown): Language | undefined {
  return COUNTRY_LANGUAGES.get(countryCode(country) ?? '')
}

/** The first of the browser's preferred languages that the site speaks. */
export function browserLanguage(tags: readonly string[] | undefined): Language | undefined {
  return tags?.map(tag => tag.toLowerCase().split('-')[0]).find(isSupportedLanguage)
}

export function resolveLanguage(
  query: string,
  stored: string | null,
  tags: readonly string[] | undefined,
): Language {
  const asked = new URLSearchParams(query).get('lang')
  if (isSupportedLanguage(asked)) return asked
  if (isSupportedLanguage(stored)) return stored
  return browserLanguage(tags) ?? 'ru'
}

/** The address with its language set; an address without http or https keeps only path, query and fragment. */
export function urlWithLanguage(address: string, language: Language): string {
  const url = new URL(address, BASE_ORIGIN)
  url.searchParams.set('lang', language)
  return /^https?:\/\//.test(address) ? url.href : url.pathname + url.search + url.hash
}

/** The stored choice; a page storage that can't be read counts as none. */
export function storedLanguage(): string | null {
  try {
    return localStorage.getItem(LANGUAGE_STORAGE_KEY)
  } catch {
    return null
  }
}

export function applySiteLanguage(language: Language): void {
  try {
    localStorage.setItem(LANGUAGE_STORAGE_KEY, language)
  } catch {
    // Without page storage the language holds for this page only.
  }
  document.documentElement.lang = language
  window.dispatchEvent(new Event(LANGUAGE_CHANGE_EVENT))
}
