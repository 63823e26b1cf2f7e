/** Folds a typed settlement or material name for a search within names of the same form. */
export function normalizeClimateQuery(text: string): string {
  return text.toLocaleLowerCase('ru').replaceAll('ё', 'е').replace(/\s+/g, ' ').trim()
}
