/*
 * Draws the footer in the given language, Russian by default, with either the usage counters or a
 * line about progress at its end.
 */
import type { Language } from '@marlox/product-shell/language'
import { homeCopy } from '../../content/home-copy/index.ts'
import { Brand } from './brand.tsx'

interface FooterUsage {
  /** Nothing while the counters cannot be read. */
  totals: { visits: number; actions: number } | undefined
}

const USAGE_COUNTER_LABELS: Record<Language, string> = {
  ru: 'Посещения / действия',
  en: 'Visits / actions',
  de: 'Besuche / Aktionen',
  fr: 'Visites / actions',
  es: 'Visitas / acciones',
}

/**
 * Leaving out `usage` shows the progress text. Passing it with `totals` undefined still shows the
 * counters, as "— / —", so a failed reading does not change the layout.
 */
export function SiteFooter({ language = 'ru', usage }: { language?: Language; usage?: FooterUsage }) {
  const copy = homeCopy[language]
  return (
    <footer className="qvr-footer" lang={language}>
      <div className="qvr-footer-line qvr-container">
        <Brand language={language} />
        <span>{copy.footer}</span>
        {usage ? <UsageCounters language={language} {...usage} /> : <span>{copy.progress}</span>}
      </div>
    </footer>
  )
}

function UsageCounters({ language, totals }: { language: Language } & FooterUsage) {
  const label = USAGE_COUNTER_LABELS[language]
  // Only a missing count becomes a dash; zero is a real count and shows as 0. Digits are grouped
  // by the rules of the language.
  const shown = (count: number | undefined) => count?.toLocaleString(language) ?? '—'
  return (
    <span className="qvr-usage-counters" role="note" title={label} aria-label={label}>
      {shown(totals?.visits)} / {shown(totals?.actions)}
    </span>
  )
}
