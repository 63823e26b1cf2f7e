/*
 * Tells how many walls are selected and offers to apply the calculation to them or to cancel. The
 * choice about thickness is kept here and reaches the parent only as the argument of `onApply`.
 */
import { Button, Checkbox, counted } from '@marlox/ui'
import { useState } from 'react'
import { formatWallNumber } from '../wall-numbers.ts'
import styles from './frame.module.css'

interface EmbeddedFooterProps {
  selectedCount: number
  thicknessMm: number
  valid: boolean
  onApply: (changeThickness: boolean) => void
  onCancel?: () => void
}

export function EmbeddedFooter({
  selectedCount,
  thicknessMm,
  valid,
  onApply,
  onCancel,
}: EmbeddedFooterProps) {
  // Unticked at first, so a change of the geometry has to be asked for.
  const [changeThickness, setChangeThickness] = useState(false)
  return (
    <footer className={styles.footer}>
      <span>{counted(selectedCount, 'стена', 'стены', 'стен')}</span>
      <Checkbox checked={changeThickness} onChange={setChangeThickness}>
        Изменить геометрическую толщину на {formatWallNumber(thicknessMm, 0)} мм
      </Checkbox>
      <Button onClick={onCancel}>Отмена</Button>
      <Button variant="primary" disabled={!valid} onClick={() => onApply(changeThickness)}>
        Применить к выбранным
      </Button>
    </footer>
  )
}
