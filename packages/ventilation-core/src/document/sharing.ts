// A list in which nothing changes stays the very same list, so that what is remembered of it stays too.

export function replaceSome<T>(records: T[], replace: (record: T) => T): T[] {
  const replaced = records.map(replace)
  return replaced.some((record, index) => record !== records[index]) ? replaced : records
}

export function removeSome<T>(records: T[], goes: (record: T) => boolean): T[] {
  const kept = records.filter(record => !goes(record))
  return kept.length < records.length ? kept : records
}

/** What one version of a list has between the records with which both versions begin and end. */
export function unsharedPart<T>(records: readonly T[], others: readonly T[]): T[] {
  const shorter = Math.min(records.length, others.length)
  let before = 0
  while (before < shorter && records[before] === others[before]) before++
  let after = 0
  while (after < shorter - before && records.at(-1 - after) === others.at(-1 - after)) after++
  return records.slice(before, records.length - after)
}

/**
 * Whether two records say the same. The last digits of a number may differ: another machine stored it, or it went to
 * millimetres and back. What the records share is not looked into.
 */
export function agrees(a: unknown, b: unknown): boolean {
  if (a === b) return true
  if (typeof a === 'number' && typeof b === 'number')
    return Math.abs(a - b) <= 1e-9 * Math.max(1, Math.abs(b))
  if (typeof a !== 'object' || typeof b !== 'object' || !a || !b) return false
  if (Array.isArray(a) && Array.isArray(b))
    return a.length === b.length && a.every((record, index) => agrees(record, b[index]))
  for (const key in b) if (!agrees(a[key as keyof typeof a], b[key as keyof typeof b])) return false
  for (const key in a) if (!(key in b)) return false
  return true
}
