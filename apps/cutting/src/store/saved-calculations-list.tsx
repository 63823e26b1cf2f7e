import { Button, EmptyState, IconButton, oncePerPress, PanelHeading } from '@marlox/ui'
import { Trash2 } from 'lucide-react'
import { memo } from 'react'
import { Badge } from '../controls/badge.tsx'
import { currentLocale } from '../language/current-language.ts'
import { translate } from '../language/translate.ts'
import { useLanguage } from '../language/use-language.ts'
import type { SavedCalculation } from '../model/workspace.ts'
import styles from './saved-calculations-list.module.css'

interface SavedCalculationsListProps {
  entries?: SavedCalculation[]
  busy: boolean
  onOpen: (id: string) => void
  onDelete: (id: string) => void
}

export const SavedCalculationsList = memo(function SavedCalculationsList({
  entries = [],
  busy,
  onOpen,
  onDelete,
}: SavedCalculationsListProps) {
  useLanguage()
  const time = new Intl.DateTimeFormat(currentLocale(), { dateStyle: 'short', timeStyle: 'short' })
  return (
    <section className="ui-panel" aria-label={translate('Сохранённые расчёты')}>
      <PanelHeading title={translate('Мои расчёты')}>
        <Badge tone="quiet">{entries.length}</Badge>
      </PanelHeading>
      {entries.length === 0 ? (
        <EmptyState
          title={translate(
            'Пока нет сохранённых расчётов. Сохраните текущий ввод и раскрой кнопкой «Сохранить результат расчёта».',
          )}
        />
      ) : (
        <table className={`ui-table ${styles.table}`}>
          <thead>
            <tr>
              <th>{translate('Название')}</th>
              <th>{translate('Сохранено')}</th>
              <th>
                <span className="ui-hidden">{translate('Удалить')}</span>
              </th>
            </tr>
          </thead>
          <tbody>
            {entries.map(({ id, name, savedAt }) => (
              <tr key={id}>
                <td>
                  <Button variant="link" disabled={busy} onClick={() => onOpen(id)}>
                    {name}
                  </Button>
                </td>
                <td>
                  <time dateTime={savedAt}>{time.format(new Date(savedAt))}</time>
                </td>
                <td>
                  <IconButton
                    label={translate('Удалить расчёт «{0}»', name)}
                    disabled={busy}
                    {...oncePerPress(() => onDelete(id))}
                  >
                    <Trash2 size={15} aria-hidden />
                  </IconButton>
                </td>
              </tr>
            ))}
          </tbody>
        </table>
      )}
    </section>
  )
})
