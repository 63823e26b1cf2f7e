import { existsSync, mkdirSync, rmSync } from 'node:fs'
import { writeFile } from 'node:fs/promises'
import { dirname } from 'node:path'
import { buffer } from 'node:stream/consumers'
import { type Entry, fromBufferPromise } from 'yauzl'
import { inside, sha256 } from '../core.ts'
import { checkFiles } from './release-files.ts'
import type { ArchivedRelease } from './release-manifest.ts'

/** Unpacks the archive of a release into a new folder, which holds exactly the release's files or is gone. */
export async function extractRelease(
  archive: Buffer,
  destination: string,
  manifest: ArchivedRelease,
): Promise<void> {
  const { files } = manifest
  const zip = await fromBufferPromise(archive)
  const entries = new Map<string, Entry>()
  for await (const entry of zip.eachEntry()) {
    const path = entry.fileName
    if (path.endsWith('/')) continue
    if (
      !Object.hasOwn(files, path) ||
      entries.has(path) ||
      isSymbolicLink(entry) ||
      entry.uncompressedSize !== files[path]!.bytes
    ) {
      throw new Error('Unexpected archive entry')
    }
    entries.set(path, entry)
  }
  if (entries.size !== Object.keys(files).length) throw new Error('Incomplete archive')

  if (existsSync(destination)) throw new Error('Release directory already exists')
  mkdirSync(destination, { recursive: true })
  try {
    for (const [path, entry] of entries) {
      const target = inside(destination, path)
      const bytes = await buffer(await zip.openReadStreamPromise(entry))
      if (bytes.length !== files[path]!.bytes || sha256(bytes) !== files[path]!.sha256) {
        throw new Error('Archive checksum mismatch')
      }
      mkdirSync(dirname(target), { recursive: true })
      await writeFile(target, bytes, { flush: true })
    }
    await checkFiles(destination, manifest)
  } catch (error) {
    rmSync(destination, { recursive: true, force: true })
    throw error
  }
}

function isSymbolicLink({ externalFileAttributes }: Entry): boolean {
  return ((externalFileAttributes >>> 16) & 0o170000) === 0o120000
}
