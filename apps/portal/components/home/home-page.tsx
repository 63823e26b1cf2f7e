'use client'

import { useCounters } from '@marlox/product-analytics'
import type { Language } from '@marlox/product-shell/language'
import {
  Blocks,
  ChartNoAxesGantt,
  FileCheck2,
  GraduationCap,
  type LucideIcon,
  MousePointerClick,
  Timer,
  Workflow,
} from 'lucide-react'
import { type CSSProperties, useEffect, useState } from 'react'
import { accentStyle, type Discipline } from '../../content/disciplines.ts'
import { type HomeCopy, homeCopy, stageBadges } from '../../content/home-copy/index.ts'
import { BrandGlyph, brandWord } from '../site/brand.tsx'
import { DisciplineIcon } from '../site/discipline-icon.tsx'
import { SiteFooter } from '../site/site-footer.tsx'
import { Header } from '../site/site-header.tsx'
import { useSiteLanguage } from '../site/site-language.ts'
import { SkipLink } from '../site/site-shell.tsx'
import { twoDigits } from '../site/two-digits.ts'
import { DEVELOPMENT_DIALOG_TEXTS, DevelopmentDialog } from './development-dialog.tsx'
import { homeAnalytics } from './home-analytics.ts'
import { homeOrbit } from './home-orbit.ts'

/**
 * The server renders with initialLanguage; in the browser useSiteLanguage may put the visitor's
 * stored language in its place. All texts below, the title and the description included, follow
 * from its result, so nothing here should read initialLanguage directly.
 */
export function HomePage({ initialLanguage }: { initialLanguage: Language }) {
  const language = useSiteLanguage(initialLanguage)
  const copy = homeCopy[language]
  // Read at the top of the page, though only the footer shows the totals.
  const totals = useCounters(homeAnalytics)

  // The html element lies outside this component, so its language is set by hand, and only once
  // the page runs in the browser. Until then the lang on the div below is what tells the language
  // of the text.
  useEffect(() => {
    document.documentElement.lang = language
  }, [language])

  // React lifts the title and the meta element into the document head, wherever they stand in the
  // tree. The id on main is the target of the skip link.
  return (
    <div className="qvr-site qvr-home" lang={language}>
      <title>{copy.metadata.title}</title>
      <meta name="description" content={copy.metadata.description} />
      <SkipLink text={copy.skip} />
      <div className="qvr-band">
        <Header language={language} />
        <main id="main-content">
          <section className="qvr-hero qvr-container" aria-labelledby="home-title">
            <div className="qvr-hero-heading">
              <p className="qvr-eyebrow">
                <span className="qvr-dot" />
                {copy.eyebrow}
              </p>
              <h1 id="home-title">
                {copy.title}
                <br />
                {copy.titleEnd}
              </h1>
              <p className="qvr-hero-prompt">{copy.prompt}</p>
            </div>
            <Orbit language={language} copy={copy} />
          </section>
        </main>
      </div>
      <Platform language={language} copy={copy} />
      <SiteFooter language={language} usage={{ totals }} />
    </div>
  )
}

/**
 * Lays HTML buttons over an SVG of lines. Both take their places from the same homeOrbit result,
 * so a line ends where its button stands.
 */
