import { useState } from 'react'

type FieldValue = number | null | undefined

interface Typing<Value> {
  text: string
  /** The text gives no value that the owner can take. */
  refused: boolean
  /** What was reported for the text. Once the owner has another value, the text is out of date. */
  value: Value
  /** What the field had when it was entered. */
  before: Value
}

/**
 * What is being typed into a field for a number. Every text is reported at once, so that results follow. For one that
 * `read` refuses, the field reports the value that it had when it was entered: of a refused 1200 no 120 may stay.
 */
export function useTyping<Value extends FieldValue>(
  value: Value,
  onChange: (value: Value) => void,
  read: (text: string) => Value | undefined,
) {
  const [latest, setTyping] = useState<Typing<Value>>()
  const typing = latest && sameNumber(latest.value, value) ? latest : undefined

  function type(text: string) {
    const before = typing ? typing.before : value
    const next = read(text)
    const refused = next === undefined
    const reported = refused ? before : next
    setTyping({ text, refused, value: reported, before })
    if (!refused || !sameNumber(before, value)) onChange(reported)
  }

  return { typing, type, leave: () => setTyping(undefined) }
}

/** Null, undefined and NaN all stand for no number. */
export function sameNumber(first: FieldValue, second: FieldValue): boolean {
  return Object.is(first ?? Number.NaN, second ?? Number.NaN)
}
