'use client'

import { getProducts, labelFor } from '@marlox/product-shell/catalogue'
import {
  LANGUAGE_NAMES,
  type Language,
  SUPPORTED_LANGUAGES,
  urlWithLanguage,
} from '@marlox/product-shell/language'
import { homeCopy } from '../../content/home-copy/index.ts'
import { Brand } from './brand.tsx'
import { HeaderMenu, HeaderMenuLink } from './header-menu.tsx'
import { useSiteLanguage } from './site-language.ts'
import { SiteLink } from './site-link.tsx'

/**
 * The types demand every label in every language, so a new language or link does not compile until
 * its texts are here.
 */
const HEADER_LINK_LABELS: Record<Language, Record<'news' | 'download' | 'pricing' | 'access', string>> = {
  ru: { news: 'Новости', download: 'Скачать', pricing: 'Цены', access: 'Настройка доступа' },
  en: { news: 'News', download: 'Download', pricing: 'Pricing', access: 'Access settings' },
  de: { news: 'Neuigkeiten', download: 'Download', pricing: 'Preise', access: 'Zugriffseinstellungen' },
  es: { news: 'Noticias', download: 'Descargar', pricing: 'Precios', access: 'Configuración de acceso' },
  fr: { news: 'Actualités', download: 'Télécharger', pricing: 'Tarifs', access: 'Paramètres d’accès' },
}

/**
 * The three flags are independent and default to false, so a page that sets none of them has no
 * link marked as current.
 */
interface HeaderProps {
  /** The language of the page; in the window the header follows the site's current language. */
  language?: Language
  newsActive?: boolean
  downloadActive?: boolean
  pricingActive?: boolean
}

/**
 * Draws the links and menus in one language and passes it down to them. Links get the language in
 * their address while being drawn, so they are right even before a click rewrites them.
 */
export function Header({
  language: pageLanguage = 'ru',
  newsActive = false,
  downloadActive = false,
  pricingActive = false,
}: HeaderProps) {
  // The page's language is only the fallback: with `lang=fr` in the address, a Russian page gets a
  // French header. The server's drawing and the first one in the browser use the fallback.
  const language = useSiteLanguage(pageLanguage)
  const labels = HEADER_LINK_LABELS[language]
  // Each id serves as path, key and label name at once: `news` leads to `/news` and reads
  // `labels.news`. `as const` keeps the ids literal, without which the label look-up would not
  // pass the type check.
  const pages = [
    { id: 'news', active: newsActive },
    { id: 'download', active: downloadActive },
    { id: 'pricing', active: pricingActive },
  ] as const
  return (
    <header className="qvr-header" lang={language}>
      <div className="qvr-header-top qvr-container">
        <Brand language={language} />
        <span className="qvr-brand-caption">{homeCopy[language].brandCaption}</span>
        <div className="qvr-header-actions">
          <a className="qvr-header-link" href={urlWithLanguage('/access', language)}>
            {labels.access}
          </a>
          {pages.map(({ id, active }) => (
            <SiteLink
              key={id}
              className="qvr-header-link"
              href={urlWithLanguage(`/${id}`, language)}
              aria-current={active ? 'page' : undefined}
            >
              {labels[id]}
            </SiteLink>
          ))}
          <CalculatorsMenu language={language} />
          <LanguageMenu initialLanguage={language} />
        </div>
      </div>
    </header>
  )
}

/**
 * Lists the products in the order of the catalogue. Their paths get the language added, as in
 * `/calculators/Underfloor_heating/?lang=en`.
 */
function CalculatorsMenu({ language = 'ru' }: { language?: Language }) {
  return (
    <HeaderMenu label={homeCopy[language].tools}>
      {getProducts().map(product => (
        <HeaderMenuLink key={product.id} href={urlWithLanguage(product.path, language)}>
          {labelFor(product, language)}
        </HeaderMenuLink>
      ))}
    </HeaderMenu>
  )
}

/**
 * Offers each language under its own name, so that visitors find theirs whatever the page speaks.
 * The button shows just the current name, and its accessible label adds what it is for: "Interface
 * language: English".
 */
function LanguageMenu({ initialLanguage = 'ru' }: { initialLanguage?: Language }) {
  const language = useSiteLanguage(initialLanguage)
  const name = LANGUAGE_NAMES[language]
  return (
    <HeaderMenu label={name} ariaLabel={`${homeCopy[language].language}: ${name}`}>
      {SUPPORTED_LANGUAGES.map(code => (
        <HeaderMenuLink
          key={code}
          href={`?lang=${code}`}
          lang={code}
          hrefLang={code}
          aria-current={code === language ? 'true' : undefined}
          onClick={event => {
            // The address is built at the click, because query and fragment may have changed since
            // the menu was drawn. From `/pricing?x=1&lang=en#top`, German leads to
            // `/pricing?x=1&lang=de#top`, while the drawn `?lang=de` alone would drop `x=1` and
            // `#top`. The browser follows the link after this handler, so the new address is the
            // one that counts.
            event.currentTarget.href = urlWithLanguage(location.href, code)
          }}
        >
          {LANGUAGE_NAMES[code]}
        </HeaderMenuLink>
      ))}
    </HeaderMenu>
  )
}
