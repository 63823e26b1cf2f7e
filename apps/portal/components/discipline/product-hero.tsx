/*
 * Renders the opening section of a product page: the discipline's name, number and introduction, a
 * main action, an illustration and a numbered row of focus points. Names and status come from the
 * discipline object, while the longer texts and the picture are looked up in disciplineCopy by its
 * id. The status decides which action and which label are shown.
 */
import { ArrowDown, ArrowRight, ArrowUpRight } from 'lucide-react'
import Image from 'next/image'
import { disciplineCopy } from '../../content/discipline-copy.ts'
import { DISCIPLINE_NUMBER_ORDER, type Discipline, workPath } from '../../content/disciplines.ts'
import { DisciplineIcon } from '../site/discipline-icon.tsx'
import { SiteLink } from '../site/site-link.tsx'
import { twoDigits } from '../site/two-digits.ts'
import { nameClass } from './name-class.ts'

/**
 * The link for a discipline outside preview goes to #project-path, the id of the section in
 * ProductStory, so renaming that id breaks the button here. The calculator link depends on the id
 * heat alone and appears whatever the status is. Focus points use their text as the React key, so
 * the texts within one list must differ; an arrow follows a point unless it is the last.
 */
export function ProductHero({ discipline }: { discipline: Discipline }) {
  const { id, name, label, headline, status } = discipline
  // The assertion is for the compiler and checks nothing at run time. A discipline without an
  // entry here would fail on reading copy.introduction below.
  const copy = disciplineCopy[id]!
  // A status other than 'preview' falls into the "in development" branch, so a new status value
  // needs a decision here and in ProductInvitation.
  const preview = status === 'preview'
  // The number comes from the place in DISCIPLINE_NUMBER_ORDER: index 2 is counted as 3. An id
  // absent from that list would be counted as 0, because indexOf gives -1.
  const position = `${twoDigits(DISCIPLINE_NUMBER_ORDER.indexOf(id) + 1)} / ${twoDigits(DISCIPLINE_NUMBER_ORDER.length)}`
  return (
    <section className="qvr-product-hero" aria-labelledby="product-title">
      <div className="qvr-product-hero-columns qvr-container">
        <div className="qvr-product-hero-text">
          <div className="qvr-product-overline">
            <span>
              <DisciplineIcon id={id} size={20} />
              {label}
            </span>
            <span className="qvr-number">{position}</span>
          </div>
          <h1 id="product-title" className={nameClass(name)}>
            <small>Marlox</small> {name}
            <span className="qvr-product-stop">.</span>
          </h1>
          <p className="qvr-product-headline">{headline}</p>
          <p className="qvr-product-introduction">{copy.introduction}</p>
          <div className="qvr-product-actions">
            {preview ? (
              <SiteLink className="qvr-button qvr-button-display" href={workPath(id)}>
                Перейти к проектированию <ArrowUpRight size={18} aria-hidden />
              </SiteLink>
            ) : (
              <SiteLink className="qvr-button qvr-button-display" href="#project-path">
                Узнать о направлении <ArrowDown size={18} aria-hidden />
              </SiteLink>
            )}
            <span className="qvr-product-status">
              <span className="qvr-dot" />
              {preview ? 'Опытная версия' : 'Модуль в разработке'}
            </span>
          </div>
          {id === 'heat' && (
            <SiteLink className="qvr-text-link" href="/calculators/heat-loss">
              Теплотехнический калькулятор уже доступен <ArrowUpRight size={16} aria-hidden />
            </SiteLink>
          )}
        </div>
        <figure className="qvr-concept">
          <div className="qvr-concept-labels">
            <span>{copy.category}</span>
            <span>MARLOX / {name.toUpperCase()}</span>
          </div>
          <div className="qvr-concept-art">
            <Image src={copy.image} alt={copy.imageAlt} width={1536} height={1024} preload unoptimized />
            <span className="qvr-concept-mark" aria-hidden="true" />
            <span className="qvr-concept-mark qvr-concept-mark-end" aria-hidden="true" />
          </div>
          <figcaption>
            <span>
              <span className="qvr-dot" />
              Одна модель. Связанные решения.
            </span>
            <span>Концептуальная иллюстрация</span>
          </figcaption>
        </figure>
      </div>
      <div className="qvr-focus qvr-container">
        <span>В КОНТЕКСТЕ ЗДАНИЯ</span>
        <ol>
          {copy.focus.map((item, index) => (
            <li key={item}>
              <span className="qvr-number">{twoDigits(index + 1)}</span>
              {item}
              {index < copy.focus.length - 1 && <ArrowRight size={18} aria-hidden />}
            </li>
          ))}
        </ol>
      </div>
    </section>
  )
}
