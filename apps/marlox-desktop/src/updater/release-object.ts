import { createHash } from 'node:crypto'
import { createReadStream, rmSync } from 'node:fs'
import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { createGunzip } from 'node:zlib'
import { move, UPDATE_BASE } from '../core.ts'
import { download, type Line } from './download.ts'
import { isLink, matches } from './release-files.ts'
import type { ReleaseFile, ReleaseObject } from './release-manifest.ts'

/** The name of a file's gzip object, on the server and in the cache. */
export const objectName = (file: ReleaseObject) => `${file.compressedSha256}.gz`

/** Makes a release file at `target` from its gzip object, which is downloaded unless `cache` holds it. */
export async function placeObject(
  file: ReleaseObject,
  target: string,
  cache: string,
  line: Line,
): Promise<void> {
  const name = objectName(file)
  const object = join(cache, name)
  const partial = `${object}.partial`
  if (isLink(partial)) throw new Error('Unsafe partial object')
  const compressed = { bytes: file.compressedBytes, sha256: file.compressedSha256 }
  if (!(await matches(cache, name, compressed))) {
    rmSync(object, { force: true })
    const pieces = download(`${UPDATE_BASE}objects/${name}`, line, {
      bytes: compressed.bytes,
      tooLarge: 'Object too large',
      refused: 'Object download failed',
    })
    await write(partial, pieces, compressed, 'Object checksum mismatch')
    move(partial, object)
  }

  const expanded = join(cache, `${file.sha256}.expanded.partial`)
  if (isLink(expanded)) throw new Error('Unsafe expanded temporary')
  await pipeline(
    createReadStream(object),
    createGunzip(),
    async function* (pieces: AsyncIterable<Uint8Array>) {
      let size = 0
      for await (const piece of pieces) {
        size += piece.length
        if (!line.permitted() || size > file.bytes) throw new Error('Invalid expanded object')
        yield piece
      }
    },
    pieces => write(expanded, pieces, file, 'Expanded file checksum mismatch'),
  )
  move(expanded, target)
}

/** Writes a file to the disk, which keeps nothing of it unless it has become what was expected. */
async function write(
  file: string,
  pieces: AsyncIterable<Uint8Array>,
  expected: ReleaseFile,
  mismatch: string,
): Promise<void> {
  const hash = createHash('sha256')
  let bytes = 0
  async function* measured() {
    for await (const piece of pieces) {
      hash.update(piece)
      bytes += piece.length
      yield piece
    }
  }
  try {
    await writeFile(file, measured(), { flush: true })
    if (bytes !== expected.bytes || hash.digest('hex') !== expected.sha256) throw new Error(mismatch)
  } catch (error) {
    rmSync(file, { force: true })
    throw error
  }
}
