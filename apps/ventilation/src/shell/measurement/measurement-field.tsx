import { MISSING_VALUE, TextInput } from '@marlox/ui'
import type { Measurement } from '@marlox/ventilation-core'
import { useId, useLayoutEffect, useRef } from 'react'
import { useEditor } from '../../editor-context.ts'
import { useScreen, useStudio } from '../studio-context.ts'
import { handleFieldKey } from './field-keys.ts'
import styles from './measurement-field.module.css'
import { filterMeasurementText, formatMeasurementText, isMisspelt } from './measurement-text.ts'
import { dropTypedText } from './typed-text.ts'

/** Shows what the tool measures, and takes an exact value in its place. */
export function MeasurementField() {
  const studio = useStudio()
  const measurement = useEditor(state => state.measurement)
  const typedText = useScreen(state => state.typedText)
  const input = useRef<HTMLInputElement>(null)
  const onlyLookedAt = useRef(false)
  const id = useId()
  const editable = measurement?.editable ?? false
  const isVector = measurement?.inputKind === 'wall-vector'
  const caption = measurement?.label ?? 'Измерение'
  const liveText = measurement ? formatMeasurementText(measurement) : MISSING_VALUE

  // After Enter the focus stays here: the next value replaces the live one, it doesn't go on from its digits.
  useLayoutEffect(() => {
    const showsLiveValue = editable && typedText === undefined && liveText !== ''
    if (showsLiveValue && document.activeElement === input.current) input.current?.select()
  }, [editable, typedText, liveText])

  /** A value that was only looked at must not go on hiding the live one, nor count from another end. */
  function dropUntypedText() {
    if (onlyLookedAt.current) dropTypedText(studio)
  }

  return (
    <div className={styles.field} data-editable={editable} data-typed={typedText !== undefined}>
      <label htmlFor={id}>{caption}</label>
      <TextInput
        ref={input}
        id={id}
        data-measurement-field
        label={caption}
        title={tooltipOf(measurement)}
        numeric
        inputMode={isVector ? 'decimal' : 'numeric'}
        readOnly={!editable}
        invalid={isMisspelt(typedText ?? '', measurement?.inputKind)}
        value={typedText ?? liveText}
        onChange={text => {
          onlyLookedAt.current = false
          studio.screen.setState({ typedText: filterMeasurementText(text, measurement?.inputKind) })
        }}
        onFocus={event => {
          if (!editable) return
          onlyLookedAt.current = true
          studio.screen.setState({ typedText: liveText })
          // What was typed before the field had the focus gives way to the live value now, not at the next render.
          event.currentTarget.value = liveText
          event.currentTarget.select()
        }}
        onBlur={dropUntypedText}
        onKeyDown={event => {
          if (event.key === 'Tab') dropUntypedText()
          handleFieldKey(studio, event)
        }}
      />
      <span className="ui-unit">{isVector ? 'мм; °' : 'мм'}</span>
    </div>
  )
}

function tooltipOf(measurement: Measurement | undefined): string {
  if (!measurement?.editable) return 'Текущее измерение'
  switch (measurement.inputKind) {
    case 'wall-vector':
      return 'Введите длину в миллиметрах и угол через ; , : или .'
    case 'window-position':
      return 'Введите X; Y, можно указать только одну координату'
    case 'opening-position':
      return 'Введите горизонтальный зазор X'
    default:
      return 'Введите целое значение в миллиметрах'
  }
}
