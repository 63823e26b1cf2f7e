import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { activate, markHealthy } from '../updater/launch-record.ts'
import { launch } from './launch.ts'

const root = mkdtempSync(join(tmpdir(), 'marlox-launch-'))
const file = join(root, 'current.ini')
afterAll(() => rmSync(root, { recursive: true }))

const record = (previous: string, pending: number) =>
  `[release]\ncurrent=0.3.0\nprevious=${previous}\npending=${pending}\n`
const onTrial = record('0.2.1', 1)
const healthy = record('0.2.1', 0)

function missing(): never {
  throw new Error('No such file')
}

function failsAfter(deed: () => void) {
  return () => {
    deed()
    return 3
  }
}

/** The releases that were run and the launcher's exit code, when the current release behaves like `current`. */
function launched(text: string, current: () => number): (string | number)[] {
  writeFileSync(file, text)
  const versions: string[] = []
  const run = (version: string) => {
    versions.push(version)
    return version === '0.3.0' ? current() : 0
  }
  const code = launch(root, run, () => {})
  return [...versions, code]
}

test.each<[string, string, () => number]>([
  ['fails', onTrial, () => 1],
  ['cannot be started', onTrial, missing],
  ['fails, under a record with the line ends of Windows', onTrial.replaceAll('\n', '\r\n'), () => 1],
])('the release before takes over from one on trial that %s', (_, text, current) => {
  expect(launched(text, current)).toEqual(['0.3.0', '0.2.1', 0])
  expect(readFileSync(file, 'utf8')).toBe(text)
})

test.each<[string, string, () => number, number]>([
  ['is closed while on trial', onTrial, () => 0, 0],
  ['fails after earlier good starts', healthy, () => 3, 3],
  ['fails after it has proved itself', onTrial, failsAfter(() => markHealthy(root, '0.3.0')), 3],
  ['fails after it has installed the next', healthy, failsAfter(() => activate(root, '0.4.0', '0.3.0')), 3],
  ['fails and is the first', record('0.3.0', 1), () => 3, 3],
])('nothing follows a release that %s', (_, text, current, code) => {
  expect(launched(text, current)).toEqual(['0.3.0', code])
})

test('the launcher itself fails when there is nothing to start', () => {
  expect(() => launched(healthy, missing)).toThrow('No such file')
  expect(() => launched('[release]\ncurrent=../x\n', () => 0)).toThrow('current.ini names no release')
})
