const collator = new Intl.Collator('ru')

/** The one order of ids and names. */
export function compareText(a: string, b: string): number {
  return collator.compare(a, b)
}
