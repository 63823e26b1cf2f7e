import { type CloudBindings, cloudBucket, cloudDatabase } from '../bindings.ts'
import { CloudProjectError } from '../cloud-project-error.ts'
import type { CloudUser } from '../session.ts'
import { ensureCloudUser } from '../users.ts'
import { gunzipText } from './document.ts'
import { ownProject } from './project-rows.ts'

interface CloudLoadReply {
  project: unknown
  version: number
  contentHash: string
}

const READ_VERSION = `
  SELECT version, object_key AS objectKey, content_hash AS contentHash
  FROM project_versions WHERE project_id = ? AND owner_id = ? AND version = ?`

/** Without a version, the current one. */
export async function loadCloudProject(
  bindings: CloudBindings,
  user: CloudUser,
  projectId: string,
  version?: number,
): Promise<CloudLoadReply> {
  await ensureCloudUser(bindings, user)
  const { currentVersion } = await ownProject(bindings, user, projectId)
  const row = await cloudDatabase(bindings)
    .prepare(READ_VERSION)
    .bind(projectId, user.userId, version ?? currentVersion)
    .first<{ version: number; objectKey: string; contentHash: string }>()
  if (!row) throw new CloudProjectError(404, 'Версия проекта не найдена.')
  const object = await cloudBucket(bindings).get(row.objectKey)
  if (!object) throw new CloudProjectError(410, 'Файл версии недоступен.')
  const project = JSON.parse(await gunzipText(object.body))
  return { project, version: row.version, contentHash: row.contentHash }
}
