// A list in which nothing changes stays the very same list, so that what is remembered of it stays too.

export function replaceSome<T>(records: T[], replace: (record: T) => T): T[] {
  const replaced = records.map(replace)
  return replaced.some((record, index) => record !== records[index]) ? replaced : records
}

export function removeSome<T>(records: T[], goes: (record: T) => boolean): T[] {
  const kept = records.filter(record => !goes(record))
  return kept.length < records.length ? kept : records
}
