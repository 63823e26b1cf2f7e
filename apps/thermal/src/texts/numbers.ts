import { formatUpTo, MISSING_VALUE } from '@marlox/ui'

export function formatResistance(value: number | undefined): string {
  return `${formatUpTo(value, 3)} м²·К/Вт`
}

export function formatMillimetres(value: number | undefined): string {
  const text = formatUpTo(value, 1)
  return text === MISSING_VALUE ? text : `${text} мм`
}

/** Cuts a text that is longer than the limit, with an ellipsis for its last character. */
export function truncateText(text: string, limit = 30): string {
  return text.length > limit ? `${text.slice(0, limit - 1)}…` : text
}
