import { createHash } from 'node:crypto'
import {
  closeSync,
  existsSync,
  mkdirSync,
  openSync,
  readFileSync,
  readSync,
  renameSync,
  writeFileSync,
} from 'node:fs'
import { isAbsolute, join, relative, resolve } from 'node:path'
import type { AccessSettings } from '@marlox/product-shell/desktop-bridge'

/** The one origin of every page. */
export const ORIGIN = 'marlox://app'

/** The least time between two update checks, unless the last one failed. */
export const DAY = 86_400_000

/** The maker's portal, a setting of the build. Without it no remote address is ever allowed. */
export const PORTAL_HOST = process.env.MARLOX_PORTAL_HOST ?? ''

export const UPDATE_BASE = `https://${PORTAL_HOST}/download/desktop/win-x64/`
export const UPDATE_FEED = `${UPDATE_BASE}latest.json`

const DEFAULT_ACCESS: AccessSettings = Object.freeze({ ai: true, updatesStatistics: true })

/** The file or folder that a relative path with forward slashes names under `root`. */
export function inside(root: string, path: unknown): string {
  if (
    typeof path !== 'string' ||
    /[\\:\0]/.test(path) ||
    path.split('/').some(segment => segment === '' || segment === '.' || segment === '..')
  ) {
    throw new Error('Invalid relative path')
  }
  const full = resolve(root, path)
  const fromRoot = relative(root, full)
  if (fromRoot.startsWith('..') || isAbsolute(fromRoot)) throw new Error('Path escapes application')
  return full
}

/** Replaces a file so that a reader sees either its old or its new content. */
export function atomicWrite(path: string, text: string): void {
  const next = `${path}.new`
  writeFileSync(next, text, { mode: 0o600, flush: true })
  move(next, path)
}

/** What Windows answers while a virus scanner, an indexer or a backup has a file open. */
const HELD: unknown[] = ['EPERM', 'EACCES', 'EBUSY']
/** The longest that their work is waited for. */
const PATIENCE = 2_000

/** Does something with a file as soon as no other program keeps it from that. */
export function patiently<Result>(action: () => Result): Result {
  const end = Date.now() + PATIENCE
  for (;;) {
    try {
      return action()
    } catch (error) {
      if (!HELD.includes((error as NodeJS.ErrnoException).code) || Date.now() > end) throw error
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 50)
    }
  }
}

/** Renames a file or folder, over an existing file too. */
export function move(from: string, to: string): void {
  patiently(() => renameSync(from, to))
}

/** The JSON value of a file, or `fallback` when there is none to be had. */
export function readJson(path: string, fallback: unknown): unknown {
  try {
    return JSON.parse(patiently(() => readFileSync(path, 'utf8')))
  } catch {
    return fallback
  }
}

export function sha256(bytes: string | Uint8Array): string {
  return createHash('sha256').update(bytes).digest('hex')
}

/** The digest of a file that may be too large to be held whole. */
export function sha256File(path: string): string {
  const hash = createHash('sha256')
  const buffer = Buffer.allocUnsafe(1 << 20)
  const file = patiently(() => openSync(path, 'r'))
  try {
    for (let size = readSync(file, buffer); size > 0; size = readSync(file, buffer)) {
      hash.update(buffer.subarray(0, size))
    }
  } finally {
    closeSync(file)
  }
  return hash.digest('hex')
}

/** Whether version `candidate` is higher than `current`; both are three numbers joined by full stops. */
export function newer(candidate: string, current: string): boolean {
  const ours = current.split('.').map(Number)
  const theirs = candidate.split('.').map(Number)
  for (let i = 0; i < 3; i++) {
    if (theirs[i] !== ours[i]) return theirs[i]! > ours[i]!
  }
  return false
}

/** Keeps the two internet permissions in `access.json`. */
export class AccessStore {
  readonly path: string
  value: AccessSettings
  readonly listeners = new Set<(value: AccessSettings) => void>()

  constructor(root: string) {
    mkdirSync(root, { recursive: true })
    this.path = join(root, 'access.json')
    if (existsSync(this.path)) {
      // A file that cannot be understood may have held a refusal.
      this.value = this.validate(readJson(this.path, null), { ai: false, updatesStatistics: false })
    } else {
      this.value = { ...DEFAULT_ACCESS }
      atomicWrite(this.path, JSON.stringify(this.value))
    }
  }

  validate<Fallback>(value: unknown, fallback: Fallback): AccessSettings | Fallback {
    const { ai, updatesStatistics } = (value ?? {}) as Record<string, unknown>
    return typeof ai === 'boolean' && typeof updatesStatistics === 'boolean'
      ? { ai, updatesStatistics }
      : fallback
  }

  set(value: unknown): AccessSettings {
    const next = this.validate(value, null)
    if (!next) throw new Error('Invalid access settings')
    atomicWrite(this.path, JSON.stringify(next))
    this.value = next
    for (const listener of this.listeners) listener(next)
    return next
  }
}
