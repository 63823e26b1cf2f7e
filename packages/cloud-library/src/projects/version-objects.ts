import type { ObjectBucket } from '../bindings.ts'
import type { NewVersion } from './version-rows.ts'

/** A save that has written its object and no row for this long is dead. */
export const CLAIM_LIFETIME_MS = 60_000

/** The most that the bucket takes in one call. */
const KEYS_PER_DELETE = 1000

/**
 * Writes the version's object unless another save has: of saves that race for one number, the bucket lets one win.
 * What a dead save left at the key is written over, or it would block the project for ever. `freeAt` is a time at
 * which the number had no row; counted from then, an object that has been committed since is never taken for dead.
 */
export async function claimVersionObject(
  bucket: ObjectBucket,
  { project, ownerId, version, objectKey, contentHash }: NewVersion,
  body: ArrayBuffer,
  freeAt: number,
): Promise<boolean> {
  const description = {
    httpMetadata: { contentType: 'application/gzip' },
    customMetadata: { ownerId, projectId: project.id, version: String(version), sha256: contentHash },
  }
  for (const onlyIf of [
    { etagDoesNotMatch: '*' },
    { uploadedBefore: new Date(freeAt - CLAIM_LIFETIME_MS) },
  ]) {
    if (await bucket.put(objectKey, body, { ...description, onlyIf })) return true
  }
  return false
}

export async function deleteObjects(bucket: ObjectBucket, keys: string[]): Promise<void> {
  for (let start = 0; start < keys.length; start += KEYS_PER_DELETE) {
    await bucket.delete(keys.slice(start, start + KEYS_PER_DELETE))
  }
}
