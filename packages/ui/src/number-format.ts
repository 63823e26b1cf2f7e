export const missingValue = '—'

type Value = number | null | undefined

const formats = new Map<string, Intl.NumberFormat>()

function format(value: Value, options: Intl.NumberFormatOptions): string {
  if (value == null || !Number.isFinite(value)) return missingValue
  const key = JSON.stringify(options)
  let known = formats.get(key)
  if (!known) {
    // What rounds to zero has no minus.
    known = new Intl.NumberFormat('ru-RU', { ...options, signDisplay: 'negative' })
    formats.set(key, known)
  }
  return known.format(value)
}

/** Exactly `digits` decimals. */
export function formatFixed(value: Value, digits = 2): string {
  return format(value, { minimumFractionDigits: digits, maximumFractionDigits: digits })
}

/** `formatFixed` with a plus before a positive value. */
export function formatSigned(value: Value, digits = 1): string {
  const text = formatFixed(value, digits)
  return value != null && Number.isFinite(value) && value > 0 ? `+${text}` : text
}

/** At most `digits` decimals. */
export function formatUpTo(value: Value, digits: number): string {
  return format(value, { maximumFractionDigits: digits })
}

export function formatSignificant(value: Value, digits = 4): string {
  return format(value, { maximumSignificantDigits: digits })
}

/**
 * Reads a number with a decimal comma or point, typed or copied from a text with its grouped thousands and its
 * long minus; NaN stands for an empty or unreadable text.
 */
export function parseNumberField(text: string): number {
  const plain = text
    .replace(/(?<=\d)\s(?=\d{3}(?!\d))/g, '')
    .replace('−', '-')
    .replace(',', '.')
  // `Number` alone would also take a blank, "0x10" and "Infinity".
  const value = /^\s*[\d.e+-]+\s*$/i.test(plain) ? Number(plain) : Number.NaN
  return Number.isFinite(value) ? value : Number.NaN
}

/** The number as one would type it: every digit, a decimal comma, no grouping; empty for a missing value. */
export function numberFieldText(value: Value): string {
  return value == null || !Number.isFinite(value) ? '' : String(value).replace('.', ',')
}
