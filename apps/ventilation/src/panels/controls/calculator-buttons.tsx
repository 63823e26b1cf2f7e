import { Button, IconButton } from '@marlox/ui'
import { Calculator, ClipboardPaste, Copy, Trash2 } from 'lucide-react'
import styles from './panel.module.css'

const COMING_LATER = [
  { label: 'Копировать характеристики — появится позже', Icon: Copy },
  { label: 'Вставить характеристики — появится позже', Icon: ClipboardPaste },
  { label: 'Удалить характеристики — появится позже', Icon: Trash2 },
]

export function WallCalculatorActions({ onOpen }: { onOpen: () => void }) {
  return (
    <div className={styles.calculator}>
      <Button onClick={onOpen}>
        <Calculator size={15} aria-hidden />
        Теплотехнический калькулятор
      </Button>
      <fieldset aria-label="Характеристики стены">
        {COMING_LATER.map(({ label, Icon }) => (
          <IconButton key={label} label={label} disabled>
            <Icon size={15} aria-hidden />
          </IconButton>
        ))}
      </fieldset>
    </div>
  )
}

export function WindowCalculationButton() {
  return (
    <Button disabled title="Расчёт окна появится позже">
      <Calculator size={15} aria-hidden />
      Расчёт окна
    </Button>
  )
}
