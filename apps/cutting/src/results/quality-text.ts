import type { CuttingResult, SearchTermination } from '@marlox/cutting-core'
import type { MessageKey } from '../language/catalogues.ts'
import { translate } from '../language/translate.ts'
import { physicalCount } from './material-groups.ts'

const TERMINATION_TEXTS: Partial<Record<SearchTermination, MessageKey>> = {
  idle: 'Уплотнение завершено: 15 секунд без улучшений.',
  'refinement-limit': 'Достигнут предел времени уплотнения.',
  budget: 'Достигнут общий предел времени расчёта.',
  'iteration-limit': 'Достигнут предел проверяемых состояний.',
  stopped: 'Поиск остановлен пользователем.',
}

/** What the search has proven of the result. */
export function qualityText({ quality, boards, summary, search }: CuttingResult): string {
  if (quality === 'proven') return translate('Оптимальность всех критериев доказана')
  const total = summary.boardCount
  if (boards.some(board => board.stock.origin !== 'new')) {
    const newCount = physicalCount(boards.filter(board => board.stock.origin === 'new'))
    return search?.newBoardCountProven
      ? translate('Минимум новых досок доказан: {0}. Всего заготовок: {1}', newCount, total)
      : translate(
          'Лучший вариант: новых досок — {0}, всего заготовок — {1}. Минимум новых досок не доказан',
          newCount,
          total,
        )
  }
  return search?.boardCountProven
    ? translate('Минимум {0} {0|доски|досок} доказан', total)
    : translate('Лучший найденный вариант: {0} {0|доска|доски|досок}, минимум не доказан', total)
}

/** What the verdict leaves out, if anything. */
export function scopeText({ unmet }: CuttingResult): string {
  return unmet.length > 0 ? translate(' · для размещённых деталей') : ''
}

/** Why the search ended; empty when nothing was left to search. */
export function terminationText({ search }: CuttingResult): string {
  const text = search?.termination && TERMINATION_TEXTS[search.termination]
  return text ? translate(text) : ''
}
