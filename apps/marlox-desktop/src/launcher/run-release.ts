import { spawnSync } from 'node:child_process'
import { chmodSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { releaseFolder } from '../updater/release-files.ts'
import { EXECUTABLE } from '../updater/release-manifest.ts'

/** Runs the executable of an installed release to its end and gives its exit code. */
export function runRelease(root: string, version: string): number {
  const executable = join(releaseFolder(root, version), EXECUTABLE)
  // A downloaded file comes without the right to be run, on the systems that know one.
  if (process.platform !== 'win32' && !(statSync(executable).mode & 0o100)) chmodSync(executable, 0o755)
  const { error, status } = spawnSync(executable, { stdio: 'inherit' })
  if (error) throw error
  return status ?? 1
}
