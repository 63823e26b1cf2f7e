import { callHolder, lockInstance } from '../shell/instance-lock.ts'
import { keepStartsLeft, type LaunchRecord, readLaunchRecord, startsLeft } from '../updater/launch-record.ts'
import { installedReleases, releaseFolder } from '../updater/release-files.ts'
import type { RunningRelease } from './run-release.ts'

/** The seconds that the start of a release on trial may take. The first may have to copy the database. */
const PATIENCE = 300
/**
 * The exit codes of a program that somebody else has ended: the user by the system's list of programs, or the system as
 * its user signs out.
 */
const ENDED = process.platform === 'win32' ? [1, 0xffffffff, 0x40010004] : [129, 130, 137, 143]

type Run = (version: string) => RunningRelease

/**
 * Runs a release to its end and gives its exit code: the current one, else the one before it, else the newest that is
 * there. Another follows only on one that did not get ready. One that has not worked yet is on trial while another could
 * follow, and once it has failed it never runs again.
 * The record stays as it is: the earlier release reads in it which update not to offer again.
 */
export async function launch(root: string, run: Run, log: (message: string) => void): Promise<number> {
  const { current, previous, healthy } = readRecord(root)
  const hasWorked = (version: string) => (version === current ? healthy : version === previous)
  const installed = installedReleases(root)
  const releases: string[] = []
  for (const version of new Set([current, previous, ...installed])) {
    if (version && installed.includes(version) && (hasWorked(version) || (await mayBeTried(root, version)))) {
      releases.push(version)
    }
  }

  let failure = current ? `Release ${current} is damaged or was given up` : 'current.ini names no release'
  for (const version of releases) {
    if (version !== current) log(`${failure}; going back to ${version}`)
    const isLast = version === releases.at(-1)
    try {
      const outcome = await tryOut(root, version, run, { isLast, onTrial: !isLast && !hasWorked(version) })
      if (typeof outcome === 'number') return outcome
      failure = `Release ${version} failed (${outcome})`
    } catch (error) {
      failure = `Release ${version} could not be started (${(error as Error).message})`
    }
  }
  throw new Error(failure)
}

/** A record that can't be read is none. */
function readRecord(root: string): Partial<LaunchRecord> {
  try {
    return readLaunchRecord(root) ?? {}
  } catch {
    return {}
  }
}

/** Whether a release has a start left, or is in the last one, whose window this start then only brings up. */
async function mayBeTried(root: string, version: string): Promise<boolean> {
  return startsLeft(root, version) > 0 || (await callHolder(releaseFolder(root, version)))
}

/**
 * Runs a release to its end. Gives its exit code or, when its start has failed, the reason: one on trial is given up then,
 * one that has worked before was damaged since. The last one gives no reason that it has told the user itself.
 */
async function tryOut(
  root: string,
  version: string,
  run: Run,
  { isLast, onTrial }: { isLast: boolean; onTrial: boolean },
): Promise<number | string> {
  let verdict = ''
  // The release says here how its start went, for it may not be able to write that down.
  const line = await lockInstance(releaseFolder(root, version), word => {
    verdict ||= word
    if (word === 'works') keepStartsLeft(root, version)
  }).catch(() => null)
  // Another launcher tries it already and judges it. This one only brings up the window, but may hang just as well.
  const isSecond = line === undefined
  const works = () => verdict === 'works' || (onTrial && isHealthy(root, version))

  let clock: NodeJS.Timeout | undefined
  let isLate = false
  let seconds = 0
  try {
    if (onTrial && !isSecond) keepStartsLeft(root, version, startsLeft(root, version) - 1)
    const release = run(version)
    // Counted one by one, for a machine that sleeps must not use them up.
    clock = setInterval(() => {
      if (!onTrial || ++seconds !== PATIENCE || works()) return
      isLate = true
      release.end()
    }, 1000)
    const code = await release.exit
    if (isSecond) return code
    // The proof may have come while the release was being ended: then it was only slow.
    if (works()) return isLate ? await run(version).exit : code
    const hasFailed = isLate || verdict === 'failed' || !(code === 0 || ENDED.includes(code))
    if (!hasFailed || (isLast && verdict === 'failed')) return code
    if (onTrial) keepStartsLeft(root, version, 0)
    return isLate ? `not ready after ${PATIENCE} s` : `exit code ${code}`
  } finally {
    clearInterval(clock)
    line?.close()
  }
}

/** The release may have proved itself since. When that can't be read, it has the benefit of the doubt. */
function isHealthy(root: string, version: string): boolean {
  try {
    const record = readLaunchRecord(root)
    return record?.current === version && record.healthy
  } catch {
    return true
  }
}
