import { classNames } from '@marlox/ui'
import { formatMetres, formatMm } from '../language/number-formats.ts'
import { translate } from '../language/translate.ts'
import type { MaterialGroup } from './material-groups.ts'
import styles from './results-panel.module.css'

const FIGURE_COLUMNS = [
  'Использовано досок',
  'Раскроено деталей',
  'Полезное использование',
  'Рабочий остаток',
] as const

export function ResultSummary({ groups }: { groups: MaterialGroup[] }) {
  return (
    <section
      aria-label={translate('Краткая сводка раскроя')}
      className={classNames('ui-panel', styles.summary)}
    >
      <table className="ui-table">
        <thead>
          <tr>
            <th scope="col">{translate('Материал')}</th>
            {FIGURE_COLUMNS.map(column => (
              <th key={column} scope="col" className="is-number">
                {translate(column)}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {groups.map(group => (
            <tr key={group.materialId}>
              <th scope="row">{group.materialName}</th>
              <td className="is-number">{group.boardCount}</td>
              <td className="is-number">{group.partCount}</td>
              <td className="is-number">{formatMm(group.utilization)}%</td>
              <td className="is-number">
                {formatMetres(group.reusableMm)} {translate('пог. м')}
              </td>
            </tr>
          ))}
        </tbody>
      </table>
    </section>
  )
}
