/*
 * Shows how a running search is getting on, purely from the `SearchProgress` it is given. The top
 * line pairs the time of the current stage with its limit and names the phase, the bar follows
 * that phase, and the figures below compare the best layout with the proven lower bound. Figures
 * that make no sense yet are left out.
 */
import type { SearchPhase, SearchProgress } from '@marlox/cutting-core'
import type { ReactNode } from 'react'
import type { MessageKey } from '../../language/catalogues.ts'
import { formatMm } from '../../language/number-formats.ts'
import { translate } from '../../language/translate.ts'
import { formatDuration } from './format-duration.ts'
import styles from './run.module.css'

/**
 * Typing this as a full `Record` makes a new search phase a compile error until it has a label
 * here.
 */
const SEARCH_PHASE_LABELS: Record<SearchPhase, MessageKey> = {
  'dense-patterns': 'Генерация сочетаний',
  'part-orderings': 'Варианты порядка деталей',
  'board-repacking': 'Локальная перераскладка',
  'board-exchange': 'Обмен групп досок',
  'fewer-boards': 'Bin-completion · сочетания досок',
  'prove-optimal': 'Усиление нижней границы',
}

/**
 * `bestNewBoardCount` is set only when new boards are counted apart from the rest, and the goal is
 * then worded for new boards.
 */
function stageText({ stage, bestNewBoardCount }: SearchProgress): string {
  if (stage === 'refinement') return translate('Уплотнение раскладки')
  return translate(
    bestNewBoardCount === undefined ? 'Минимальное число досок' : 'Минимальное число новых досок',
  )
}

/**
 * Translates the label itself, so callers pass the catalogue key and must not translate it first.
 */
function Figure({ label, children }: { label: MessageKey; children: ReactNode }) {
  return (
    <span>
      {translate(label)} <b>{children}</b>
    </span>
  )
}

/**
 * Times come from different clocks: stage, phase and whole search each have their own. The time
 * without improvement is the total minus the moment of the last one, so 90000 − 60000 ms reads
 * 00:30. A lower bound of 0, as in the initial progress, is hidden because it says nothing.
 */
export function SearchProgressPanel({ progress }: { progress: SearchProgress }) {
  // Used twice, as visible text and as the accessible name of the bar.
  const phase = translate(SEARCH_PHASE_LABELS[progress.phase])
  return (
    <section className={`ui-panel ${styles.progress}`} aria-live="polite">
      <p className={styles.line}>
        <strong>{stageText(progress)}</strong>
        <span>
          {formatDuration(progress.stageElapsedMs)} / {formatDuration(progress.stageLimitMs)}
        </span>
        <span className={styles.phase}>{phase}</span>
        <Figure label="Общее время">{formatDuration(progress.elapsedMs)}</Figure>
      </p>
      <progress aria-label={phase} max={progress.phaseDurationMs} value={progress.phaseElapsedMs} />
      <p className={styles.line}>
        {progress.bestNewBoardCount !== undefined && (
          <span>
            {translate('Новые доски:')} <b>{progress.bestNewBoardCount}</b> ·{' '}
            {translate('Нижняя граница новых:')} <b>{progress.lowerBoundNewBoards ?? '—'}</b>
          </span>
        )}
        <Figure label="Лучший вариант:">
          {progress.bestBoardCount} {translate('{0|доска|доски|досок}', progress.bestBoardCount)}
        </Figure>
        {progress.lowerBoundBoards > 0 && (
          <Figure label="Нижняя граница:">{progress.lowerBoundBoards}</Figure>
        )}
        <Figure label="Полезное использование:">{formatMm(progress.utilizationPct)}%</Figure>
        <Figure label="Нерабочий отход:">
          {formatMm(progress.wasteMm)} {translate('мм')}
        </Figure>
        <Figure label="Проверено состояний:">{formatMm(progress.statesChecked)}</Figure>
        <Figure label="Без улучшений:">
          {formatDuration(progress.elapsedMs - progress.lastImprovementMs)}
        </Figure>
      </p>
      <small>
        {translate('Размещено')} {progress.assigned} {translate('из')} {progress.total}{' '}
        {translate(
          '{0|детали|деталей}. Поиск можно приостановить в любой момент. Полоса показывает активность за 30 секунд, а не процент готовности.',
          progress.total,
        )}
      </small>
    </section>
  )
}
