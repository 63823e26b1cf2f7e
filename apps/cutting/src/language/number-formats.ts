import { currentLocale } from './current-language.ts'

/** Making a format costs far more than using it, and a report has tens of thousands of numbers. */
function inCurrentLocale<Text>(make: (locale: string) => (value: number) => Text): (value: number) => Text {
  const formats = new Map<string, (value: number) => Text>()
  return value => {
    const locale = currentLocale()
    if (!formats.has(locale)) formats.set(locale, make(locale))
    return formats.get(locale)!(value)
  }
}

const numberFormat = (options: Intl.NumberFormatOptions) =>
  inCurrentLocale(locale => new Intl.NumberFormat(locale, options).format)

/** At most one decimal, with digit groups: 1 234,5. */
export const formatMm = numberFormat({ maximumFractionDigits: 1 })

/** At most one decimal, as one reads it off a tape measure: 1234,5. */
export const formatMmPlain = numberFormat({ maximumFractionDigits: 1, useGrouping: false })

const formatHundredths = numberFormat({ minimumFractionDigits: 2, maximumFractionDigits: 2 })

export function formatMetres(lengthMm: number): string {
  return formatHundredths(lengthMm / 1000)
}

export const pluralRuleOf = inCurrentLocale(locale => {
  const rules = new Intl.PluralRules(locale)
  return count => rules.select(count)
})
