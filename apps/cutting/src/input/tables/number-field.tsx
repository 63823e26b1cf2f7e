import { parseDecimal, toTenths } from '@marlox/cutting-core'
import { classNames, TextInput } from '@marlox/ui'
import { useLayoutEffect, useRef, useState } from 'react'
import { currentLocale } from '../../language/current-language.ts'
import { translate } from '../../language/translate.ts'
import { type Edit, useOwnEdits } from '../use-own-edits.ts'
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

/** The text as it was typed, with the value and the locale that the field had then. */
interface Typing {
  text: string
  valid: boolean
  value: number | null
  locale: string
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

/** A cell for a length or a count. A text that is no allowed number stays in the cell and is never reported. */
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
  const [typing, setTyping] = useState<Typing>()
  const input = useRef<HTMLInputElement>(null)
  const locale = currentLocale()
  if (typing && (!Object.is(typing.value, value) || (typing.valid && typing.locale !== locale)))
    setTyping(undefined)

  const text = typing?.text ?? (zeroAsEmpty && value === 0 ? '' : numberText(value, locale))
  const valid = typing?.valid ?? (value === null || isAllowed(value, rules))
  const fault = valid ? '' : refusal(rules)
  const error = fault || calculationError
  const warning = text.trim() === '' ? emptyWarning : parseDecimal(text) === 0 ? zeroWarning : undefined
  useLayoutEffect(() => input.current!.setCustomValidity(fault), [fault])

  function type(typed: string) {
    const read = parseDecimal(typed)
    const accepted = read === null ? typed.trim() === '' : isAllowed(read, rules)
    const kept = accepted && zeroAsEmpty && read === 0 ? '' : typed
    setTyping({ text: kept, valid: accepted, value: accepted ? read : value, locale })
    if (accepted) send(read)
  }

  return (
    <TextInput
      ref={input}
      numeric
      label={label}
      value={text}
      onChange={type}
      onBlur={onCommit}
      placeholder={placeholder}
      disabled={disabled}
      invalid={!!error}
      title={error || warning}
      className={classNames(!error && !!warning && styles.warning)}
    />
  )
}
