/*
 * Draws the Russian news page: a heading band and below it one article for each of the
 * NEWS_ENTRIES, in the order of that list. An entry brings its own body and link, and its date is
 * turned into Russian words on the way.
 */
import { ArrowUpRight } from 'lucide-react'
import type { Metadata } from 'next'
import { InformationHeading } from '../../components/information/information-heading.tsx'
import { SiteFooter } from '../../components/site/site-footer.tsx'
import { Header } from '../../components/site/site-header.tsx'
import { SiteLink } from '../../components/site/site-link.tsx'
import { SkipLink } from '../../components/site/site-shell.tsx'
import { NEWS_ENTRIES, type NewsEntry } from './news-entries.tsx'

export const metadata: Metadata = {
  title: 'Новости проекта — Marlox',
  description:
    'Новости Marlox: текущее состояние платформы, стадии разработки направлений и подготовка новых выпусков.',
}

export default function NewsPage() {
  return (
    <div className="qvr-site qvr-news" lang="ru">
      <SkipLink />
      <div className="qvr-band">
        <Header language="ru" newsActive />
      </div>
      <main id="main-content">
        <div className="qvr-band qvr-news-band">
          <div className="qvr-container">
            <InformationHeading eyebrow="РАЗВИТИЕ MARLOX">
              <h1>
                Новости
                <br />
                проекта.
              </h1>
              <p className="qvr-information-lead">
                Что меняется в Marlox, на каком этапе находятся направления и какие выпуски готовятся.
              </p>
            </InformationHeading>
          </div>
        </div>
        <section className="qvr-feed qvr-container" aria-label="Последние новости проекта">
          {NEWS_ENTRIES.map(entry => (
            <NewsArticle key={entry.title} entry={entry} />
          ))}
        </section>
      </main>
      <SiteFooter language="ru" />
    </div>
  )
}

/**
 * Puts the entry's anchor on the article as its id, so an address ending in that fragment leads
 * straight to it. A link marked as outside becomes a plain anchor, any other goes through
 * SiteLink.
 */
function NewsArticle({ entry }: { entry: NewsEntry }) {
  const { anchor, date, tag, title, body, link } = entry
  // Made once because both kinds of link show the same text and arrow.
  const content = (
    <>
      {link.text} <ArrowUpRight size={16} aria-hidden />
    </>
  )
  return (
    <article id={anchor} className="qvr-feed-entry">
      <p className="qvr-feed-line">
        <time dateTime={date}>{shownDate(date)}</time>
        <span>{tag}</span>
      </p>
      <div className="qvr-feed-text">
        <h2>{title}</h2>
        {body}
        {link.outside ? (
          <a className="qvr-text-link" href={link.href}>
            {content}
          </a>
        ) : (
          <SiteLink className="qvr-text-link" href={link.href}>
            {content}
          </SiteLink>
        )}
      </div>
    </article>
  )
}

/**
 * Formats in UTC because a date without a time is parsed as midnight UTC. In a zone west of it,
 * local formatting would show the day before.
 */
const DAY = new Intl.DateTimeFormat('ru', { day: 'numeric', month: 'long', timeZone: 'UTC' })

/**
 * Expects a date that starts with a four-digit year: '2030-03-07' gives «7 марта» from the
 * formatter and '2030' from the slice, together «7 марта 2030». Asking the formatter for the year
 * would add «г.» to it. A string that is no date makes format throw.
 */
function shownDate(date: string): string {
  return `${DAY.format(new Date(date))} ${date.slice(0, 4)}`
}
