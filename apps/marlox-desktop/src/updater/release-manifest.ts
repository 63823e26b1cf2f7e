import { verify } from 'node:crypto'
import { cwd } from 'node:process'
import { inside } from '../core.ts'

/** A release as its maker signed it: `signature` covers the bytes of `payload` just as they stand. */
export interface ReleaseEnvelope {
  payload: string
  signature: string
}

export interface ReleaseFile {
  sha256: string
  bytes: number
}

/** A file that comes as a gzip object of its own. */
export interface ReleaseObject extends ReleaseFile {
  group: 'runtime' | 'application' | 'references'
  compressedSha256: string
  compressedBytes: number
}

interface ReleaseHead {
  version: string
  platform: 'win32'
  arch: 'x64'
  launcher: 1
}

/** A release that comes as one ZIP archive. */
export interface ArchivedRelease extends ReleaseHead {
  format: 1
  archive: { url: string; sha256: string; bytes: number }
  files: Record<string, ReleaseFile>
}

/** A release whose files come one by one. */
export interface ObjectRelease extends ReleaseHead {
  format: 2
  sourceRelease: string
  files: Record<string, ReleaseObject>
}

/** What a release consists of: every file by its path, with forward slashes. */
export type ReleaseManifest = ArchivedRelease | ObjectRelease

const MANIFEST_BYTES = 8_000_000
const FILES = 20_000
const FILE_BYTES = 1_500_000_000
const RELEASE_BYTES = 8_000_000_000

export const VERSION = /^\d+\.\d+\.\d+$/
const DIGEST = /^[0-9a-f]{64}$/
const SOURCE_RELEASE = /^[\w.-]{1,100}$/
const GROUPS: unknown[] = ['runtime', 'application', 'references'] satisfies ReleaseObject['group'][]

/** What Windows takes for something else than the name that was meant. */
const UNSAFE_NAME = /[<>"|?*]|[. ](?:\/|$)|(?:^|\/)(?:con|prn|aux|nul|com[1-9]|lpt[1-9])(?:\.|\/|$)/i

/** The name of a release's executable, and of the launcher at the install root. */
export const EXECUTABLE = 'Marlox.exe'

/** What no release goes without. */
export const REQUIRED = [EXECUTABLE, 'resources/app/main.js']

type Unchecked = Record<string, unknown>

/** The manifest of an envelope that the maker signed and whose every field holds to its rule. */
export function verifyEnvelope(envelope: unknown, publicKey: string): ReleaseManifest {
  const { payload, signature } = (envelope ?? {}) as Unchecked
  if (
    typeof payload !== 'string' ||
    typeof signature !== 'string' ||
    Buffer.byteLength(payload) > MANIFEST_BYTES ||
    !verify(null, Buffer.from(payload), publicKey, Buffer.from(signature, 'base64'))
  ) {
    throw new Error('Invalid release signature')
  }

  const manifest = (JSON.parse(payload) ?? {}) as Unchecked
  const { format, version, platform, arch, launcher, files, archive, sourceRelease } = manifest
  if (
    (format !== 1 && format !== 2) ||
    !matchesText(VERSION, version) ||
    platform !== 'win32' ||
    arch !== 'x64' ||
    launcher !== 1 ||
    typeof files !== 'object' ||
    files === null ||
    Array.isArray(files) ||
    Object.keys(files).length > FILES
  ) {
    throw new Error('Incompatible release')
  }
  if (format === 1) {
    const { sha256, bytes } = (archive ?? {}) as Unchecked
    if (!matchesText(DIGEST, sha256) || !isSize(bytes, 1)) throw new Error('Invalid archive')
  } else if (!matchesText(SOURCE_RELEASE, sourceRelease)) {
    throw new Error('Missing source release')
  }
  checkInventory(files as Record<string, Unchecked | null>, format)
  return manifest as unknown as ReleaseManifest
}

function checkInventory(files: Record<string, Unchecked | null>, format: 1 | 2): void {
  const paths = new Set<string>()
  const objects = new Map<unknown, string>()
  let total = 0
  for (const [path, file] of Object.entries(files)) {
    inside(cwd(), path)
    if (UNSAFE_NAME.test(path) || paths.has(path.toLowerCase())) throw new Error('Unsafe release path')
    paths.add(path.toLowerCase())

    const { sha256, bytes, group, compressedBytes, compressedSha256 } = file ?? {}
    if (!matchesText(DIGEST, sha256) || !isSize(bytes, 0)) throw new Error('Invalid file hash')
    total += bytes
    if (total > RELEASE_BYTES) throw new Error('Release too large')

    if (format === 1) continue
    if (!GROUPS.includes(group) || !isSize(compressedBytes, 1) || !matchesText(DIGEST, compressedSha256)) {
      throw new Error('Invalid release object')
    }
    const identity = `${bytes} ${compressedBytes} ${compressedSha256}`
    if ((objects.get(sha256) ?? identity) !== identity) throw new Error('Conflicting object identity')
    objects.set(sha256, identity)
  }

  for (const path of paths) {
    for (let end = path.lastIndexOf('/'); end > 0; end = path.lastIndexOf('/', end - 1)) {
      if (paths.has(path.slice(0, end))) throw new Error('File directory collision')
    }
  }
  if (!REQUIRED.every(path => Object.hasOwn(files, path))) throw new Error('Incomplete release')
}

function matchesText(pattern: RegExp, value: unknown): value is string {
  return typeof value === 'string' && pattern.test(value)
}

function isSize(value: unknown, least: number): value is number {
  return Number.isSafeInteger(value) && (value as number) >= least && (value as number) <= FILE_BYTES
}
