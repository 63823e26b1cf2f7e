import { HOME_LOCALE } from './locale.ts'

export const MISSING_VALUE = '—'

type Value = number | null | undefined

const formats = new Map<string, Intl.NumberFormat>()

/** For reading, so with a true minus; what goes into a field is written by `numberFieldText`. */
function format(value: Value, locale: string, options: Intl.NumberFormatOptions): string {
  if (value == null || !Number.isFinite(value)) return MISSING_VALUE
  const key = locale + JSON.stringify(options)
  let known = formats.get(key)
  if (!known) {
    // What rounds to zero has no minus.
    known = new Intl.NumberFormat(locale, { ...options, signDisplay: 'negative' })
    formats.set(key, known)
  }
  return known.format(value).replace('-', '−')
}

/** Exactly `digits` decimals. */
export function formatFixed(value: Value, digits = 2, locale = HOME_LOCALE.tag): string {
  return format(value, locale, { minimumFractionDigits: digits, maximumFractionDigits: digits })
}

function signed(value: Value, text: string): string {
  return value != null && Number.isFinite(value) && value > 0 ? `+${text}` : text
}

/** `formatFixed` with a plus before a positive value. */
export function formatSigned(value: Value, digits = 1, locale = HOME_LOCALE.tag): string {
  return signed(value, formatFixed(value, digits, locale))
}

/** At most `digits` decimals. */
export function formatUpTo(value: Value, digits: number, locale = HOME_LOCALE.tag): string {
  return format(value, locale, { maximumFractionDigits: digits })
}

export function formatSignificant(value: Value, digits = 4, locale = HOME_LOCALE.tag): string {
  return format(value, locale, { maximumSignificantDigits: digits })
}

/**
 * A figure that the user gave or may correct: with every digit that one types, not in the short form of a result.
 * It has `digits` decimals where these tell all of it.
 */
export function formatGiven(value: Value, digits = 0): string {
  const short = formatFixed(value, digits)
  return parseNumberField(short) === value ? short : formatSignificant(value, 6)
}

/** `formatGiven` with a plus before a positive value. */
export function formatGivenSigned(value: Value, digits = 1): string {
  return signed(value, formatGiven(value, digits))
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

/** The number as one would type it: every digit, the locale's decimal sign, no grouping; empty for a missing value. */
export function numberFieldText(value: Value, locale = HOME_LOCALE.tag): string {
  if (value == null || !Number.isFinite(value)) return ''
  return String(value).replace('.', formatFixed(0, 1, locale).charAt(1))
}