function Orbit({ language, copy }: { language: Language; copy: HomeCopy }) {
  // True while the dialog is rendered; closing it unmounts it.
  const [telling, setTelling] = useState(false)
  // The coordinates count in thousandths of the drawing. The lines use them as they are, while the
  // buttons divide by 10 to get percent, so x = 500 becomes 50%. The style variable takes the
  // diameter as a share of the whole: 2 × 360 / 1000 = 0.72 in Russian and 0.62 elsewhere.
  const { radius, directions } = homeOrbit(language)
  // preserveAspectRatio="none" stretches the drawing with its box, so that units and percentages
  // still meet when the box is not square.
  return (
    <section
      id="directions"
      className="qvr-orbit"
      aria-label={copy.orbit}
      style={{ '--orbit-diameter': radius / 500 } as CSSProperties}
    >
      <svg className="qvr-orbit-lines" viewBox="0 0 1000 1000" preserveAspectRatio="none" aria-hidden="true">
        <circle cx="500" cy="500" r={radius} />
        {directions.map(({ discipline, x, y }) => (
          <line key={discipline.id} x1="500" y1="500" x2={x} y2={y} />
        ))}
      </svg>
      <button
        type="button"
        className="qvr-orbit-centre"
        aria-label={DEVELOPMENT_DIALOG_TEXTS[language].action}
        aria-haspopup="dialog"
        onClick={() => setTelling(true)}
      >
        <BrandGlyph size={46} stroke={1.2} />
        <strong>{brandWord(language)}</strong>
      </button>
      {directions.map(({ discipline, x, y }) => (
        <button
          key={discipline.id}
          type="button"
          className={
            discipline.status === 'preview' ? 'qvr-direction qvr-direction-preview' : 'qvr-direction'
          }
          style={{ ...accentStyle(discipline), left: `${x / 10}%`, top: `${y / 10}%` }}
        >
          <DisciplineIcon id={discipline.id} size={27} />
          <DirectionTexts discipline={discipline} language={language} copy={copy} />
        </button>
      ))}
      {telling && <DevelopmentDialog language={language} onClose={() => setTelling(false)} />}
    </section>
  )
}

/**
 * Two or three lines for one button. The floor slabs in English read "Slab", "Floor slabs", "In
 * development"; a discipline without a name of its own shows just its translated label and the
 * status.
 */
function DirectionTexts(props: { discipline: Discipline; language: Language; copy: HomeCopy }) {
  const { discipline, language, copy } = props
  const label = copy.disciplines[discipline.id]
  // Compares with the discipline's own label, not the translated one, so a translation that
  // happens to equal the name does not change the number of lines.
  const named = discipline.name !== discipline.label
  // Used outside Russian only; there each discipline has a stage badge of its own.
  const development = discipline.status === 'preview' ? copy.preview : copy.development
  return (
    <>
      <strong>{named ? discipline.name : label}</strong>
      {named && <span>{label}</span>}
      <small>{language === 'ru' ? stageBadges[discipline.id] : development}</small>
    </>
  )
}

/**
 * Icons are paired with copy.principles by position alone. Reordering or adding a principle in the
 * texts needs the same change here, and the languages under `other` share one list, so their
 * principles must come in the same order.
 */
const PRINCIPLE_ICONS: Record<'ru' | 'other', LucideIcon[]> = {
  ru: [Timer, GraduationCap, Workflow, FileCheck2],
  other: [MousePointerClick, Blocks, ChartNoAxesGantt],
}

/**
 * The class for four cards depends on the number of principles, not on the language, so the layout
 * follows the texts.
 */
function Platform({ language, copy }: { language: Language; copy: HomeCopy }) {
  const icons = PRINCIPLE_ICONS[language === 'ru' ? 'ru' : 'other']
  return (
    <section className="qvr-platform qvr-container" aria-labelledby="platform-title">
      <div className="qvr-platform-heading">
        <p className="qvr-eyebrow">
          <span className="qvr-dot" />
          {copy.platformStatus}
        </p>
        <h2 id="platform-title">
          {copy.platformTitle}
          <br />
          {copy.platformTitleEnd}
        </h2>
      </div>
      <div className="qvr-platform-text">
        {copy.paragraphs.map(paragraph => (
          <p key={paragraph}>{paragraph}</p>
        ))}
      </div>
      <ul className={copy.principles.length === 4 ? 'qvr-principles qvr-principles-four' : 'qvr-principles'}>
        {copy.principles.map(({ title, text }, position) => {
          // The assertion only quiets the type check: a principle beyond the end of the icon list
          // would get undefined, and React throws when asked to render that.
          const Icon = icons[position]!
          return (
            <li key={title} className="qvr-card">
              <div className="qvr-principle-top">
                <Icon size={26} strokeWidth={1.4} aria-hidden />
                <span className="qvr-number">{twoDigits(position + 1)}</span>
              </div>
              <h3>{title}</h3>
              <p>{text}</p>
            </li>
          )
        })}
      </ul>
    </section>
  )
}
