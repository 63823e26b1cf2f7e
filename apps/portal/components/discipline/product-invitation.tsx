/*
 * Renders the closing section of a product page, which invites the visitor to start work. A
 * discipline in preview gets a button to its workspace; otherwise a line of status text takes the
 * button's place. The link back to the site root is shown in both cases.
 */
import { ArrowUpRight, LayoutGrid } from 'lucide-react'
import { type Discipline, workPath } from '../../content/disciplines.ts'
import { DisciplineIcon } from '../site/discipline-icon.tsx'
import { SiteLink } from '../site/site-link.tsx'
import { nameClass } from './name-class.ts'

/**
 * The large icon and name are decoration and hidden from assistive technology; the section takes
 * its accessible name from the heading start-title instead.
 */
export function ProductInvitation({ discipline }: { discipline: Discipline }) {
  const { id, name, status } = discipline
  // This one flag switches the heading, the paragraph and the action together, so they cannot
  // disagree about the status. ProductHero applies the same test, which keeps the top and the
  // bottom of the page consistent.
  const preview = status === 'preview'
  return (
    <section className="qvr-invitation" aria-labelledby="start-title">
      <div className="qvr-invitation-art" aria-hidden="true">
        <DisciplineIcon id={id} size={70} />
        <span className={nameClass(name)}>{name}</span>
      </div>
      <div className="qvr-container">
        <p className="qvr-eyebrow">MARLOX / ВАШ СЛЕДУЮЩИЙ ПРОЕКТ</p>
        <h2 id="start-title">
          {preview ? 'От идеи —' : 'Создаём инструменты.'}
          <br />
          {preview ? 'к первой модели.' : 'Открываем возможности.'}
        </h2>
        <p>
          {preview
            ? 'Опытная версия редактора уже доступна в браузере. Профильные инструменты вентиляции продолжают развиваться.'
            : `Marlox ${name} в разработке. Переход к проектированию появится после подключения профильного модуля.`}
        </p>
        {preview ? (
          <SiteLink className="qvr-button qvr-button-display" href={workPath(id)}>
            Открыть Marlox {name} <ArrowUpRight size={18} aria-hidden />
          </SiteLink>
        ) : (
          <p className="qvr-invitation-status">
            <span className="qvr-dashed-circle" aria-hidden="true" />
            Модуль в разработке
          </p>
        )}
        <SiteLink className="qvr-text-link" href="/">
          <LayoutGrid size={16} aria-hidden /> Все направления Marlox
        </SiteLink>
      </div>
    </section>
  )
}
