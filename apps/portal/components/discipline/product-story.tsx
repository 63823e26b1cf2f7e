/*
 * Tells how a project proceeds, as two cards for the working stages and a differently built card
 * for the result. The order of STAGES drives the layout: the first two entries become StageCard
 * and the third belongs to ResultCard. Titles come from the stage, descriptions and files from the
 * discipline, and bullet points from disciplineCopy. Both kinds of card hand their files to
 * StageMaterials, which shows a gallery or nothing.
 */
import { disciplineCopy } from '../../content/discipline-copy.ts'
import { type Discipline, STAGES, type Stage } from '../../content/disciplines.ts'
import { StageGallery } from '../gallery/stage-gallery.tsx'
import { StageIcon } from '../gallery/stage-icon.tsx'
import { twoDigits } from '../site/two-digits.ts'

/** The path of a project: two stages of work and their result. */
export function ProductStory({ discipline }: { discipline: Discipline }) {
  // One file in one stage is enough to make this true. It switches the note under the cards and
  // its bold label together; with no files the note says that an example is being prepared.
  const hasMaterials = STAGES.some(({ id }) => discipline.stages[id].materials.length > 0)
  return (
    <section id="project-path" className="qvr-story qvr-container" aria-labelledby="path-title">
      <div className="qvr-story-heading">
        <p className="qvr-eyebrow">ОТ ИСХОДНЫХ ДАННЫХ К РЕШЕНИЮ</p>
        <h2 id="path-title">
          За каждым проектом —<br />
          <em>понятный путь.</em>
        </h2>
        <p className="qvr-story-lead">
          План здания становится пространством для проектирования. Решение обретает форму. Документация
          собирает всё воедино.
        </p>
      </div>
      <div className="qvr-stages">
        {STAGES.slice(0, 2).map(stage => (
          <StageCard key={stage.id} discipline={discipline} stage={stage} />
        ))}
        <ResultCard discipline={discipline} />
      </div>
      <p className="qvr-materials-note">
        <span className="qvr-dashed-circle" aria-hidden="true" />
        <span>
          {hasMaterials
            ? 'Материалы относятся к одному примеру проекта. Откройте изображения и документы, чтобы рассмотреть детали.'
            : 'Реальный пример проекта готовится. Здесь появятся исходные планы, скриншоты работы и итоговый комплект документов.'}
        </span>
        <strong>{hasMaterials ? 'МАТЕРИАЛЫ ПРОЕКТА' : 'ПРИМЕР СКОРО'}</strong>
      </p>
    </section>
  )
}

/**
 * The detail texts serve as React keys, so they must differ within a stage. A discipline missing
 * from disciplineCopy would make the lookup fail while rendering, since the assertion has no
 * effect at run time.
 */
function StageCard({ discipline, stage }: { discipline: Discipline; stage: Stage }) {
  return (
    <article className="qvr-card qvr-stage">
      <div className="qvr-stage-top">
        <span className="qvr-number">{stage.number}</span>
        <StageIcon stage={stage.id} size={28} stroke={1.4} />
      </div>
      <p className="qvr-stage-subtitle">{stage.subtitle}</p>
      <h3>{stage.title}</h3>
      <p className="qvr-stage-description">{discipline.stages[stage.id].description}</p>
      <ul>
        {disciplineCopy[discipline.id]!.stageDetails[stage.id].map(detail => (
          <li key={detail}>{detail}</li>
        ))}
      </ul>
      <StageMaterials discipline={discipline} stage={stage} />
    </article>
  )
}

/**
 * The number, subtitle and heading are written out here instead of being read from the stage, so a
 * change to the third entry of STAGES does not reach them.
 */
function ResultCard({ discipline }: { discipline: Discipline }) {
  // The third entry has to be the stage with the id output. The description, the details and the
  // icons below name output directly, while StageMaterials goes by this entry's id, so reordering
  // STAGES would pair the result's text with another stage's files.
  const stage = STAGES[2]!
  return (
    <article className="qvr-card qvr-result">
      <div className="qvr-stage-top">
        <span className="qvr-number">03 / РЕЗУЛЬТАТ</span>
        <StageIcon stage="output" size={28} stroke={1.3} />
      </div>
      <p className="qvr-stage-subtitle">От модели к документу</p>
      <h3>
        Решение,
        <br />
        которое можно
        <br />
        <em>передать в работу.</em>
      </h3>
      <p className="qvr-stage-description">{discipline.stages.output.description}</p>
      <ol className="qvr-deliverables">
        {disciplineCopy[discipline.id]!.stageDetails.output.map((detail, index) => (
          <li key={detail}>
            <span className="qvr-number">{twoDigits(index + 1)}</span>
            {detail}
            <StageIcon stage="output" size={17} stroke={1.5} />
          </li>
        ))}
      </ol>
      <StageMaterials discipline={discipline} stage={stage} />
      <p className="qvr-result-caption">Рабочая документация · Marlox {discipline.name}</p>
    </article>
  )
}

/**
 * Passes the discipline's two colours along with the files, so that the gallery needs to know
 * nothing about disciplines.
 */
function StageMaterials({ discipline, stage }: { discipline: Discipline; stage: Stage }) {
  const { materials } = discipline.stages[stage.id]
  // A stage without files adds nothing to its card; the note at the foot of ProductStory covers
  // the case where no stage has files.
  if (materials.length === 0) return null
  return (
    <StageGallery
      materials={materials}
      stage={stage.id}
      title={stage.title}
      accent={discipline.color}
      softColor={discipline.softColor}
    />
  )
}
