'use client'

import type { Language } from '@marlox/product-shell/language'
import { useSiteLanguage } from '../components/site/site-language.ts'

/**
 * Typed as a Record over Language, so a language added to that type does not compile until its two
 * sentences stand here.
 */
const TEXTS: Record<Language, { failure: string; reload: string }> = {
  ru: {
    failure: 'Страница остановилась из-за ошибки. Сохранённые данные не пострадали.',
    reload: 'Перезагрузить страницу',
  },
  en: {
    failure: 'The page has stopped because of an error. Your saved data are safe.',
    reload: 'Reload the page',
  },
  de: {
    failure: 'Die Seite wurde durch einen Fehler angehalten. Ihre gespeicherten Daten sind unversehrt.',
    reload: 'Seite neu laden',
  },
  es: {
    failure: 'La página se ha detenido por un error. Sus datos guardados están a salvo.',
    reload: 'Recargar la página',
  },
  fr: {
    failure: 'La page s’est arrêtée à cause d’une erreur. Vos données enregistrées sont intactes.',
    reload: 'Recharger la page',
  },
}

/** Stands in place of a page that could not be drawn. It has no header, which may be what failed. */
export default function PageFailure() {
  // The language comes from the hook, not from the page that failed. If the address has changed to
  // ?lang=fr and the redraw fails, the sentence is therefore French. The button loads the whole
  // document anew instead of drawing the failed part again, so whatever was held only in memory is
  // gone.
  const language = useSiteLanguage()
  const { failure, reload } = TEXTS[language]
  return (
    <div className="qvr-site" lang={language}>
      <main role="alert" className="qvr-container qvr-development">
        <h1>{failure}</h1>
        <button type="button" className="qvr-button qvr-button-accent" onClick={() => location.reload()}>
          {reload}
        </button>
      </main>
    </div>
  )
}
