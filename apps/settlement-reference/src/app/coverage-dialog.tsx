import type { ReferenceManifest, SectionStatus } from '@marlox/climate-selector'
import { classNames, counted, formatUpTo, ModalDialog } from '@marlox/ui'
import { SECTION_IDS } from '../data/section-ids.ts'
import { METHOD_LABELS, SECTION_TITLES, unbroken } from '../sections/section-texts.ts'
import { SourceLink } from '../sections/source-link.tsx'
import styles from './coverage-dialog.module.css'

const COLUMNS: [SectionStatus, string][] = [
  ['available', 'Доступно'],
  ['ambiguous', 'Неоднозначно'],
  ['missing', 'Нет данных'],
  ['not-applicable', 'Неприменимо'],
]

interface CoverageDialogProps {
  manifest: ReferenceManifest
  onClose: () => void
}

/** What the current release holds and where it comes from. */
export function CoverageDialog({ manifest, onClose }: CoverageDialogProps) {
  return (
    <ModalDialog
      title="Покрытие и происхождение"
      closeLabel="Закрыть окно о данных"
      onClose={onClose}
      size="wide"
    >
      <p>
        {counted(manifest.total, 'запись', 'записи', 'записей')}. Выпуск {manifest.version}. Каталог содержит
        географические неоднозначности; нормативные пункты без однозначной привязки сохранены отдельно.
      </p>
      <table className={classNames('ui-table', styles.counts)}>
        <thead>
          <tr>
            <th scope="col">Раздел</th>
            {COLUMNS.map(([status, title]) => (
              <th key={status} scope="col" className="is-number">
                {title}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {SECTION_IDS.map(id => (
            <tr key={id}>
              <th scope="row">{SECTION_TITLES[id]}</th>
              {COLUMNS.map(([status]) => (
                <td key={status} className="is-number">
                  {formatUpTo(manifest.coverage?.[id]?.[status] ?? 0, 0)}
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
      {manifest.sources.map(source => (
        <p key={source.id} className={styles.source}>
          <SourceLink source={source} /> · {source.edition} · {METHOD_LABELS[source.method]}
          <br />
          <small>{source.note && unbroken(source.note)}</small>
        </p>
      ))}
    </ModalDialog>
  )
}
