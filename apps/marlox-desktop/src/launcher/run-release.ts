import { spawnSync } from 'node:child_process'
import { runnableExecutable } from '../updater/release-files.ts'

/** Runs the executable of an installed release to its end and gives its exit code. */
export function runRelease(root: string, version: string): number {
  const { error, status } = spawnSync(runnableExecutable(root, version), { stdio: 'inherit' })
  if (error) throw error
  return status ?? 1
}
