'use client'

import { homeCopy } from './home-copy/index.ts'
import { type Language, urlWithLanguage } from './language.ts'
import { LineIcon } from './line-icon.tsx'
import { SiteLink } from './site-link.tsx'

/**
 * Russian pages carry a different word from the others, so take the word from here instead of
 * writing it out.
 */
export function brandWord(language: Language): string {
  return language === 'ru' ? 'Marlox' : 'Quenvar'
}

/** Two storeys in one outline, drawn with a single line. */
export function BrandGlyph({ size, stroke = 1.6 }: { size: number; stroke?: number }) {
  return (
    <LineIcon size={size} stroke={stroke}>
      <path d="M4 20V9.5L12 4l8 5.5V20M4 20l8-7 8 7M12 4v9" />
    </LineIcon>
  )
}

/**
 * Without a language both the word and the link are the Russian ones.
 */
export function Brand({ language = 'ru' }: { language?: Language }) {
  // The word is split after its third letter for styling, as in "Que" and "nvar". The link's
  // aria-label gives it a name that doesn't depend on this split.
  const word = brandWord(language)
  return (
    <SiteLink
      className="qvr-brand"
      href={urlWithLanguage('/', language)}
      aria-label={homeCopy[language].home}
    >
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
