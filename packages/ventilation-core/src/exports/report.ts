import { type PdfContent, type PdfDefinition, writePdf } from '@marlox/pdf/writer'
import { errorsFirst } from '../calculation/diagnostics.ts'
import type { Clash, FanResult } from '../calculation/types.ts'
import { shortId } from '../document/display-name.ts'
import { systemOfObject } from '../document/systems.ts'
import type { ProjectFile } from '../document/types.ts'
import { calculatedDucts, requireResult, toM3h } from './calculated-ducts.ts'
import { type ExportedFile, safeFileName } from './exported-file.ts'
import { statusOf } from './status.ts'

const SIDE_MARGIN_PT = 36
/** From the top of the page. Any lower, a heading would be parted from its first line. */
const LOWEST_HEADING_PT = 745
const HEADING_COLOR = '#0d6762'
const WARNING_COLOR = '#a95016'
const STATUS_COLORS = { pass: '#287553', warning: WARNING_COLOR, risk: '#a2342c' }
const ACOUSTIC_NOTE =
  'Важно: высокая скорость воздуха требует отдельной акустической проверки. Этот отчёт не является акустическим расчётом.'

export async function exportCalculationPdf(project: ProjectFile): Promise<ExportedFile> {
  const bytes = await writePdf(reportDefinition(project))
  return { fileName: `${safeFileName(project.name)}.pdf`, mediaType: 'application/pdf', bytes }
}

function reportDefinition(project: ProjectFile): PdfDefinition {
  const result = requireResult(project)
  const madeAt = new Date(result.createdAt).toLocaleString('ru-RU')
  const remarks = errorsFirst(result.diagnostics).map(({ level, message }) => ({
    text: `${level.toUpperCase()}: ${message}`,
    color: level === 'error' ? STATUS_COLORS.risk : undefined,
  }))
  return {
    pageSize: 'A4',
    pageMargins: [SIDE_MARGIN_PT, 42, SIDE_MARGIN_PT, 42],
    defaultStyle: { fontSize: 9, color: '#25302f' },
    styles: {
      title: { fontSize: 22, bold: true, color: HEADING_COLOR },
      h2: { fontSize: 13, bold: true, color: HEADING_COLOR, margin: [0, 15, 0, 6] },
      muted: { fontSize: 8, color: '#687775' },
    },
    content: [
      { text: 'LUFTARO · Расчётный отчёт', style: 'title' },
      { text: project.name, fontSize: 14, margin: [0, 4, 0, 2] },
      { text: `Сформирован ${madeAt} · ядро ${project.engineVersion}`, style: 'muted' },
      heading('Итог'),
      summary(project),
      heading('Расчётные участки'),
      ductTable(project),
      heading('Вентиляторы'),
      result.fanResults.length > 0
        ? result.fanResults.map(fan => fanLine(project, fan))
        : 'Места установки не заданы.',
      heading('Коллизии'),
      project.clashes.map(clashPair).join('; ') || 'Открытых коллизий не найдено.',
      heading('Допущения и предупреждения'),
      { ul: [...result.assumptions, ...remarks] },
      { text: ACOUSTIC_NOTE, color: WARNING_COLOR, margin: [0, 15, 0, 0] },
    ],
    pageBreakBefore: ({ style, startPosition }) => style === 'h2' && startPosition.top > LOWEST_HEADING_PT,
    footer: (page, pageCount) => ({
      text: `${page} / ${pageCount}`,
      style: 'muted',
      alignment: 'right',
      margin: [0, 0, SIDE_MARGIN_PT, 0],
    }),
  }
}

function heading(text: string): PdfContent {
  return { text, style: 'h2' }
}

function summary(project: ProjectFile): PdfContent {
  const { totalFlowM3s, requiredPressurePa } = requireResult(project)
  const { tone, lines } = statusOf(project)
  return {
    bold: true,
    columns: [
      `Расход\n${toM3h(totalFlowM3s).toFixed(0)} м³/ч`,
      `Требуемое давление\n${requiredPressurePa.toFixed(0)} Па`,
      { text: ['Статус', ...lines].join('\n'), color: STATUS_COLORS[tone] },
    ],
  }
}

function ductTable(project: ProjectFile): PdfContent {
  const rows = calculatedDucts(project).map(duct => [
    shortId(duct.segmentId),
    duct.flowM3h.toFixed(0),
    duct.sectionLabel,
    duct.velocityMs.toFixed(2),
    duct.pressureLossPa.toFixed(1),
  ])
  const body = [['Участок', 'м³/ч', 'Сечение', 'м/с', 'Па'], ...rows].map((cells, row) =>
    cells.map(
      (text, column) => ({ text, bold: row === 0, alignment: column === 0 ? 'left' : 'right' }) as const,
    ),
  )
  return {
    table: { headerRows: 1, widths: ['*', 'auto', 'auto', 'auto', 'auto'], body },
    layout: {
      hLineWidth: line => (line === 0 ? 0 : 0.5),
      hLineColor: line => (line === 1 ? HEADING_COLOR : '#cbd5da'),
      vLineWidth: () => 0,
      paddingLeft: column => (column === 0 ? 0 : 16),
      paddingRight: () => 0,
    },
  }
}

function fanLine(
  project: ProjectFile,
  { slotId, designation, flowM3s, pressurePa, speedRatio, powerW }: FanResult,
): string {
  const figures = [
    `${toM3h(flowM3s).toFixed(0)} м³/ч`,
    `${pressurePa.toFixed(0)} Па`,
    `${(speedRatio * 100).toFixed(0)} %`,
    `${powerW.toFixed(0)} Вт`,
  ]
  return `${systemOfObject(project, slotId)?.name} — ${designation}: ${figures.join(', ')}`
}

function clashPair({ firstObjectId, secondObjectId }: Clash): string {
  return `${shortId(firstObjectId)} / ${shortId(secondObjectId)}`
}
