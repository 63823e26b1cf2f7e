/*
 * Renders the editable list of parts and the note under it. Rows go down from PartTable to
 * memoized lines, and an edit comes back through PartEdits as the row's id with a patch of the
 * changed field, so no row state is kept here. Parts that are too short arrive as a lookup from
 * row id to least length, which marks their length cells and raises one alert in the note. Enter
 * is handled once, at the table, for the fields of every row.
 */
import { isBlankPartRow, MAX_ROW_PIECES, type PartRow } from '@marlox/cutting-core'
import { type KeyboardEvent, memo } from 'react'
import { formatMm, formatMmPlain } from '../../language/number-formats.ts'
import { translate } from '../../language/translate.ts'
import { useLanguage } from '../../language/use-language.ts'
import type { ShortParts } from '../../model/short-parts.ts'
import { RemoveRowButton, TextField } from './cells.tsx'
import { NumberField } from './number-field.tsx'
import styles from './table.module.css'
import { TableFrame } from './table-frame.tsx'

export interface PartEdits {
  onPart: (id: string, patch: Partial<PartRow>) => Promise<void>
  onRemovePart: (id: string) => void
  onPartLengthCommit: (id: string) => void
}

interface PartTableProps {
  rows: PartRow[]
  /** Pieces that enter the calculation. */
  pieceCount: number
  shortParts: ShortParts
  busy: boolean
  edits: PartEdits
}

function shortPartText(minimumMm: number): string {
  return translate(
    'Деталь меньше 0,5% от длины заготовки. Установите длину {0} мм или более.',
    formatMmPlain(minimumMm),
  )
}

/** Enter leads on to the next field, with Shift back, but never out of a field that is invalid. */
function moveOnEnter(event: KeyboardEvent<HTMLTableElement>) {
  // The target is the element that had the focus, while currentTarget below is the table. Enter on
  // a delete button leaves here before preventDefault and still presses it, and so does an Enter
  // that ends an input method's composition.
  const field = event.target
  if (event.key !== 'Enter' || event.nativeEvent.isComposing || !(field instanceof HTMLInputElement)) return
  event.preventDefault()
  // NumberField sets its fault as custom validity, so this call shows that message and returns
  // false, and the focus stays in the cell.
  if (!field.reportValidity()) return
  const fields = [...event.currentTarget.querySelectorAll<HTMLInputElement>('input:enabled')]
  // With Shift on the first field the index is -1, and on the last field without Shift it equals
  // the length. Both give undefined, and the focus stays put.
  const next = fields[fields.indexOf(field) + (event.shiftKey ? -1 : 1)]
  next?.focus()
  next?.select()
}

export function PartTable({ rows, pieceCount, shortParts, busy, edits }: PartTableProps) {
  // However many parts are short, the note names the first one's minimum. With no short part this
  // is undefined and the alert is left out.
  const [firstMinimumMm] = shortParts.values()
  const head = (
    <>
      <th className={styles.number}>{translate('Длина')}</th>
      <th className={styles.number}>{translate('Кол-во')}</th>
      <th>{translate('Материал')}</th>
      <th>{translate('Описание')}</th>
    </>
  )
  return (
    <>
      <TableFrame kind="parts" label={translate('Детали')} busy={busy} head={head} onKeyDown={moveOnEnter}>
        {rows.map((row, index) => (
          <PartLine
            key={row.id}
            row={row}
            number={index + 1}
            minimumMm={shortParts.get(row.id)}
            edits={edits}
          />
        ))}
      </TableFrame>
      <p className={styles.note}>
        <span>
          <b>{formatMm(pieceCount)}</b> {translate('{0|деталь|детали|деталей} в расчёте', pieceCount)}
        </span>
        {firstMinimumMm !== undefined && (
          <span role="alert" className="ui-tone-risk">
            {shortPartText(firstMinimumMm)}
          </span>
        )}
      </p>
    </>
  )
}

interface PartLineProps {
  row: PartRow
  number: number
  /** The least length, when the part is shorter. */
  minimumMm: number | undefined
  edits: PartEdits
}

/**
 * Because of memo, a row renders again for its parent only when a prop changes identity, so an
 * edited row must be a new object and edits should stay the same object between renders.
 */
const PartLine = memo(function PartLine({ row, number, minimumMm, edits }: PartLineProps) {
  useLanguage()
  const change = (patch: Partial<PartRow>) => edits.onPart(row.id, patch)
  const blank = isBlankPartRow(row)
  const leftOut = translate(
    'Деталь не участвует в расчёте. Расчёт можно запустить, но эта деталь не попадёт в раскрой.',
  )
  // Empty cells of a blank row carry no warning. In any other row an empty length or quantity
  // does, and a quantity of 0 does as well: it is a valid number, so it is reported and marked as
  // a warning, not as an error.
  const emptyWarning = blank ? undefined : leftOut
  return (
    <tr>
      <td>
        <NumberField
          label={translate('Длина детали {0}', number)}
          value={row.lengthMm}
          min={0.1}
          emptyWarning={emptyWarning}
          calculationError={minimumMm === undefined ? undefined : shortPartText(minimumMm)}
          onChange={lengthMm => change({ lengthMm })}
          onCommit={() => edits.onPartLengthCommit(row.id)}
        />
      </td>
      <td>
        <NumberField
          label={translate('Количество детали {0}', number)}
          value={row.quantity}
          integer
          max={MAX_ROW_PIECES}
          zeroWarning={leftOut}
          emptyWarning={emptyWarning}
          onChange={quantity => change({ quantity })}
        />
      </td>
      <td>
        <TextField
          label={translate('Материал детали {0}', number)}
          value={row.material}
          placeholder={translate('По умолчанию')}
          onChange={material => change({ material })}
        />
      </td>
      <td>
        <TextField
          label={translate('Описание детали {0}', number)}
          value={row.description}
          onChange={description => change({ description })}
        />
      </td>
      <td>
        {!blank && (
          <RemoveRowButton
            label={translate('Удалить деталь {0}', number)}
            onClick={() => edits.onRemovePart(row.id)}
          />
        )}
      </td>
    </tr>
  )
})
