import { type CloudBindings, cloudBucket, cloudDatabase } from '../bindings.ts'
import { CloudProjectError } from '../cloud-project-error.ts'
import { versionObjectKey } from '../object-keys.ts'
import type { CloudUser } from '../session.ts'
import { requireCloudLibrary } from '../users.ts'
import { checkProjectFile, documentBytes, gzipBytes, sha256Hex } from './document.ts'
import { isoTime, ownProjectIfAny } from './project-rows.ts'
import { CLAIM_LIFETIME_MS, claimVersionObject, deleteObjects } from './version-objects.ts'
import { commitVersion, isCommitted, type NewVersion } from './version-rows.ts'

export interface CloudSaveReply {
  projectId: string
  version: number
  contentHash: string
  updatedAt: string
}

/** Stores the document as its project's next version. Any `baseVersion` but the current number refuses that. */
export async function saveCloudProject(
  bindings: CloudBindings,
  user: CloudUser,
  project: unknown,
  baseVersion?: unknown,
): Promise<CloudSaveReply> {
  const { maxVersions } = await requireCloudLibrary(bindings, user)
  checkProjectFile(project)
  const bytes = documentBytes(project)
  const freeAt = Date.now()
  const stored = await ownProjectIfAny(bindings, user, project.id)
  if (stored && baseVersion !== undefined && baseVersion !== stored.currentVersion) {
    throw versionConflict(stored.currentVersion)
  }

  const version = (stored?.currentVersion ?? 0) + 1
  const newVersion: NewVersion = {
    project,
    ownerId: user.userId,
    version,
    objectKey: versionObjectKey(user.userId, project.id, version),
    contentHash: await sha256Hex(bytes),
    sizeBytes: bytes.length,
  }
  const isClaimed = await claimVersionObject(
    cloudBucket(bindings),
    newVersion,
    await gzipBytes(bytes),
    freeAt,
  )
  const savedAt = isClaimed ? await commitClaim(bindings, newVersion, maxVersions, freeAt) : undefined
  if (savedAt === undefined) {
    // The winner may be another user, with a new project of the same id; or it may not have its row yet.
    const current = await ownProjectIfAny(bindings, user, project.id)
    throw versionConflict(Math.max(version, current?.currentVersion ?? 0))
  }
  return { projectId: project.id, version, contentHash: newVersion.contentHash, updatedAt: isoTime(savedAt) }
}

/** Writes the rows of a version whose object is there. Gives their time, or nothing when another save came first. */
async function commitClaim(
  bindings: CloudBindings,
  newVersion: NewVersion,
  maxVersions: number,
  freeAt: number,
): Promise<number | undefined> {
  const now = Date.now()
  if (now - freeAt > CLAIM_LIFETIME_MS / 2)
    throw new Error('The save took so long that its object may be replaced')
  let prunedKeys: string[] | undefined
  try {
    // The version just stored is always kept.
    prunedKeys = await commitVersion(cloudDatabase(bindings), newVersion, Math.max(1, maxVersions), now)
    return prunedKeys && now
  } finally {
    await removeUnusedObjects(bindings, newVersion, prunedKeys)
  }
}

/** Only after the transaction, so that no row is ever left without its object; and a failure here loses nothing. */
async function removeUnusedObjects(
  bindings: CloudBindings,
  newVersion: NewVersion,
  prunedKeys: string[] | undefined,
): Promise<void> {
  const bucket = cloudBucket(bindings)
  try {
    if (prunedKeys) await deleteObjects(bucket, prunedKeys)
    // A transaction that reported a failure may have gone through all the same.
    else if (!(await isCommitted(cloudDatabase(bindings), newVersion)))
      await bucket.delete(newVersion.objectKey)
  } catch (error) {
    console.error('Objects without a version stay in the bucket:', error)
  }
}

function versionConflict(version: number): CloudProjectError {
  return new CloudProjectError(
    409,
    `В облаке уже существует версия ${version}. Перезагрузите проект перед сохранением.`,
  )
}
