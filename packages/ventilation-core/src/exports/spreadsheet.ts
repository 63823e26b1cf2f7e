import { errorsFirst } from '../calculation/diagnostics.ts'
import { displayName, shortId } from '../document/display-name.ts'
import type { ProjectFile } from '../document/types.ts'
import { roundTo } from '../numbers.ts'
import { calculatedDucts, requireResult } from './calculated-ducts.ts'
import { type ExportedFile, safeFileName } from './exported-file.ts'
import { statusOf } from './status.ts'

const STATUS_LEVELS = { pass: 'info', warning: 'warning', risk: 'error' }

/** The ducts, the bill of materials and the diagnostics as a workbook of three sheets. */
export async function exportCalculationXlsx(project: ProjectFile): Promise<ExportedFile> {
  const { bom, diagnostics, createdAt } = requireResult(project)
  const { tone, lines } = statusOf(project)
  const { writeWorkbook } = await import('./workbook.ts')
  const tables = [
    {
      title: 'Расчёт участков',
      rows: calculatedDucts(project).map(duct => ({
        Участок: displayName(duct.segment),
        'Длина, м': roundTo(duct.lengthM, 3),
        'Расход, м³/ч': roundTo(duct.flowM3h, 1),
        'Сечение, мм': duct.sectionLabel,
        'Скорость, м/с': roundTo(duct.velocityMs, 2),
        'Потери, Па': roundTo(duct.pressureLossPa, 2),
        'Удельные потери, Па/м': roundTo(duct.frictionPaM, 3),
        'Режим размера': duct.segment.sizeMode === 'fixed' ? 'Фиксированный' : 'Автоподбор',
        'Определяющее условие': duct.limitingConstraint,
      })),
    },
    {
      title: 'Спецификация',
      rows: bom.map(({ group, name, quantity, unit, note = '' }) => ({
        Группа: group,
        Наименование: name,
        Количество: quantity,
        Единица: unit === 'pcs' ? 'шт.' : 'м',
        Примечание: note,
      })),
    },
    {
      title: 'Диагностика',
      rows: [
        { Уровень: STATUS_LEVELS[tone], Код: 'STATUS', Сообщение: lines.join(' · '), Объект: '' },
        ...errorsFirst(diagnostics).map(({ level, code, message, objectId = '' }) => ({
          Уровень: level,
          Код: code,
          Сообщение: message,
          Объект: objectId,
        })),
        ...project.clashes.map(({ firstObjectId, secondObjectId }) => ({
          Уровень: 'warning',
          Код: 'CLASH',
          Сообщение: `Коллизия: ${shortId(firstObjectId)} / ${shortId(secondObjectId)}.`,
          Объект: firstObjectId,
        })),
      ],
    },
  ]
  return {
    fileName: `${safeFileName(project.name)}.xlsx`,
    mediaType: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
    bytes: await writeWorkbook(tables, 'LUFTARO', new Date(createdAt)),
  }
}
