import { type CloudBindings, cloudDatabase } from '../bindings.ts'
import { CloudProjectError } from '../cloud-project-error.ts'
import type { CloudUser } from '../session.ts'
import { ensureCloudUser } from '../users.ts'

/** `Time` is milliseconds since the epoch in the database, and an ISO-8601 text for clients. */
interface ProjectRow<Time> {
  id: string
  ownerId: string
  name: string
  currentVersion: number
  schemaVersion: string
  sizeBytes: number
  createdAt: Time
  updatedAt: Time
  deletedAt: Time | null
}

type StoredProject = ProjectRow<number>
type CloudProjectRow = ProjectRow<string>

const READ_PROJECTS = `
  SELECT id, owner_id AS ownerId, name, current_version AS currentVersion, schema_version AS schemaVersion,
    size_bytes AS sizeBytes, created_at AS createdAt, updated_at AS updatedAt, deleted_at AS deletedAt
  FROM projects`

export const isoTime = (time: number): string => new Date(time).toISOString()

/** Nothing for an id that is still free. The project of another user is refused as one that does not exist. */
export async function ownProjectIfAny(
  bindings: CloudBindings,
  user: CloudUser,
  projectId: string,
): Promise<StoredProject | undefined> {
  const project = await cloudDatabase(bindings)
    .prepare(`${READ_PROJECTS} WHERE id = ?`)
    .bind(projectId)
    .first<StoredProject>()
  if (project && project.ownerId !== user.userId) throw projectNotFound()
  return project ?? undefined
}

export async function ownProject(
  bindings: CloudBindings,
  user: CloudUser,
  projectId: string,
): Promise<StoredProject> {
  const project = await ownProjectIfAny(bindings, user, projectId)
  if (!project) throw projectNotFound()
  return project
}

export async function listCloudProjects(
  bindings: CloudBindings,
  user: CloudUser,
  includeTrashed = false,
): Promise<CloudProjectRow[]> {
  await ensureCloudUser(bindings, user)
  const { results } = await cloudDatabase(bindings)
    .prepare(`${READ_PROJECTS} WHERE owner_id = ? AND (? OR deleted_at IS NULL) ORDER BY updated_at DESC`)
    .bind(user.userId, Number(includeTrashed))
    .all<StoredProject>()
  return results.map(project => ({
    ...project,
    createdAt: isoTime(project.createdAt),
    updatedAt: isoTime(project.updatedAt),
    deletedAt: project.deletedAt === null ? null : isoTime(project.deletedAt),
  }))
}

function projectNotFound(): CloudProjectError {
  return new CloudProjectError(404, 'Проект не найден.')
}
