import { readLaunchRecord } from '../updater/launch-record.ts'

/** Runs a release to its end and gives its exit code; fails when it can't be started at all. */
type Run = (version: string) => number

/**
 * Runs the current release and, when that fails before it has ever worked, the one before it. The record stays as it
 * is: the earlier release reads in it which update not to offer again.
 */
export function launch(root: string, run: Run, log: (message: string) => void): number {
  const { current, previous } = readLaunchRecord(root) ?? {}
  if (!current) throw new Error('current.ini names no release')
  const canGoBack = () => previous && previous !== current && isOnTrial(root, current)

  let failure: string
  try {
    const code = run(current)
    if (code === 0 || !canGoBack()) return code
    failure = `exit code ${code}`
  } catch (error) {
    if (!canGoBack()) throw error
    failure = (error as Error).message
  }
  log(`Release ${current} failed (${failure}); going back to ${previous}`)
  return run(previous!)
}

/** Reads the record anew, for the release may have proved itself, or installed the next one, before it failed. */
function isOnTrial(root: string, version: string): boolean {
  const record = readLaunchRecord(root)
  return record?.current === version && !record.healthy
}
