import { createContext } from 'react'

/** What the controls need to know of the page's language. */
interface UiLocale {
  /** Language tag; it decides between decimal comma and point. */
  tag: string
  /** Name of the button that closes a dialog or a notice. */
  close: string
  /** Stands before the caption in the name of a help mark. */
  help: string
}

export const HOME_LOCALE: UiLocale = { tag: 'ru-RU', close: 'Закрыть', help: 'Подсказка' }

/** A page that speaks other languages than the suite's own puts its controls inside this. */
export const LocaleContext = createContext(HOME_LOCALE)
