/*
 * Renders the editable list of stock lengths with their quantity, material and cutting allowances.
 * StockTable draws the frame and the notes, and a memoized line for each row sends its edits back
 * through StockEdits as the row's id with a patch. A row with warehouse data has part of its cells
 * locked and wears a badge, while its cutting settings stay open to edits.
 */
import { DEFAULT_KERF_MM, DEFAULT_MIN_REMNANT_MM, isBlankStockRow, type StockRow } from '@marlox/cutting-core'
import { memo } from 'react'
import { Badge } from '../../controls/badge.tsx'
import { translate } from '../../language/translate.ts'
import { useLanguage } from '../../language/use-language.ts'
import { RemoveRowButton, TextField } from './cells.tsx'
import { NumberField } from './number-field.tsx'
import styles from './table.module.css'
import { TableFrame } from './table-frame.tsx'

export interface StockEdits {
  /**
   * The patch holds just the field that was edited, so the receiver has to merge it into the
   * stored row.
   */
  onStock: (id: string, patch: Partial<StockRow>) => Promise<void>
  onRemoveStock: (id: string) => void
}

export function StockTable({ rows, busy, edits }: { rows: StockRow[]; busy: boolean; edits: StockEdits }) {
  const head = (
    <>
      <th className={styles.number}>{translate('Длина')}</th>
      <th className={styles.number}>{translate('Количество')}</th>
      <th>{translate('Материал')}</th>
      <th className={styles.number}>{translate('Ширина реза')}</th>
      <th
        className={styles.number}
        title={translate('Расстояние от исходного края до начала полезного материала, включая начальный рез')}
      >
        {translate('Торцевание')}
      </th>
      <th className={styles.number}>{translate('Деловой остаток')}</th>
    </>
  )
  return (
    <>
      <TableFrame kind="stocks" label={translate('Заготовки')} busy={busy} head={head}>
        {rows.map((row, index) => (
          <StockLine key={row.id} row={row} number={index + 1} edits={edits} />
        ))}
      </TableFrame>
      <p className={styles.note}>
        <span>{translate('Количество 0 — без ограничения')} ∞</span>
        <span className={styles.units}>{translate('Все размеры в миллиметрах.')}</span>
      </p>
    </>
  )
}

/**
 * The kerf and remnant cells show the default constants as placeholders when empty. Clearing such
 * a cell reports null, not the default number, so whoever reads the row has to supply the default.
 */
const StockLine = memo(function StockLine({
  row,
  number,
  edits,
}: {
  row: StockRow
  number: number
  edits: StockEdits
}) {
  // No prop changes with the language, so memo alone would keep the old texts on screen. This call
  // is what ties the line to a language switch.
  useLanguage()
  const change = (patch: Partial<StockRow>) => edits.onStock(row.id, patch)
  // Having warehouse data locks length, quantity and material. Whether that data has a sessionId
  // then decides between the two badges. A taken row can still be removed.
  const taken = row.warehouse !== undefined
  const blank = isBlankStockRow(row)
  // A stored quantity of -1 is passed on as 0, which zeroAsEmpty turns into an empty cell showing
  // the ∞ placeholder. Typing 5 reports 5, and clearing the cell again reports 0, neither null nor
  // -1. The delete button is left out for blank rows and for those flagged pristineDefault.
  return (
    <tr className={taken ? styles.taken : undefined}>
      <td>
        <NumberField
          label={translate('Длина заготовки {0}', number)}
          value={row.lengthMm}
          min={0.1}
          disabled={taken}
          emptyWarning={blank ? undefined : translate('Укажите длину.')}
          onChange={lengthMm => change({ lengthMm })}
        />
      </td>
      <td>
        <NumberField
          label={translate('Количество заготовки {0}', number)}
          value={row.quantity === -1 ? 0 : row.quantity}
          integer
          zeroAsEmpty
          placeholder="∞"
          disabled={taken}
          onChange={quantity => change({ quantity })}
        />
      </td>
      <td>
        <TextField
          label={translate('Материал заготовки {0}', number)}
          value={row.material}
          placeholder={translate('По умолчанию')}
          disabled={taken}
          onChange={material => change({ material })}
        />
        {row.warehouse?.sessionId && <Badge tone="pass">Взяты со склада</Badge>}
        {taken && !row.warehouse?.sessionId && <Badge tone="warning">Не взяты / отсутствуют на складе</Badge>}
      </td>
      <td>
        <NumberField
          label={translate('Ширина реза заготовки {0}', number)}
          value={row.kerfMm}
          placeholder={String(DEFAULT_KERF_MM)}
          onChange={kerfMm => change({ kerfMm })}
        />
      </td>
      <td>
        <NumberField
          label={translate('Торцевание заготовки {0}', number)}
          value={row.trimMm}
          placeholder="0"
          onChange={trimMm => change({ trimMm })}
        />
      </td>
      <td>
        <NumberField
          label={translate('Деловой остаток заготовки {0}', number)}
          value={row.minRemnantMm}
          placeholder={String(DEFAULT_MIN_REMNANT_MM)}
          onChange={minRemnantMm => change({ minRemnantMm })}
        />
      </td>
      <td>
        {!row.pristineDefault && !blank && (
          <RemoveRowButton
            label={translate('Удалить заготовку {0}', number)}
            onClick={() => edits.onRemoveStock(row.id)}
          />
        )}
      </td>
    </tr>
  )
})
