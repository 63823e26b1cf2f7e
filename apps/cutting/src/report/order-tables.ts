/*
 * Builds the report's four tables from a calculated order: a summary by material, the ordered
 * parts against those placed, the stock used and the reusable remnants. The functions share no
 * state; each turns its input into rows whose cells stand in the order of its columns, and
 * `reportTable` makes the table. Boards and parts may stand for several equal copies, so counts go
 * through the copy helpers and not through array lengths.
 */
import { boardCopies, type CuttingMaterial, fromTenths, partCopies, toTenths } from '@marlox/cutting-core'
import type { PdfTable, PdfText } from '@marlox/pdf/writer'
import { formatMetres } from '../language/number-formats.ts'
import { translate } from '../language/translate.ts'
import type { CuttingOrder } from '../model/order.ts'
import { type MaterialGroup, materialName, physicalCount } from '../results/material-groups.ts'
import { type FigureColumns, fitBoardTitle, nameTextWidth, reportTable } from './report-table.ts'
import { reportMm } from './report-text.ts'

const SUMMARY_COLUMNS: FigureColumns = [
  ['Использовано досок', 85],
  ['Раскроено деталей', 72],
  ['Полезное использование', 100],
  ['Рабочий остаток', 92],
]

const PART_COLUMNS: FigureColumns = [
  ['Длина, мм', 80],
  ['Требуется', 65],
  ['В раскрое', 65],
]

const BOARD_COLUMNS: FigureColumns = [
  ['Длина, мм', 90],
  ['Количество', 85],
]

export function summaryTable(groups: MaterialGroup[]): PdfTable {
  const rows = groups.map(group => [
    group.materialName,
    group.boardCount,
    group.partCount,
    `${reportMm(group.utilization)}%`,
    translate('{0} пог. м', formatMetres(group.reusableMm)),
  ])
  return reportTable('Материал', SUMMARY_COLUMNS, rows)
}

export function partsTable({ input, boards }: CuttingOrder, materials: CuttingMaterial[]): PdfTable {
  const placed = new Map<string, number>()
  for (const board of boards) {
    for (const part of board.parts) {
      // A board cut 3 times with a run of 4 copies adds 3 × 4 = 12; runs of one part on other
      // boards add to the same sum.
      placed.set(part.partId, (placed.get(part.partId) ?? 0) + boardCopies(board) * partCopies(part))
    }
  }
  // Rows follow the order's input, so a part that found no place still gets its row, with 0.
  const rows = input.parts.map(part => [
    fitBoardTitle(part.label, materialName(materials, part.materialId), nameTextWidth(PART_COLUMNS)),
    reportMm(part.lengthMm),
    part.quantity,
    placed.get(part.id) ?? 0,
  ])
  return reportTable('Обозначение / материал', PART_COLUMNS, rows)
}

export function stockTable(groups: MaterialGroup[], materials: CuttingMaterial[]): PdfTable {
  const boards = groups.flatMap(group => group.boards)
  // The length belongs to the key: one stock id with boards of two lengths gives two rows.
  const byStock = Map.groupBy(boards, ({ stock }) => `${stock.id}|${stock.lengthMm}`)
  const rows = Array.from(byStock.values(), alike => {
    // A group exists because some board fell into it, so the first one is there.
    const { label, materialId, lengthMm } = alike[0]!.stock
    return [label || materialName(materials, materialId), reportMm(lengthMm), physicalCount(alike)]
  })
  return reportTable('Заготовка', BOARD_COLUMNS, rows)
}

export function remnantTable(groups: MaterialGroup[]): PdfTable | PdfText {
  const rows = groups.flatMap(group => {
    const reusable = group.boards.filter(board => board.reusable)
    // Keys in tenths put remnants that come to the same tenth into one row, within one material.
    const byLength = Map.groupBy(reusable, board => toTenths(board.remnantMm))
    return Array.from(byLength, ([tenths, alike]) => [
      group.materialName,
      reportMm(fromTenths(tenths)),
      physicalCount(alike),
    ])
  })
  // Without reusable remnants a sentence takes the table's place.
  if (rows.length === 0) return { text: translate('Пригодных остатков нет.'), margin: [0, 8, 0, 8] }
  return reportTable('Материал', BOARD_COLUMNS, rows)
}
