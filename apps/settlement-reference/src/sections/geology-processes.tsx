/*
 * Lists the geological processes of a section in a table whose rows open the matching map. The
 * list can be narrowed to one map's layer, to the few processes of a compact card, or by both at
 * once. Uncertain readings get a remark from `doubt`.
 */
import type { GeologyProcess, ReferenceSection } from '@marlox/climate-selector'
import { Button, classNames } from '@marlox/ui'
import styles from './geology-processes.module.css'
import { SectionTable } from './section-table.tsx'

/** The processes that a card has room for. */
const COMPACT_PROCESSES = ['landslide', 'karst', 'permafrost']

interface GeologyProcessesProps {
  section: ReferenceSection
  /** Shows the map of the process with this index in the section. */
  onMap: (process: number) => void
  compact?: boolean
  /** Limits the table to the process of one map. */
  activeLayer?: string
}

export function GeologyProcesses({ section, onMap, compact = false, activeLayer }: GeologyProcessesProps) {
  if (!section.geology) return null
  // The index is taken before the filters, because `onMap` expects the position in the section's
  // full list: if only the third process is left, its row still passes 2.
  const shown = section.geology.processes
    .map((process, index) => ({ process, index }))
    .filter(({ process }) => !activeLayer || process.layer === activeLayer)
    .filter(({ process }) => !compact || COMPACT_PROCESSES.includes(process.id))
  return (
    <div className={classNames(styles.processes, compact && styles.compact)}>
      <p className="ui-note">СП 115 · 9 карт · 1:35 000 000</p>
      <SectionTable compact={compact} label="Геологические процессы и грунты">
        <tbody>
          {shown.map(({ process, index }) => (
            <tr
              key={process.id}
              onClick={event => {
                // Keeps the click from also setting off a handler on an element around the table.
                // The button has no handler of its own: its click, from the keyboard too, rises to
                // the row.
                event.stopPropagation()
                onMap(index)
              }}
            >
              <th scope="row">
                <Button variant="link" aria-label={`Открыть карту: ${process.title}`}>
                  {compact && process.id === 'permafrost' ? 'Мерзлота' : process.title} ↗
                </Button>
              </th>
              <td>
                {process.value || 'Нет данных'}
                {process.status === 'ambiguous' && <small>{doubt(process, compact)}</small>}
                {process.id === 'suffosion' && <small>Химическая суффозия (штриховка) не определена</small>}
              </td>
            </tr>
          ))}
        </tbody>
      </SectionTable>
      <p className="ui-note">
        {compact && 'Все 9 процессов — в подробностях. '}Не выделено на карте ≠ отсутствие опасности
      </p>
    </div>
  )
}

function doubt({ alternatives = [] }: GeologyProcess, compact: boolean): string {
  // One alternative is no choice to show, so a general remark takes its place. With two, A and B,
  // a compact card reads "У границы: A / B".
  if (alternatives.length < 2) return 'Требует сверки с оригиналом'
  return `${compact ? 'У границы' : 'В пределах погрешности привязки'}: ${alternatives.join(' / ')}`
}
