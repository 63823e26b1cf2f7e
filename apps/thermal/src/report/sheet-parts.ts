import { truncateText } from '../texts/numbers.ts'
import { placeText, type ReportModel } from './report-model.ts'
import { element, rule, text } from './svg.ts'

/** Stands for the number of sheets, which is known only when all of them are made. */
export const PAGE_COUNT_MARK = '__PAGE_COUNT__'

export function sheetHeader(title: string): string[] {
  return [
    text(24, 14, 5.3, 'Marlox · Теплотехнический расчёт', { style: 'h' }),
    text(201, 14, 2.7, title, { style: 'muted', toRight: true }),
    rule(24, 18, 201, 18),
  ]
}

export function titleBlock({ input, result, date }: ReportModel, sheetNumber: number): string[] {
  const nameRoom = 125
  const line = (x1: number, x2: number, y2: number, width: number) =>
    element('line', { x1, y1: 274, x2, y2, stroke: '#263a43', 'stroke-width': width })
  return [
    line(20, 205, 274, 0.35),
    line(151, 151, 292, 0.25),
    line(181, 181, 292, 0.25),
    text(23, 280, 3, truncateText(input.name, 64), { style: 'bold', room: nameRoom }),
    text(23, 286, 2.5, truncateText(placeText(input), 82), { style: 'muted', room: nameRoom }),
    text(23, 290, 2.3, `Marlox · ${result.methodVersion}`, { style: 'muted', room: nameRoom }),
    text(154, 280, 2.4, 'Дата', { style: 'muted' }),
    text(154, 287, 3, date),
    text(184, 280, 2.4, 'Лист', { style: 'muted' }),
    text(184, 288, 5, `${sheetNumber}/${PAGE_COUNT_MARK}`, { style: 'bold' }),
  ]
}
