import { Button, oncePerPress } from '@marlox/ui'
import { exportCalculationPdf, exportCalculationXlsx, exportIfc } from '@marlox/ventilation-core'
import { Box, FileSpreadsheet, FileText } from 'lucide-react'
import { useEditorStore } from '../../editor-context.ts'
import { failureMessage } from '../../shell/failure-message.ts'
import { saveBlobAs } from '../../shell/storage/downloads.ts'
import type { Notifying } from '../controls/panel-parts.tsx'
import styles from './results.module.css'

const EXPORTS = [
  { title: 'Отчёт', format: 'PDF', kind: 'PDF', Icon: FileText, write: exportCalculationPdf },
  { title: 'Таблицы', format: 'XLSX', kind: 'XLSX', Icon: FileSpreadsheet, write: exportCalculationXlsx },
  { title: 'Модель', format: 'IFC4', kind: 'IFC', Icon: Box, write: exportIfc },
]

export function ExportButtons({ notify }: Notifying) {
  const editor = useEditorStore()

  async function run({ kind, write }: (typeof EXPORTS)[number]) {
    try {
      saveBlobAs(await write(editor.getState().project))
      notify(`${kind} подготовлен`)
    } catch (failure) {
      notify(failureMessage(failure, 'Не удалось выполнить экспорт'))
    }
  }

  return (
    <div className={styles.exports}>
      {EXPORTS.map(entry => (
        <Button key={entry.kind} {...oncePerPress(() => run(entry))}>
          <entry.Icon size={18} strokeWidth={1.7} aria-hidden />
          {entry.title} <small>{entry.format}</small>
        </Button>
      ))}
    </div>
  )
}
