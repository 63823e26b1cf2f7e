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

/** Makes a release file at `target` from its gzip object, which is downloaded unless `cache` holds it. */
export async function placeObject(
  file: ReleaseObject,
  target: string,
  cache: string,
  line: Line,
): Promise<void> {
  const name = `${file.compressedSha256}.gz`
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
    if (!isSame(await write(partial, pieces), compressed)) throw new Error('Object checksum mismatch')
    move(partial, object)
  }

  const expanded = join(cache, `${file.sha256}.expanded.partial`)
  if (isLink(expanded)) throw new Error('Unsafe expanded temporary')
  const written = await pipeline(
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
    pieces => write(expanded, pieces),
  )
  if (!isSame(written, file)) {
    rmSync(expanded)
    throw new Error('Expanded file checksum mismatch')
  }
  move(expanded, target)
}

/** Writes a file to the disk and gives what it holds now. */
async function write(file: string, pieces: AsyncIterable<Uint8Array>): Promise<ReleaseFile> {
  const hash = createHash('sha256')
  let bytes = 0
  async function* measured() {
    for await (const piece of pieces) {
      hash.update(piece)
      bytes += piece.length
      yield piece
    }
  }
  await writeFile(file, measured(), { flush: true })
  return { sha256: hash.digest('hex'), bytes }
}

function isSame(file: ReleaseFile, expected: ReleaseFile): boolean {
  return file.bytes === expected.bytes && file.sha256 === expected.sha256
}
