/*
 * Puts the common frame around a page: skip link, header, the navigation of a discipline if there
 * is one, content and footer. The discipline also colours the frame through `accentStyle`.
 */
import type { ReactNode } from 'react'
import { accentStyle, type Discipline } from '../../content/disciplines.ts'
import { DisciplineNavigation } from './discipline-navigation.tsx'
import { SiteFooter } from './site-footer.tsx'
import { Header } from './site-header.tsx'

/** Frames a page; the content holds its main region, `main-content`. */
export function SiteShell({ discipline, children }: { discipline?: Discipline; children: ReactNode }) {
  // The frame is marked Russian like its content; the header sets a `lang` of its own because it
  // may speak another language. The skip link comes first so that Tab reaches it before the
  // header.
  return (
    <div className="qvr-site" lang="ru" style={discipline && accentStyle(discipline)}>
      <SkipLink />
      <Header />
      {discipline && <DisciplineNavigation active={discipline.id} />}
      {children}
      <SiteFooter />
    </div>
  )
}

/**
 * Works only if the page's content has an element with the id `main-content`.
 */
export function SkipLink({ text = 'К содержимому' }: { text?: string }) {
  return (
    <a className="qvr-skip" href="#main-content">
      {text}
    </a>
  )
}
