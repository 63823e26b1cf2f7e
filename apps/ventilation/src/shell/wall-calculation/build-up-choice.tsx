import { Button, counted } from '@marlox/ui'
import { type EnvelopeCalculation, shortId } from '@marlox/ventilation-core'
import { enabledLayers } from '../../wall-calculator/engine/working-layers.ts'
import { CalculatorHeader } from '../../wall-calculator/frame/calculator-header.tsx'
import styles from './build-up-choice.module.css'
import type { BuildUp } from './build-ups.ts'

interface BuildUpChoiceProps {
  choices: readonly BuildUp[]
  /** With nothing for a new calculation. */
  onChoose: (calculation?: EnvelopeCalculation) => void
  onCancel: () => void
}

export function BuildUpChoice({ choices, onChoose, onCancel }: BuildUpChoiceProps) {
  return (
    <>
      <CalculatorHeader />
      <div className={styles.choice}>
        <h3>У выбранных стен разные составы</h3>
        <p>
          Выберите стену, состав которой станет исходным для общего расчёта, или начните с нового состава.
        </p>
        {choices.map(({ wallId, calculation }) => (
          <Button key={wallId} className={styles.wall} onClick={() => onChoose(calculation)}>
            <b>Стена {shortId(wallId)}</b>
            <small>
              {calculation.input.name} ·{' '}
              {counted(enabledLayers(calculation.input).length, 'слой', 'слоя', 'слоёв')}
            </small>
          </Button>
        ))}
        <footer className="ui-dialog-actions">
          <Button onClick={onCancel}>Отмена</Button>
          <Button variant="primary" onClick={() => onChoose()}>
            Новый расчёт
          </Button>
        </footer>
      </div>
    </>
  )
}
