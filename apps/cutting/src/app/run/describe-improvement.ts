/*
 * Puts into words how an offered layout differs from the quick one. `describeImprovement` first
 * rules out equal layouts, then collects lines on new stock, parts, boards, length, remnants and
 * waste. Each helper returns an empty list when it has nothing to say, so the spreads leave no
 * gaps.
 */
import { boardCopies, type CuttingResult, compareResults, newBoardCount } from '@marlox/cutting-core'
import type { MessageKey } from '../../language/catalogues.ts'
import { formatMm } from '../../language/number-formats.ts'
import { translate } from '../../language/translate.ts'

/** With offcuts in play, what has to be bought counts first. */
function newStockLines(current: CuttingResult, result: CuttingResult): string[] {
  // When every board on both sides is new, these lines would only repeat the general board and
  // length lines.
  if ([...current.boards, ...result.boards].every(board => board.stock.origin === 'new')) return []
  const [countBefore, countAfter] = [newBoardCount(current), newBoardCount(result)]
  const [beforeMm, afterMm] = [current.summary.newLengthMm, result.summary.newLengthMm]
  return [
    ...(countBefore === countAfter ? [] : [translate('Новые доски: {0} → {1}', countBefore, countAfter)]),
    ...(beforeMm === afterMm
      ? []
      : [translate('Расход новых досок: {0} → {1} мм', formatMm(beforeMm), formatMm(afterMm))]),
  ]
}

/** The reusable remnant of every physical board, longest first. */
function* remnantsMm({ boards }: CuttingResult): Generator<number> {
  // `filter` returns a new array, so sorting it does not reorder the boards of the result itself.
  for (const board of boards.filter(board => board.reusable).sort((a, b) => b.remnantMm - a.remnantMm)) {
    for (let copy = 0; copy < boardCopies(board); copy++) yield board.remnantMm
  }
}

/** Names the first remnant that differs, if the offer's is the longer. */
function remnantLines(current: CuttingResult, result: CuttingResult): string[] {
  const before = remnantsMm(current)
  let place = 0
  // Both sequences run from longest to shortest, so they can be compared place by place. With 600,
  // 300 against 600, 500 the line names place 2 and reads 300 → 500.
  for (const afterMm of remnantsMm(result)) {
    // The quick layout may run out of remnants first; a missing one counts as 0 mm.
    const beforeMm = before.next().value ?? 0
    place++
    if (afterMm === beforeMm) continue
    // A shorter remnant at the first difference is no gain, and later places are not looked at.
    if (afterMm < beforeMm) break
    const name =
      place === 1
        ? translate('самый длинный пригодный остаток')
        : translate('пригодный остаток № {0} по длине', place)
    return [translate('{0}: {1} → {2} мм', name, formatMm(beforeMm), formatMm(afterMm))]
  }
  return []
}

/**
 * A positive saving means that the offer uses less; a negative one picks the other text and loses
 * its sign.
 */
function savingLines(saving: number, less: MessageKey, more: MessageKey): string[] {
  return saving === 0 ? [] : [translate(saving > 0 ? less : more, formatMm(Math.abs(saving)))]
}

/** How an offered layout differs from the quick one, in the order of the optimiser's priorities. */
export function describeImprovement({
  current,
  result,
}: {
  current: CuttingResult
  result: CuttingResult
}): string[] {
  // Equality is judged by the optimiser's own comparison, so the same boards grouped differently
  // still count as equal.
  if (compareResults(result, current) === 0)
    return [translate('лучший найденный раскрой совпадает с быстрым вариантом')]
  const [before, after] = [current.summary, result.summary]
  const lines = [
    ...newStockLines(current, result),
    ...(after.partCount > before.partCount
      ? [
          translate(
            '{0|выполнена|выполнено} ещё {0} {0|деталь|детали|деталей}',
            after.partCount - before.partCount,
          ),
        ]
      : []),
    ...savingLines(before.boardCount - after.boardCount, 'досок меньше на {0}', 'досок больше на {0}'),
    ...savingLines(
      before.inputLengthMm - after.inputLengthMm,
      'общая длина заготовок меньше на {0} мм',
      'общая длина заготовок больше на {0} мм',
    ),
    ...remnantLines(current, result),
    ...savingLines(
      before.wasteMm - after.wasteMm,
      'отходов меньше на {0} мм',
      'нерабочий отход больше на {0} мм',
    ),
  ]
  // Reached when the comparison tells the layouts apart but none of the figures above does.
  return lines.length > 0 ? lines : [translate('раскрой экономнее по заданным приоритетам')]
}
