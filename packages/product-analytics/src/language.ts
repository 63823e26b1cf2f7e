/** The canonical form of a language tag, if it is one that events may carry. */
export function canonicalLanguage(text: string): string | undefined {
  if (text.length > 63 || !/^[a-zA-Z]{2,8}(?:-[a-zA-Z0-9]{1,8})*$/.test(text)) return undefined
  try {
    return Intl.getCanonicalLocales(text)[0]
  } catch {
    return undefined
  }
}
