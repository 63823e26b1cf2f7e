import { existsSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { atomicWrite, readJson } from '../core.ts'
import { lockInstance } from '../shell/instance-lock.ts'
import { readLaunchRecord } from '../updater/launch-record.ts'
import { releaseFolder } from '../updater/release-files.ts'
import { EXECUTABLE } from '../updater/release-manifest.ts'
import type { RunningRelease } from './run-release.ts'

/** How often a release may be started without proving that it works. */
const STARTS = 3
/** The seconds that each of these starts may take. The first may have to copy the database. */
const PATIENCE = 300
/** The exit code of a program that Windows ends because its user signs out or shuts down. */
const SIGNED_OUT = 0x40010004

type Run = (version: string) => RunningRelease

/**
 * Runs the current release to its end and gives its exit code. Until it has once worked it is on trial: when it fails,
 * the one before it runs instead, then and at every later start. The record stays as it is: the earlier release reads
 * in it which update not to offer again.
 */
export async function launch(root: string, run: Run, log: (message: string) => void): Promise<number> {
  const { current, previous, healthy } = readLaunchRecord(root) ?? {}
  if (!current) throw new Error('current.ini names no release')
  const canGoBack =
    previous && previous !== current && existsSync(join(releaseFolder(root, previous), EXECUTABLE))
  if (healthy || !canGoBack) {
    forgetTrials(root)
    return run(current).exit
  }

  const outcome = await tryOut(root, current, run)
  if (typeof outcome === 'number') return outcome
  keepStartsLeft(root, current, 0)
  log(`Release ${current} failed (${outcome}); going back to ${previous}`)
  return run(previous).exit
}

/** Runs a release on trial to its end. Gives its exit code or, when it has failed, the reason. */
async function tryOut(root: string, version: string, run: Run): Promise<number | string> {
  // There is none while another launcher tries the release: this start then only brings up the window of that one.
  const lock = await lockInstance(releaseFolder(root, version), () => {}).catch(() => null)
  let clock: NodeJS.Timeout | undefined
  try {
    if (lock !== undefined) {
      const left = startsLeft(root, version)
      if (left === 0) return 'no start left'
      keepStartsLeft(root, version, left - 1)
    }

    const release = run(version)
    let isLate = false
    let seconds = 0
    // Counted one by one, for a machine that sleeps must not use them up.
    clock = setInterval(() => {
      if (++seconds < PATIENCE) return
      clearInterval(clock)
      isLate = isOnTrial(root, version)
      if (isLate) release.end()
    }, 1000)

    const code = await release.exit
    // The proof may have come while the release was being ended: then it was only slow.
    if (!isOnTrial(root, version)) return isLate ? await run(version).exit : code
    if (isLate) return `not ready after ${PATIENCE} s`
    return code === 0 || code === SIGNED_OUT ? code : `exit code ${code}`
  } catch (error) {
    return (error as Error).message
  } finally {
    clearInterval(clock)
    lock?.close()
  }
}

/**
 * Reads the record anew, for the release may have proved itself, or installed the next one. When that can't be read, the
 * release has the benefit of the doubt.
 */
function isOnTrial(root: string, version: string): boolean {
  try {
    const record = readLaunchRecord(root)
    return record?.current === version && !record.healthy
  } catch {
    return false
  }
}

/** What the launcher keeps of the trials. It does without where that file can't be read or written. */
const trialFile = (root: string) => join(root, 'trial.json')

function startsLeft(root: string, version: string): number {
  const trial = (readJson(trialFile(root), null) ?? {}) as { release?: unknown; startsLeft?: unknown }
  return trial.release === version && typeof trial.startsLeft === 'number' ? trial.startsLeft : STARTS
}

function keepStartsLeft(root: string, release: string, startsLeft: number): void {
  try {
    atomicWrite(trialFile(root), JSON.stringify({ release, startsLeft }))
  } catch {}
}

/** A release that is installed once more is tried once more. */
function forgetTrials(root: string): void {
  try {
    rmSync(trialFile(root), { force: true })
  } catch {}
}
