/*
 * Shows a short notice that the module of a discipline is still in development, inside the common
 * site shell. Two links lead on from it: one to the discipline's own page, one to the site root.
 */
import { ArrowRight, LayoutGrid } from 'lucide-react'
import { type Discipline, disciplinePath } from '../../content/disciplines.ts'
import { DisciplineIcon } from '../site/discipline-icon.tsx'
import { SiteLink } from '../site/site-link.tsx'
import { SiteShell } from '../site/site-shell.tsx'

/**
 * The notice does not look at discipline.status, so the caller decides when it applies. The id
 * main-content is the same one the product page puts on its main element.
 */
export function ModuleInDevelopmentPage({ discipline }: { discipline: Discipline }) {
  return (
    <SiteShell discipline={discipline}>
      <main id="main-content" className="qvr-container qvr-development">
        <span className="qvr-development-tile">
          <DisciplineIcon id={discipline.id} size={56} />
        </span>
        <p className="qvr-eyebrow">Marlox {discipline.name}</p>
        <h1>Модуль в разработке</h1>
        <p>
          Готовим профильные инструменты для направления «{discipline.label}». Рабочая среда появится по этому
          адресу после подключения модуля.
        </p>
        <SiteLink className="qvr-button qvr-button-accent" href={disciplinePath(discipline.id)}>
          <LayoutGrid size={18} aria-hidden /> На страницу направления
        </SiteLink>
        <SiteLink className="qvr-text-link" href="/">
          Все направления Marlox <ArrowRight size={16} aria-hidden />
        </SiteLink>
      </main>
    </SiteShell>
  )
}
