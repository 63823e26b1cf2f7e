/*
 * Shows the estimated length, flow, velocity and pressure losses of one contour, with a verdict
 * beneath. It calculates no hydraulics itself: the figures arrive ready, and the helpers only
 * convert units and format them. A missing figure shows the common placeholder, so the layout
 * stays the same before and after a calculation. The verdict warns of too high a pressure loss or,
 * without hydraulics, says why there is no estimate.
 */
import { classNames, formatUpTo, IconButton, MISSING_VALUE } from '@marlox/ui'
import { type ContourHydraulics, type PipeLoop, PRESSURE_LIMIT_PA } from '@marlox/underfloor-core'
import { CircleHelp } from 'lucide-react'
import { useState } from 'react'
import { HydraulicsChapter } from '../method/hydraulics-chapter.tsx'
import { ProseDialog } from '../method/prose-dialog.tsx'
import styles from './contour-estimate.module.css'
import { pipeLabel } from './loop-options.ts'

interface ContourEstimateProps {
  /**
   * Undefined while there is no estimate; its figures then show the placeholder and a reason
   * appears below.
   */
  hydraulic: ContourHydraulics | undefined
  /**
   * Comes apart from the hydraulics, so it can be shown without them.
   */
  rippleC: number | undefined
  /**
   * Chooses only the text shown without hydraulics; figures that are present stay in view during a
   * calculation.
   */
  busy: boolean
  /**
   * Not shown as a figure; it only helps to explain why an estimate is absent.
   */
  areaM2: number | undefined
  /**
   * Known without any result, so pipe and spacing are shown at all times.
   */
  parameters: PipeLoop
  /** The pipe is the selection's choice. */
  automaticPipe: boolean
}

/** The preliminary figures of one contour. */
export function ContourEstimate({
  hydraulic,
  rippleC,
  busy,
  areaM2,
  parameters,
  automaticPipe,
}: ContourEstimateProps) {
  // A loss exactly at the limit is still accepted. Without hydraulics this is false, so the
  // warning and the reason for a missing estimate never appear together.
  const isOverLimit = hydraulic !== undefined && hydraulic.pressurePa > PRESSURE_LIMIT_PA
  return (
    <section className={styles.estimate} aria-label="Предварительная гидравлика контура">
      <header>
        <h2>Оценка контура</h2>
        <small>Ориентировочный расчёт</small>
        <EstimateHelp />
      </header>
      <dl className={styles.figures}>
        <Figure term="Выбранная труба" value={pipeLabel(parameters, automaticPipe)} />
        <Figure term="Основной шаг" value={`${parameters.spacingMm} мм`} />
        <Figure term="Температурная гребёнка" value={measured(rippleC, '°C')} />
        <Figure term="Длина трубы" value={measured(hydraulic?.lengthM, 'м')} />
        <Figure term="Скорость теплоносителя" value={measured(hydraulic?.velocityMs, 'м/с', 3)} />
        <Figure term="Расход воды" value={measured(hydraulic?.waterFlowLh, 'л/ч')} />
      </dl>
      <fieldset
        className={styles.pressure}
        aria-label="Потери давления: сумма потерь на трение в трубе и на повороты"
      >
        <dl className={classNames(styles.total, isOverLimit && styles.overLimit)}>
          <Figure term="Потери давления в контуре" value={kilopascals(hydraulic?.pressurePa)} />
        </dl>
        <dl className={styles.parts}>
          <Figure term="На трение в трубе" value={kilopascals(hydraulic?.pipePressurePa)} />
          <Figure term="На повороты" value={kilopascals(hydraulic?.bendPressurePa)} />
        </dl>
      </fieldset>
      <div className={styles.verdict}>
        {isOverLimit && (
          <p role="status" className="ui-tone-warning">
            Потери давления превышают допустимый предел.
          </p>
        )}
        {!hydraulic && (
          <p role="status" className="ui-tone-muted">
            {whyNoEstimate(busy, areaM2)}
          </p>
        )}
      </div>
    </section>
  )
}

/**
 * A term and its value, wrapped together so that the lists can lay them out as one item. It must
 * stand inside a `dl`.
 */
function Figure({ term, value }: { term: string; value: string }) {
  return (
    <div>
      <dt>{term}</dt>
      <dd>{value}</dd>
    </div>
  )
}

/**
 * Only `undefined` counts as missing; a zero is shown as a number with its unit. `digits` is the
 * greatest number of decimals, raised to 3 for the velocity.
 */
function measured(value: number | undefined, unit: string, digits = 1): string {
  return value === undefined ? MISSING_VALUE : `${formatUpTo(value, digits)} ${unit}`
}

function kilopascals(pressurePa: number | undefined): string {
  // Undefined passes through `&&` to the placeholder, and so does 0 to a shown zero. A loss of
  // 12500 Pa becomes 12.5 kPa.
  return measured(pressurePa && pressurePa / 1000, 'кПа')
}

/**
 * A running calculation comes first, so a missing area is named only when nothing is under way.
 */
function whyNoEstimate(busy: boolean, areaM2: number | undefined): string {
  if (busy) return 'Выполняется расчёт…'
  return areaM2 === undefined ? 'Укажите площадь контура.' : 'Нет данных для оценки контура.'
}

function EstimateHelp() {
  // The dialog is mounted only while this is true, so each opening starts it afresh.
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <IconButton
        label="Как рассчитывается оценка контура"
        className={styles.help}
        onClick={() => setOpen(true)}
      >
        <CircleHelp size={16} aria-hidden />
      </IconButton>
      {isOpen && (
        <ProseDialog
          title="Оценка контура"
          description="Предварительная оценка длины трубы, расхода воды, скорости и потерь давления одного контура по площади и параметрам тёплого пола."
          closeLabel="Закрыть пояснение оценки контура"
          onClose={() => setOpen(false)}
        >
          <HydraulicsChapter id="contour-estimate-method" title="Что учитывает расчёт" />
        </ProseDialog>
      )}
    </>
  )
}
