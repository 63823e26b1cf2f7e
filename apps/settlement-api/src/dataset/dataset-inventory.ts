import { statSync } from 'node:fs'
import { join } from 'node:path'
import { hashFile } from './hash-file.ts'

interface DatasetFile {
  /** Relative to the dataset's root, with forward slashes. */
  file: string
  bytes: number
  sha256: string
}

/** What one dataset consists of: `dataset.json`. */
export interface DatasetInventory {
  format: 1
  schema: number
  referenceVersion: string
  climateVersion: string
  databaseSha256: string
  mapFingerprint: string
  files: DatasetFile[]
}

/** Entry for a file as it now lies under the root. */
export async function measureFile(root: string, file: string): Promise<DatasetFile> {
  const path = join(root, file)
  return { file, bytes: statSync(path).size, sha256: await hashFile(path) }
}

/** Whether the file lies under the root with the listed content; `path` tells where, if not by its own name. */
export async function isUnchanged(root: string, entry: DatasetFile, path = entry.file): Promise<boolean> {
  const leavesRoot = path.includes('..') || path.startsWith('/') || /[\\:]/.test(path)
  if (leavesRoot) return false
  const { bytes, sha256 } = await measureFile(root, path)
  return bytes === entry.bytes && sha256 === entry.sha256
}
