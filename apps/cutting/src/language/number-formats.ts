import { currentLocale } from './current-language.ts'

/** Making a format costs far more than using it, and a report has tens of thousands of numbers. */
function inCurrentLocale(options: Intl.NumberFormatOptions): (value: number) => string {
  const formats = new Map<string, Intl.NumberFormat>()
  return value => {
    const locale = currentLocale()
    if (!formats.has(locale)) formats.set(locale, new Intl.NumberFormat(locale, options))
    return formats.get(locale)!.format(value)
  }
}

/** At most one decimal, with digit groups: 1 234,5. */
export const formatMm = inCurrentLocale({ maximumFractionDigits: 1 })

/** At most one decimal, as one reads it off a tape measure: 1234,5. */
export const formatMmPlain = inCurrentLocale({ maximumFractionDigits: 1, useGrouping: false })

const formatHundredths = inCurrentLocale({ minimumFractionDigits: 2, maximumFractionDigits: 2 })

export function formatMetres(lengthMm: number): string {
  return formatHundredths(lengthMm / 1000)
}
