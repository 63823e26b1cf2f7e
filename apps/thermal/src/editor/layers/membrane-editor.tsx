import {
  type EnvelopeLayer,
  editMembraneField,
  membraneFieldValues,
  tableVaporResistance,
  withMembraneResistance,
} from '@marlox/thermal-core'
import { Button, NumberField, TextInput } from '@marlox/ui'
import { useEffect, useRef, useState } from 'react'
import { linkTo } from '../../library/links.ts'
import { amountFault } from '../../texts/field-faults.ts'

interface MembraneEditorProps {
  layer: EnvelopeLayer
  onApply: (layer: EnvelopeLayer) => void
  onClose: () => void
}

/** Takes a membrane's vapour resistance as Rп or as Sd, whichever its data sheet gives, and its mass. */
export function MembraneEditor({ layer, onApply, onClose }: MembraneEditorProps) {
  const [fields, setFields] = useState(() => membraneFieldValues(tableVaporResistance(layer)))
  const [surfaceMassKgM2, setSurfaceMass] = useState(layer.surfaceMassKgM2)
  const massFault = amountFault(Number.isNaN(surfaceMassKgM2) ? undefined : surfaceMassKgM2)
  const isComplete = fields.value !== undefined && massFault === undefined
  const first = useRef<HTMLInputElement>(null)
  useEffect(() => {
    first.current!.focus()
    first.current!.select()
  }, [])
  const basis = linkTo('membrane-conversion').url

  return (
    <form
      className="thermal-membrane"
      onSubmit={event => {
        event.preventDefault()
        if (isComplete) onApply({ ...withMembraneResistance(layer, fields.value), surfaceMassKgM2 })
      }}
    >
      <h3>{layer.name}</h3>
      <p>Введите Sd или Rп из паспорта материала. Второе значение пересчитается автоматически.</p>
      <div className="thermal-membrane-fields">
        <label className="ui-field">
          <span className="ui-field-caption">Эквивалентная толщина воздуха</span>
          <b>Sd, м</b>
          <TextInput
            ref={first}
            numeric
            label="Sd, м"
            value={fields.sd}
            onChange={typed => setFields(editMembraneField('sd', typed))}
          />
        </label>
        <label className="ui-field">
          <span className="ui-field-caption">Сопротивление паропроницанию</span>
          <b>Rп, м²·ч·Па/мг</b>
          <TextInput
            numeric
            label="Rп, м²·ч·Па/мг"
            value={fields.resistance}
            onChange={typed => setFields(editMembraneField('resistance', typed))}
          />
        </label>
      </div>
      <p className="ui-note">
        Чем больше Sd или Rп, тем меньше пара проходит через мембрану. Пересчёт приближённый: Rп ≈ Sd / 0,72
        при 23 °C. Если в паспорте указано Rп, вводите его напрямую.{' '}
        {basis && (
          <a href={basis} target="_blank" rel="noreferrer">
            Основание пересчёта
          </a>
        )}
      </p>
      <NumberField
        label="Масса по паспорту, кг/м²"
        optional
        min={0}
        step={0.01}
        value={surfaceMassKgM2}
        fault={massFault}
        onChange={setSurfaceMass}
      />
      {fields.value === undefined && (
        <p role="status" className="ui-message is-warning">
          Укажите положительное число в любом из двух полей.
        </p>
      )}
      <footer className="ui-dialog-actions">
        <Button onClick={onClose}>Отмена</Button>
        <Button type="submit" variant="primary" disabled={!isComplete}>
          Применить
        </Button>
      </footer>
    </form>
  )
}
