import { formatFixed, parseNumberField } from '@marlox/ui'

/** With a decimal comma, a plain hyphen and no groups of digits; a dash for what is absent or no number. */
export function formatWallNumber(value: number | undefined, digits = 2): string {
  return formatFixed(value, digits).replace(/\s/g, '').replace('−', '-')
}

/** NaN for an emptied field, and nothing for a text that is no number. */
export function readOptionalNumber(text: string): number | undefined {
  const value = parseNumberField(text)
  return Number.isNaN(value) && text.trim() !== '' ? undefined : value
}
