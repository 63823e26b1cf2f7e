import type { SqlDatabase } from '../bindings.ts'
import type { ProjectFile } from './document.ts'

export interface NewVersion {
  project: ProjectFile
  ownerId: string
  version: number
  objectKey: string
  contentHash: string
  sizeBytes: number
}

// A batch can't look at a result and stop. So each statement tests for itself what it depends on: the version is
// added only to its owner's project and only on top of its predecessor, and the project follows only that row.

const CREATE_PROJECT = `
  INSERT INTO projects (id, owner_id, name, schema_version, created_at, updated_at)
  VALUES (?1, ?2, ?3, ?4, ?5, ?5)
  ON CONFLICT DO NOTHING`

const ADD_VERSION = `
  INSERT INTO project_versions (id, project_id, owner_id, version, object_key, content_hash, size_bytes, created_at)
  SELECT ?1, id, owner_id, ?4, ?5, ?6, ?7, ?8
  FROM projects WHERE id = ?2 AND owner_id = ?3 AND current_version = ?4 - 1
  RETURNING id`

const ADVANCE_PROJECT = `
  UPDATE projects
  SET name = ?2, schema_version = ?3, current_version = added.version, size_bytes = added.size_bytes,
    updated_at = added.created_at, deleted_at = NULL
  FROM project_versions AS added WHERE added.id = ?1 AND projects.id = added.project_id`

const PRUNE_VERSIONS = `
  DELETE FROM project_versions WHERE id IN (
    SELECT id FROM project_versions
    WHERE project_id = (SELECT project_id FROM project_versions WHERE id = ?1)
    ORDER BY version DESC LIMIT -1 OFFSET ?2)
  RETURNING object_key AS objectKey`

/**
 * Makes the version the project's current one and drops the rows beyond `keptVersions`, all in one transaction.
 * Gives the keys of the dropped versions' objects, or nothing when another save came first.
 */
export async function commitVersion(
  database: SqlDatabase,
  { project, ownerId, version, objectKey, contentHash, sizeBytes }: NewVersion,
  keptVersions: number,
  now: number,
): Promise<string[] | undefined> {
  const rowId = crypto.randomUUID()
  const [, added, , pruned] = await database.batch<{ objectKey: string }>([
    database.prepare(CREATE_PROJECT).bind(project.id, ownerId, project.name, project.schemaVersion, now),
    database
      .prepare(ADD_VERSION)
      .bind(rowId, project.id, ownerId, version, objectKey, contentHash, sizeBytes, now),
    database.prepare(ADVANCE_PROJECT).bind(rowId, project.name, project.schemaVersion),
    database.prepare(PRUNE_VERSIONS).bind(rowId, keptVersions),
  ])
  return added!.results.length > 0 ? pruned!.results.map(row => row.objectKey) : undefined
}

export async function isCommitted(
  database: SqlDatabase,
  { project, ownerId, version }: NewVersion,
): Promise<boolean> {
  const row = await database
    .prepare('SELECT 1 FROM project_versions WHERE project_id = ? AND owner_id = ? AND version = ?')
    .bind(project.id, ownerId, version)
    .first()
  return row !== null
}
