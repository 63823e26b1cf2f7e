import { createHash } from 'node:crypto'
import { chmodSync, closeSync, existsSync, lstatSync, openSync, readdirSync, readSync } from 'node:fs'
import { readdir } from 'node:fs/promises'
import { join, relative, sep } from 'node:path'
import { setImmediate as nextTurn } from 'node:timers/promises'
import { inside, newer } from '../core.ts'
import { EXECUTABLE, REQUIRED, type ReleaseFile, type ReleaseManifest, VERSION } from './release-manifest.ts'

/** The folder of a release in the install root. */
export function releaseFolder(root: string, version: string): string {
  return join(root, 'versions', version)
}

/** The installed releases that are no ruins, the newest first. */
export function installedReleases(root: string): string[] {
  const versions = join(root, 'versions')
  return (existsSync(versions) ? readdirSync(versions) : [])
    .filter(name => VERSION.test(name) && REQUIRED.every(path => hasContent(join(versions, name, path))))
    .sort((a, b) => (newer(a, b) ? -1 : 1))
}

const hasContent = (file: string) => (lstatSync(file, { throwIfNoEntry: false })?.size ?? 0) > 0

/** The executable of a release. A downloaded one is given the right to be run, on the systems that know one. */
export function runnableExecutable(root: string, version: string): string {
  const executable = join(releaseFolder(root, version), EXECUTABLE)
  const file = lstatSync(executable, { throwIfNoEntry: false })
  if (process.platform !== 'win32' && file && !(file.mode & 0o100)) chmodSync(executable, 0o755)
  return executable
}

/** Whether a path itself is a link, wherever that leads. */
export function isLink(path: string): boolean {
  return lstatSync(path, { throwIfNoEntry: false })?.isSymbolicLink() ?? false
}

/** The file that a release path names under `root`, reached without any link. */
function regularFile(root: string, path: string): string {
  const file = inside(root, path)
  const segments = path.split('/')
  if (segments.some((_, depth) => isLink(join(root, ...segments.slice(0, depth + 1))))) {
    throw new Error('Release link rejected')
  }
  if (!lstatSync(file).isFile()) throw new Error('Not a release file')
  return file
}

/** Each block is digested as soon as it is read, so that all digests can share it. */
const block = Buffer.allocUnsafeSlow(1 << 20)

/** Digests a file without keeping the pages waiting for more than a block. */
async function digestFile(file: string): Promise<string> {
  const hash = createHash('sha256')
  const handle = openSync(file, 'r')
  try {
    for (let size = readSync(handle, block); size > 0; size = readSync(handle, block)) {
      hash.update(block.subarray(0, size))
      await nextTurn()
    }
  } finally {
    closeSync(handle)
  }
  return hash.digest('hex')
}

/** Whether there is exactly the expected file. */
export async function matches(root: string, path: string, expected: ReleaseFile): Promise<boolean> {
  try {
    const file = regularFile(root, path)
    return lstatSync(file).size === expected.bytes && (await digestFile(file)) === expected.sha256
  } catch {
    return false
  }
}

/** Fails unless a folder holds every file of a release just as it was signed. */
export async function checkFiles(root: string, manifest: ReleaseManifest): Promise<void> {
  for (const [path, file] of Object.entries(manifest.files)) {
    if (!(await matches(root, path, file))) throw new Error(`Release file is damaged: ${path}`)
  }
}

/** The paths, with forward slashes, of all files in a folder at any depth; a link in it fails with `refusal`. */
export async function filesWithoutLinks(root: string, refusal: string): Promise<string[]> {
  const entries = await readdir(root, { recursive: true, withFileTypes: true })
  if (entries.some(entry => entry.isSymbolicLink())) throw new Error(refusal)
  return entries
    .filter(entry => !entry.isDirectory())
    .map(entry => relative(root, join(entry.parentPath, entry.name)).replaceAll(sep, '/'))
}
