/**
 * Writes a patch into a record of a draft. A field given as `undefined` goes, and a number that is not finite is
 * passed over: a document that held one could not be opened again.
 */
export function mergePatch<T extends object>(record: T, patch: Partial<T>): void {
  for (const key of Object.keys(patch) as (keyof T)[]) {
    const value = patch[key]
    if (value === undefined) delete record[key]
    else if (typeof value !== 'number' || Number.isFinite(value)) record[key] = value as T[keyof T]
  }
}

/** Patches the records that match. They are sought in the plain list, so that only they are drafted. */
export function patchWhere<T extends object>(
  records: readonly T[],
  drafts: T[],
  matches: (record: T) => boolean,
  patch: Partial<T>,
): void {
  records.forEach((record, index) => {
    if (matches(record)) mergePatch(drafts[index]!, patch)
  })
}
