/*
 * Draws the row of controls that start a calculation, pause it and move its offcuts to the
 * warehouse. It holds no state of its own: the flags and the order come in as props, and presses
 * go out through the callbacks. `searching` decides whether the main place holds the pause button
 * or the start button. The transfer button also reads the order, since `canTransfer` can block it
 * and `transferredAt` switches its icon and text.
 */
import { Button, oncePerPress } from '@marlox/ui'
import { Check, PackagePlus, Pause, Scissors } from 'lucide-react'
import type { Ref } from 'react'
import { ContextHelpButton } from '../../controls/context-help-button.tsx'
import { translate } from '../../language/translate.ts'
import type { CuttingOrder } from '../../model/order.ts'
import { canTransfer } from '../../warehouse/transfer.ts'
import styles from './run.module.css'

interface CalculationBarProps {
  ref: Ref<HTMLDivElement>
  order: CuttingOrder
  /**
   * Blocks starting and transferring, but not pausing, which depends on `pausing` alone.
   */
  busy: boolean
  searching: boolean
  /**
   * Disables the pause button while an earlier pause still waits for its answer.
   */
  pausing: boolean
  onCalculate: () => void
  onPause: () => void
  onTransfer: () => void
  onHelp: () => void
}

export function CalculationBar({
  ref,
  order,
  busy,
  searching,
  pausing,
  onCalculate,
  onPause,
  onTransfer,
  onHelp,
}: CalculationBarProps) {
  return (
    <div ref={ref} className={styles.bar}>
      <ContextHelpButton label={translate('Подсказка о расчёте')} onClick={onHelp} />
      {/* One press of the button that starts a search must not pause it as well: both stand in the same place. */}
      {searching ? (
        <Button variant="primary" className={styles.main} disabled={pausing} {...oncePerPress(onPause)}>
          <Pause size={16} aria-hidden /> {translate(pausing ? 'Приостанавливаем…' : 'Остановить поиск')}
        </Button>
      ) : (
        <Button variant="primary" className={styles.main} disabled={busy} {...oncePerPress(onCalculate)}>
          <Scissors size={16} aria-hidden /> {translate('Рассчитать раскрой')}
        </Button>
      )}
      <Button
        className={styles.transfer}
        disabled={busy || !canTransfer(order)}
        {...oncePerPress(onTransfer)}
      >
        {order.transferredAt ? <Check size={16} aria-hidden /> : <PackagePlus size={16} aria-hidden />}
        {order.transferredAt ? 'Остатки перемещены на склад' : 'Переместить остатки на склад'}
      </Button>
    </div>
  )
}
