'use client'

import { headerIcons } from '@marlox/product-shell/icons'
import { type Language, urlWithLanguage } from '@marlox/product-shell/language'
import { homeCopy } from '../../content/home-copy/index.ts'
import { LineIcon } from './line-icon.tsx'
import { useSiteLanguage } from './site-language.ts'
import { SiteLink } from './site-link.tsx'

/**
 * Russian has a brand word of its own; every other language shares the second one.
 */
export function brandWord(language: Language): string {
  return language === 'ru' ? 'Marlox' : 'Quenvar'
}

/** The suite's mark. */
export function BrandGlyph({ size, stroke = 1.6 }: { size: number; stroke?: number }) {
  return (
    <LineIcon size={size} stroke={stroke}>
      <path d={headerIcons.brand} />
    </LineIcon>
  )
}

/**
 * Two languages are at work here: `language` is that of the page and decides the word and the
 * label, while `chosen` is the visitor's and goes into the address only.
 */
export function Brand({ language = 'ru' }: { language?: Language }) {
  // Shown in two parts, the first three letters and a lighter rest: seven letters split into three
  // and four. The aria-label names the link as a whole.
  const word = brandWord(language)
  // A page that is Russian only must not change the visitor's language on the way home.
  const chosen = useSiteLanguage(language)
  return (
    <SiteLink className="qvr-brand" href={urlWithLanguage('/', chosen)} aria-label={homeCopy[language].home}>
      <span className="qvr-brand-mark">
        <BrandGlyph size={24} />
      </span>
      <span>
        {word.slice(0, 3)}
        <span className="qvr-brand-light">{word.slice(3)}</span>
      </span>
    </SiteLink>
  )
}
