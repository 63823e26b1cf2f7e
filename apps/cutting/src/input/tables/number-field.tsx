import { parseCellNumber, toTenths } from '@marlox/cutting-core'
import { classNames, TextInput, useTyping } from '@marlox/ui'
import { useLayoutEffect, useRef } from 'react'
import { type Edit, useOwnEdits } from '../../controls/use-own-edits.ts'
import { currentLocale } from '../../language/current-language.ts'
import { translate } from '../../language/translate.ts'
import styles from './table.module.css'

interface NumberRules {
  min?: number
  max?: number
  integer?: boolean
}

interface NumberFieldProps extends NumberRules {
  label: string
  /** Null for an empty field. */
  value: number | null
  onChange: Edit<number | null>
  placeholder?: string
  disabled?: boolean
  zeroAsEmpty?: boolean
  /** What a zero means here, where the user may not have meant it. */
  zeroWarning?: string
  /** What it means here that the field is empty. */
  emptyWarning?: string
  /** Marks the field without making the form invalid. */
  calculationError?: string
  /** The user has left the field. */
  onCommit?: () => void
}

function isAllowed(
  value: number,
  { min = 0, max = Number.POSITIVE_INFINITY, integer }: NumberRules,
): boolean {
  return (
    value >= min &&
    value <= max &&
    Number.isSafeInteger(toTenths(value)) &&
    (!integer || Number.isInteger(value))
  )
}

function refusal({ min = 0, max, integer }: NumberRules): string {
  if (max !== undefined) return translate('Введите целое число от 0 до 1000.')
  return translate(
    'Введите {0} не меньше {1}.',
    translate(integer ? 'целое число' : 'число с точностью до 0,1'),
    min,
  )
}

function numberText(value: number | null, locale: string): string {
  return locale === 'ru-RU' ? String(value ?? '').replace('.', ',') : String(value ?? '')
}

/** A cell for a length or a count. A text that is no allowed number stays in the cell, marked, and is never reported. */
export function NumberField({
  label,
  value: stored,
  onChange,
  placeholder,
  disabled,
  zeroAsEmpty,
  zeroWarning,
  emptyWarning,
  calculationError,
  onCommit,
  ...rules
}: NumberFieldProps) {
  const [value, send] = useOwnEdits(stored, onChange)
  const { typing, type, confirm, ending } = useTyping(value, send, read)
  const input = useRef<HTMLInputElement>(null)

  const valid = typing ? !typing.refused : value === null || isAllowed(value, rules)
  const text = valid && zeroAsEmpty && value === 0 ? '' : (typing?.text ?? numberText(value, currentLocale()))
  const fault = valid ? '' : refusal(rules)
  const error = fault || calculationError
  const warning = text.trim() === '' ? emptyWarning : parseCellNumber(text) === 0 ? zeroWarning : undefined
  useLayoutEffect(() => input.current!.setCustomValidity(fault), [fault])

  /** An empty cell is a value, too. */
  function read(text: string): number | null | undefined {
    if (text.trim() === '') return zeroAsEmpty ? 0 : null
    const number = parseCellNumber(text)
    return number !== null && isAllowed(number, rules) ? number : undefined
  }

  return (
    <TextInput
      ref={input}
      numeric
      label={label}
      value={text}
      onChange={type}
      onKeyDown={event => {
        if (valid || event.key === 'Escape') ending.onKeyDown(event)
      }}
      onBlur={() => {
        if (valid) confirm()
        onCommit?.()
      }}
      placeholder={placeholder}
      disabled={disabled}
      invalid={!!error}
      title={error || warning}
      className={classNames(!error && !!warning && styles.warning)}
    />
  )
}
