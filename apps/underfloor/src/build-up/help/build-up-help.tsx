/*
 * Shows a row's label with a help button, and behind the button a dialog about the layer. The
 * dialog takes its texts from `buildUpExplanation` and its table from `buildUpComparison`, both
 * worked out from the same section, so the figures in the text and in the table describe the same
 * floor. Nothing is stored here except whether the dialog is open.
 */
import { IconButton, ModalDialog } from '@marlox/ui'
import type { FloorSection } from '@marlox/underfloor-core'
import { CircleHelp } from 'lucide-react'
import { useState } from 'react'
import type { BuildUpLayer } from '../build-up-layer.ts'
import styles from './build-up-help.module.css'
import { buildUpComparison, type Comparison } from './comparison.ts'
import { buildUpExplanation, helpNumber } from './explanation.ts'

interface BuildUpHelpProps {
  /**
   * Serves three times: as the visible label, inside the button's accessible name and as the title
   * of the dialog.
   */
  label: string
  kind: BuildUpLayer
  section: FloorSection
}

/** The label of a row, with the button that explains its layer. */
export function BuildUpHelp(props: BuildUpHelpProps) {
  // The dialog is mounted only while this is true, so a closed one costs no calculation of its
  // texts or table.
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <span className={styles.label}>
        <IconButton label={`О параметре «${props.label}»`} onClick={() => setOpen(true)}>
          <CircleHelp size={14} aria-hidden />
        </IconButton>
        {props.label}
      </span>
      {isOpen && <LayerDialog {...props} onClose={() => setOpen(false)} />}
    </>
  )
}

function LayerDialog({ label, kind, section, onClose }: BuildUpHelpProps & { onClose: () => void }) {
  const { description, values, detail, source } = buildUpExplanation(kind, section)
  // Undefined for the two air rows, which have no materials to compare; the table and its note are
  // then left out.
  const comparison = buildUpComparison(kind, section)
  return (
    <ModalDialog
      title={label}
      description={description}
      closeLabel="Закрыть пояснение материала"
      onClose={onClose}
      className={styles.dialog}
    >
      <div className={styles.body}>
        <p className={styles.values}>{values}</p>
        {comparison && <ComparisonTable {...comparison} />}
        {comparison?.note && <p className="ui-note">{comparison.note}</p>}
        <p>{detail}</p>
        {source && (
          <p className="ui-note">
            Источник: <cite>{source}</cite>
          </p>
        )}
      </div>
    </ModalDialog>
  )
}

function ComparisonTable({ thicknessMm, rows }: Comparison) {
  // A missing common thickness is the sign for coverings. It switches the caption and adds the
  // column with glue or underlay, so a new comparison without `thicknessMm` would be shown as one
  // of coverings.
  const isOfCoverings = thicknessMm === undefined
  return (
    <table className="ui-table">
      <caption>
        {isOfCoverings
          ? 'Сравнение покрытий с доступными толщинами.'
          : `Сравнение при толщине ${helpNumber(thicknessMm)} мм.`}
        {rows.some(row => row.selected) && ' Выбранный вариант выделен.'}
      </caption>
      <thead>
        <tr>
          <th scope="col">Материал</th>
          <th scope="col" className="is-number">
            λ, Вт/(м·К)
          </th>
          <th scope="col" className="is-number">
            R, м²·К/Вт
          </th>
          {isOfCoverings && (
            <th scope="col" className={styles.total}>
              R с клеем / подложкой, м²·К/Вт
            </th>
          )}
        </tr>
      </thead>
      <tbody>
        {rows.map(row => (
          <tr key={row.label} className={row.selected ? 'is-selected' : undefined}>
            <th scope="row">
              {row.label}
              {row.support && <small>{row.support}</small>}
            </th>
            <td className="is-number">{helpNumber(row.conductivity)}</td>
            <td className="is-number" title={row.issue}>
              {helpNumber(row.resistance)}
            </td>
            {isOfCoverings && <td className="is-number">{helpNumber(row.totalResistance)}</td>}
          </tr>
        ))}
      </tbody>
    </table>
  )
}
