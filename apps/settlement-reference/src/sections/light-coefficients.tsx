/*
 * Shows light climate coefficients as a table, with rows taken from the manifest and one column
 * for each group of the section. The two sources are joined by row number alone.
 */
import type { ReferenceManifest, ReferenceSection } from '@marlox/climate-selector'
import { formatFixed } from '@marlox/ui'
import { Fragment } from 'react'
import styles from './light-coefficients.module.css'
import { SectionTable } from './section-table.tsx'

interface LightCoefficientsProps {
  section: ReferenceSection
  manifest: ReferenceManifest
  compact?: boolean
}

export function LightCoefficients({ section, manifest, compact = false }: LightCoefficientsProps) {
  const coefficients = section.light?.coefficients
  const rows = manifest.lightCoefficientRows
  // Missing data shows nothing at all, whereas an empty list, handled next, is a known result and
  // gets a note.
  if (!coefficients || !rows) return null
  if (!coefficients.length) {
    return <p className="ui-note">Коэффициенты не определены: нет группы светового климата.</p>
  }
  // `values[i]` belongs to row i of the manifest, so both must keep the same order. A heading row
  // appears where the opening differs from that of the row before; the first row has none before
  // it and so gets one. Rows with the same opening must therefore stand together.
  return (
    <SectionTable compact={compact} label="Коэффициенты светового климата по таблице 5.1">
      <caption>Коэффициенты m · табл. 5.1</caption>
      <thead>
        <tr>
          <th scope="col">Ориентация</th>
          {coefficients.map(({ group }) => (
            <th key={group} scope="col" className="is-number">
              {coefficients.length > 1 ? `m · гр. ${group}` : 'm'}
            </th>
          ))}
        </tr>
      </thead>
      <tbody>
        {rows.map(({ opening, orientation }, i) => (
          <Fragment key={`${opening} ${orientation}`}>
            {opening !== rows[i - 1]?.opening && (
              <tr>
                <th scope="colgroup" colSpan={coefficients.length + 1} className={styles.opening}>
                  {opening}
                </th>
              </tr>
            )}
            <tr>
              <th scope="row">{orientation === '-' ? 'Любая' : orientation.replaceAll('-', '–')}</th>
              {coefficients.map(({ group, values }) => (
                <td key={group} className="is-number">
                  {formatFixed(values[i])}
                </td>
              ))}
            </tr>
          </Fragment>
        ))}
      </tbody>
    </SectionTable>
  )
}
