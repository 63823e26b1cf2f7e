import {
  isSupportedLanguage,
  LANGUAGE_STORAGE_KEY,
  type Language,
  resolveLanguage,
  storedLanguage,
  urlWithLanguage,
} from '@marlox/product-shell/language'
import { writeStored } from '@marlox/ui'
import { currentLanguage, subscribeLanguage } from './current-language.ts'
import { switchLanguage } from './switch-language.ts'
import { translate } from './translate.ts'

/** A framing page of another origin gives no `frameElement`, and is left alone. */
function framingPage(): Window | undefined {
  return window.frameElement ? window.parent : undefined
}

/** The language of the page's address, else of the framing page's, else the stored one, else Russian. */
export function detectLanguage(): Language {
  const namesLanguage = isSupportedLanguage(new URLSearchParams(location.search).get('lang'))
  const page = namesLanguage ? window : (framingPage() ?? window)
  return resolveLanguage(page.location.search, storedLanguage(), undefined)
}

function writeAddressAndTitle(page: Window, language: Language, title: string): void {
  page.history.replaceState(page.history.state, '', urlWithLanguage(page.location.href, language))
  page.document.title = title
}

function showLanguageInPage(): void {
  const language = currentLanguage()
  const title = translate('Калькулятор линейного раскроя — Quenvar')
  const description = translate(
    'Калькулятор линейного раскроя досок, бруса, труб, профиля и арматуры: оптимизация раскроя, групповой ввод из Excel и OpenOffice, импорт CSV/TXT.',
  )
  writeStored(LANGUAGE_STORAGE_KEY, language)
  writeAddressAndTitle(window, language, title)
  document.documentElement.lang = language
  document.querySelector('meta[name=description]')?.setAttribute('content', description)
  try {
    const portal = framingPage()
    if (portal) writeAddressAndTitle(portal, language, title)
    window.frameElement?.setAttribute('title', title)
  } catch {
    // The calculator speaks its language whatever the page around it allows.
  }
}

function follow(language: Language): void {
  // Nobody asked here, so nobody is told: the language stays as it is.
  switchLanguage(language).catch(() => {})
}

function followHistory(): void {
  follow(resolveLanguage(location.search, currentLanguage(), undefined))
}

function followOtherPages({ key, newValue }: StorageEvent): void {
  if (key === LANGUAGE_STORAGE_KEY && isSupportedLanguage(newValue)) follow(newValue)
}

/** Switches to the start language, and from then on follows the history, the portal and other tabs. */
export async function initLanguage(): Promise<void> {
  // As the first subscriber, the page is up to date before any view hears of a change.
  subscribeLanguage(showLanguageInPage)
  await switchLanguage(detectLanguage())
  window.addEventListener('popstate', followHistory)
  window.addEventListener('storage', followOtherPages)
}
