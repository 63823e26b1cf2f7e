import { Button } from './button.tsx'
import styles from './switch-buttons.module.css'

interface SwitchButtonsProps<Value> {
  /** Accessible name of the group. */
  label: string
  value: Value
  options: readonly { value: Value; label: string }[]
  onChange: (value: Value) => void
}

/** A few buttons side by side, of which one is pressed. */
export function SwitchButtons<Value>({ label, value, options, onChange }: SwitchButtonsProps<Value>) {
  return (
    <fieldset aria-label={label} className={styles.group}>
      {options.map(option => (
        <Button
          key={option.label}
          aria-pressed={option.value === value}
          onClick={() => onChange(option.value)}
        >
          {option.label}
        </Button>
      ))}
    </fieldset>
  )
}
