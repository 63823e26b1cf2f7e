/*
 * Registers signed-in users in the database and decides whether they may use the cloud library.
 * requireCloudLibrary goes through ensureCloudUser, so a user's row is written even when access is
 * then refused. Both refusals are thrown as CloudProjectError, 409 for an address taken by another
 * account and 403 for a missing right.
 */
import { type CloudBindings, cloudDatabase } from './bindings.ts'
import { CloudProjectError } from './cloud-project-error.ts'
import type { CloudUser } from './session.ts'

interface CloudEntitlement {
  userId: string
  status: 'active' | 'read-only' | 'expired'
  cloudLibrary: boolean
  maxVersions: number
  readOnlyUntil: number | null
  updatedAt: number
}

type StoredEntitlement = Omit<CloudEntitlement, 'cloudLibrary'> & { cloudLibrary: 0 | 1 }

/**
 * When another id holds the email, the SELECT yields no row, so nothing is inserted or updated and
 * RETURNING is empty, which the caller reads as a conflict. A user's own row does not count as
 * one. On an update created_at keeps its first value.
 */
const REGISTER_USER = `
  INSERT INTO users (id, email, display_name, created_at, updated_at)
  SELECT ?1, ?2, ?3, ?4, ?4 WHERE NOT EXISTS (SELECT 1 FROM users WHERE email = ?2 AND id <> ?1)
  ON CONFLICT (id) DO UPDATE SET email = ?2, display_name = ?3, updated_at = ?4
  RETURNING id`

const READ_ENTITLEMENT = `
  SELECT user_id AS userId, status, cloud_library AS cloudLibrary, max_versions AS maxVersions,
    read_only_until AS readOnlyUntil, updated_at AS updatedAt
  FROM entitlements WHERE user_id = ?`

/** Keeps the user's row as the sign-in last described them, and gives their entitlement if they have one. */
export async function ensureCloudUser(
  bindings: CloudBindings,
  { userId, email, displayName }: CloudUser,
): Promise<CloudEntitlement | undefined> {
  const database = cloudDatabase(bindings)
  const [registered, entitlements] = await database.batch<StoredEntitlement>([
    database.prepare(REGISTER_USER).bind(userId, email, displayName ?? null, Date.now()),
    database.prepare(READ_ENTITLEMENT).bind(userId),
  ])
  // An address may have passed to another person: it never opens the library of the account that had it first.
  if (registered!.results.length === 0) {
    throw new CloudProjectError(
      409,
      'Этот адрес электронной почты уже связан с другой учётной записью. Войдите в неё или обратитесь в поддержку.',
    )
  }
  // No row gives undefined; otherwise the stored 0 or 1 becomes a boolean.
  const [entitlement] = entitlements!.results
  return entitlement && { ...entitlement, cloudLibrary: entitlement.cloudLibrary === 1 }
}

export async function requireCloudLibrary(
  bindings: CloudBindings,
  user: CloudUser,
): Promise<CloudEntitlement> {
  const entitlement = await ensureCloudUser(bindings, user)
  // Both conditions must hold: a read-only or expired entitlement is refused even with
  // cloudLibrary set.
  if (entitlement?.cloudLibrary && entitlement.status === 'active') return entitlement
  throw new CloudProjectError(
    403,
    'Облачная библиотека доступна только участникам закрытой беты с активным правом.',
  )
}
