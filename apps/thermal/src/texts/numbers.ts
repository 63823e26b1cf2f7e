import { formatFixed, formatUpTo, missingValue } from '@marlox/ui'

type Value = number | undefined

export function formatResistance(value: Value): string {
  return `${formatUpTo(value, 3)} м²·К/Вт`
}

export function formatMillimetres(value: Value): string {
  return value === undefined ? missingValue : `${formatFixed(value, 0)} мм`
}

/** Cuts a text that is longer than the limit, with an ellipsis for its last character. */
export function truncateText(text: string, limit = 30): string {
  return text.length > limit ? `${text.slice(0, limit - 1)}…` : text
}
