import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { atomicWrite, patiently, readJson } from '../core.ts'
import { releaseFolder } from './release-files.ts'
import { VERSION } from './release-manifest.ts'

/** What the launcher knows: which release it starts, which one ran before, and whether that start went well. */
export interface LaunchRecord {
  current?: string
  previous?: string
  healthy: boolean
}

const recordFile = (root: string) => join(root, 'current.ini')

/** There is none where the program was not started by the launcher. */
export function readLaunchRecord(root: string): LaunchRecord | undefined {
  const file = recordFile(root)
  if (!existsSync(file)) return
  const text = patiently(() => readFileSync(file, 'utf8'))
  return {
    current: /^current=([\d.]+)\r?$/m.exec(text)?.[1],
    previous: /^previous=([\d.]+)\r?$/m.exec(text)?.[1],
    healthy: /^pending=0\r?$/m.test(text),
  }
}

/** Has the launcher start another release from now on, and try it out whatever it noted of one in the same folder. */
export function activate(root: string, version: string, previous: string): void {
  if (!VERSION.test(version) || !VERSION.test(previous)) throw new Error('Invalid version')
  atomicWrite(recordFile(root), `[release]\ncurrent=${version}\nprevious=${previous}\npending=1\n`)
  keepStartsLeft(root, version)
}

/** Tells the launcher that the release it started works. */
export function markHealthy(root: string, version: string): void {
  const record = readLaunchRecord(root)
  // A record that says so already stays as it is.
  if (record?.current !== version || record.healthy) return
  const file = recordFile(root)
  atomicWrite(file, readFileSync(file, 'utf8').replace(/pending=\d+/, 'pending=0'))
}

/** How often a release may be started without proving that it works. */
const STARTS = 3

/** Lies with its release, and goes with it. The launcher does without where it can't be read or written. */
const trialFile = (root: string, version: string) => join(releaseFolder(root, version), 'trial.json')

export function startsLeft(root: string, version: string): number {
  const left = readJson(trialFile(root, version), STARTS)
  return typeof left === 'number' ? left : STARTS
}

export function keepStartsLeft(root: string, version: string, left = STARTS): void {
  try {
    atomicWrite(trialFile(root, version), String(left))
  } catch {}
}
