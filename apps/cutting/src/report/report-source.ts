/*
 * Turns a calculated order into the page settings and the sequence of blocks from which the PDF is
 * written. `reportSource` checks and localises the order and groups its boards at once, but the
 * blocks come from nested generators that run as the consumer asks for the next one. Texts are
 * therefore translated during that reading, and the language must not change before it ends. The
 * sequence can be read through once.
 */
import type { CuttingMaterial, CuttingResult } from '@marlox/cutting-core'
import { printable } from '@marlox/pdf/printable'
import type { MessageKey } from '../language/catalogues.ts'
import { translate } from '../language/translate.ts'
import type { CuttingOrder } from '../model/order.ts'
import { DIAGRAM_COLORS } from '../results/diagram/colors.ts'
import { localizeMaterials, localizeOrder, localizeOrderName } from '../results/localize-order.ts'
import { groupBoardsByMaterial, toMaterialSections } from '../results/material-groups.ts'
import { qualityText, scopeText } from '../results/quality-text.ts'
import { partsTable, remnantTable, stockTable, summaryTable } from './order-tables.ts'
import {
  buildReportDefinition,
  FAINT_COLOR,
  NOTE_COLOR,
  type ReportBlock,
  type ReportDefinition,
} from './report-definition.ts'
import type { ReportOptions } from './report-options.ts'
import { splitTable } from './report-table.ts'
import { reportMm } from './report-text.ts'
import { schemeBlocks } from './scheme-blocks.ts'

interface ReportSource {
  definition: ReportDefinition
  /** Made one at a time: the drawings of a large order never exist all at once. */
  blocks: IteratorObject<ReportBlock>
}

/**
 * An order without a name gets the general title, so neither the first page nor the file name is
 * left blank.
 */
function reportTitle(order: CuttingOrder): string {
  return localizeOrderName(order.name) || translate('Раскрой')
}

/**
 * Characters that file systems reject become hyphens one by one: `12/5: A` gives `12-5- A`. The
 * renderer strips the extension again to name parts and archives.
 */
export function pdfFilename(order: CuttingOrder): string {
  return translate('{0}-раскрой.pdf', reportTitle(order).replace(/[<>:"/\\|?*]/g, '-'))
}

/**
 * The caption flag keeps a heading with what follows: a part of the report is cut before it, not
 * after it.
 */
function heading(text: MessageKey): ReportBlock {
  return { text: translate(text), style: 'boardTitle', isCaption: true }
}

function* titleBlocks(
  title: string,
  { schemeMode, showMarks, textView }: ReportOptions,
): Generator<ReportBlock> {
  const list = schemeMode === 'compact' ? 'сокращённые схемы' : 'полный список схем'
  // The text view is asked first because it wins when both options are set, as in the drawings.
  const marks = textView
    ? 'Текстовое представление'
    : showMarks
      ? 'со шаговыми размерами'
      : 'без шаговых размеров'
  // The zero point and the meaning of a mark are explained when marks are shown in either form.
  const note =
    showMarks || textView
      ? 'Ноль разметки расположен после торцевания, в начале полезной длины заготовки. Шаговые размеры отсчитываются от него. Отметка — конец детали; рез проходит дальше, в сторону остатка. Все размеры в миллиметрах.'
      : 'Все размеры в миллиметрах.'
  yield { text: printable(title), style: 'title' }
  yield {
    text: translate('Раскрой пиломатериалов · {0} · {1}', translate(list), translate(marks)),
    style: 'subtitle',
  }
  yield { text: translate(note), color: NOTE_COLOR, margin: [0, 6, 0, 12] }
}

function* verdictBlocks(result: CuttingResult): Generator<ReportBlock> {
  const { unmet } = result
  // Unplaced parts are listed first, in the colour of the cuts; the quality statement follows in
  // either case.
  if (unmet.length > 0) {
    const entries = unmet.map(part =>
      translate('{0} · {1} мм — {2} шт.', part.label, reportMm(part.lengthMm), part.quantity),
    )
    yield {
      text: translate('Не выполнено: {0}', printable(entries.join('; '))),
      color: DIAGRAM_COLORS.cut,
      margin: [0, 0, 0, 12],
    }
  }
  yield {
    text: qualityText(result) + scopeText(result),
    fontSize: 9,
    color: FAINT_COLOR,
    margin: [0, 0, 0, 12],
  }
}

/** The report of a calculated order in the current language: its page settings, and its content block by block. */
export function reportSource(
  order: CuttingOrder,
  materials: CuttingMaterial[],
  options: ReportOptions,
): ReportSource {
  // Both checks run when `reportSource` is called, not at the first block, because it is no
  // generator itself. They also guarantee the result that `content` reads later.
  if (order.boards.length === 0 || !order.result) throw new Error('Сначала выполните расчёт.')
  if (order.dirty) throw new Error('Исходные данные изменились. Перед экспортом пересчитайте заказ.')
  const shown = localizeOrder(order)
  const shownMaterials = localizeMaterials(materials)
  const groups = groupBoardsByMaterial(shown.boards, shownMaterials)

  function* content(): Generator<ReportBlock> {
    // Takes the order as given, since `reportTitle` localises the name itself.
    yield* titleBlocks(reportTitle(order), options)
    yield summaryTable(groups)
    yield* verdictBlocks(shown.result!)
    yield heading('Схемы раскроя')
    yield* schemeBlocks(toMaterialSections(groups), options)
    // The specification starts on a new page, whatever room the last drawing leaves.
    yield { ...heading('Спецификация деталей'), pageBreak: 'before' }
    yield partsTable(shown, shownMaterials)
    yield heading('Расход заготовок')
    yield stockTable(groups, shownMaterials)
    yield heading('Пригодные остатки')
    yield remnantTable(groups)
  }

  // `flatMap` of an iterator stays lazy: a long table is split into several blocks when its turn
  // comes, and other blocks pass through in an array of one.
  return {
    definition: buildReportDefinition(printable(shown.name), order.updatedAt),
    blocks: content().flatMap<ReportBlock>(block => (block.table ? splitTable(block) : [block])),
  }
}
