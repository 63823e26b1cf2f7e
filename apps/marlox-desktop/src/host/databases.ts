import { copyFileSync, existsSync, linkSync, mkdirSync, readdirSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { move, sha256File } from '../core.ts'

const DATABASE_FILE = /^([0-9a-f]{64})\.sqlite$/

/**
 * Keeps the shipped settlement database in `references` under its digest, beside those of earlier releases,
 * and lists the intact ones, the shipped one first.
 */
export function placeDatabases(shipped: string, references: string, digest: unknown): string[] {
  mkdirSync(references, { recursive: true })
  const name = `${digest}.sqlite`
  if (!DATABASE_FILE.test(name)) throw new Error('Missing database release identity')
  const current = join(references, name)
  if (!existsSync(current)) place(shipped, current)
  if (sha256File(current) !== digest) {
    if (!existsSync(shipped) || sha256File(shipped) !== digest) {
      throw new Error('Локальная база справочника повреждена.')
    }
    place(shipped, current)
  }
  const earlier = readdirSync(references)
    .filter(file => file !== name && isIntact(references, file))
    .map(file => join(references, file))
  return [current, ...earlier]
}

/** Links a file to its place, or copies it where there are no links; never leaves a part of it there. */
function place(file: string, path: string): void {
  const next = `${path}.new`
  rmSync(next, { force: true })
  try {
    linkSync(file, next)
  } catch {
    copyFileSync(file, next)
  }
  move(next, path)
}

function isIntact(folder: string, file: string): boolean {
  const digest = DATABASE_FILE.exec(file)?.[1]
  try {
    return digest !== undefined && sha256File(join(folder, file)) === digest
  } catch {
    return false
  }
}
