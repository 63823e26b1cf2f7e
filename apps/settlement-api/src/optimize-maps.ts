/*
 * Copies each map file that the manifest names into the target folder, hashes the copies and
 * writes rendering.json. Its fingerprint is derived from the list of file names, sizes and hashes.
 */
import { createHash } from 'node:crypto'
import { copyFileSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import type { ReferenceManifest } from '@marlox/climate-selector/reference-types'

export interface PreparedMaps {
  files: { file: string; bytes: number; sha256: string }[]
  fingerprint: string
}

/** Takes the maps that the manifest's layers name, which are drawn ready for display, into a release. */
export function optimizeMaps(dataFolder: string, target: string): PreparedMaps {
  const { layers }: ReferenceManifest = JSON.parse(readFileSync(join(dataFolder, 'manifest.json'), 'utf8'))
  mkdirSync(target, { recursive: true })
  const files = layers.map(layer => {
    // Folders are dropped here, so two layers need different base names to stand side by side in
    // the target.
    const file = basename(layer.file)
    copyFileSync(join(dataFolder, layer.file), join(target, file))
    const bytes = readFileSync(join(target, file))
    return { file, bytes: bytes.length, sha256: createHash('sha256').update(bytes).digest('hex') }
  })
  // A change of a name, a size, a hash or the order of the layers gives another fingerprint.
  const fingerprint = createHash('sha256').update(JSON.stringify(files)).digest('hex')
  const report = { format: 'KVZ2/gzip', purpose: 'display-only', fingerprint, files }
  writeFileSync(join(target, 'rendering.json'), `${JSON.stringify(report, null, 2)}\n`)
  return { files, fingerprint }
}
