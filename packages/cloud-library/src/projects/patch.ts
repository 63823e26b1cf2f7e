import * as z from 'zod/mini'
import { type CloudBindings, cloudDatabase } from '../bindings.ts'
import type { CloudUser } from '../session.ts'
import { requireCloudLibrary } from '../users.ts'
import { loadCloudProject } from './load.ts'
import { ownProject } from './project-rows.ts'
import { type CloudSaveReply, saveCloudProject } from './save.ts'

export const cloudPatchRequest = z.object({
  name: z.nullish(z.string()),
  deleted: z.nullish(z.boolean()),
  /** Null names the current version. */
  restoreVersion: z.nullish(z.number()),
})

type CloudPatchRequest = z.infer<typeof cloudPatchRequest>

interface CloudPatchReply {
  projectId: string
  name: string
  deleted: boolean
}

// What the patch leaves alone is not written back from an earlier reading: a save may have come in between.
const PATCH_PROJECT = `
  UPDATE projects
  SET name = coalesce(?3, name),
    deleted_at = CASE ?4 WHEN 'trash' THEN ?5 WHEN 'recover' THEN NULL ELSE deleted_at END,
    updated_at = ?5
  WHERE id = ?1 AND owner_id = ?2
  RETURNING name, deleted_at AS deletedAt`

export async function patchCloudProject(
  bindings: CloudBindings,
  user: CloudUser,
  projectId: string,
  { name = null, deleted = null, restoreVersion }: CloudPatchRequest,
): Promise<CloudPatchReply | CloudSaveReply> {
  const { currentVersion } = await ownProject(bindings, user, projectId)
  if (restoreVersion !== undefined) {
    const { project } = await loadCloudProject(bindings, user, projectId, restoreVersion ?? undefined)
    return saveCloudProject(bindings, user, project, currentVersion)
  }
  if (name !== null || deleted === false) await requireCloudLibrary(bindings, user)
  const move = deleted === null ? null : deleted ? 'trash' : 'recover'
  const patched = await cloudDatabase(bindings)
    .prepare(PATCH_PROJECT)
    .bind(projectId, user.userId, name, move, Date.now())
    .first<{ name: string; deletedAt: number | null }>()
  return { projectId, name: patched!.name, deleted: patched!.deletedAt !== null }
}
