import { ChildProcess } from 'node:child_process'
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest'
import { writeTree } from '../testing/installation.ts'
import { activate, markHealthy } from '../updater/launch-record.ts'
import { launch } from './launch.ts'
import { runRelease } from './run-release.ts'

const root = mkdtempSync(join(tmpdir(), 'marlox-launch-'))
const file = join(root, 'current.ini')
/** What the launcher keeps of the trials. */
const notes = join(root, 'trial.json')
const failed = (release: string) => JSON.stringify({ release, startsLeft: 0 })
beforeEach(() => {
  writeTree(join(root, 'versions/0.2.1'), { 'Marlox.exe': '' })
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
})
afterEach(() => {
  vi.useRealTimers()
  rmSync(notes, { recursive: true, force: true })
})
afterAll(() => rmSync(root, { recursive: true }))

const record = (previous: string, pending: number) =>
  `[release]\ncurrent=0.3.0\nprevious=${previous}\npending=${pending}\n`
const onTrial = record('0.2.1', 1)
const healthy = record('0.2.1', 0)

/** What a release does, up to its exit code. `ended` is the one that it has when the launcher ends it. */
type Behaviour = (ended: Promise<number>) => number | Promise<number>

const isClosed: Behaviour = () => 0
const fails: Behaviour = () => 3
const missing: Behaviour = () => {
  throw new Error('No such file')
}
const failsAfter =
  (deed: () => void): Behaviour =>
  () => {
    deed()
    return 3
  }

/** An hour passes, unless the launcher ends the release before. */
const staysOpen: Behaviour = ended =>
  new Promise(resolve => {
    ended.then(resolve)
    setImmediate(() => {
      vi.advanceTimersByTime(3_600_000)
      setImmediate(() => resolve(0))
    })
  })

/** The releases that one start runs and the launcher's exit code, when the current release behaves so. */
async function start(current: Behaviour): Promise<(string | number)[]> {
  const versions: string[] = []
  const run = (version: string) => {
    versions.push(version)
    const { promise: ended, resolve } = Promise.withResolvers<number>()
    const exit = (async () => (version === '0.2.1' ? 0 : current(ended)))()
    return { exit, end: () => resolve(1) }
  }
  const code = await launch(root, run, () => {})
  return [...versions, code]
}

test.each<[string, string, Behaviour]>([
  ['fails', onTrial, fails],
  ['cannot be started', onTrial, missing],
  ['hangs', onTrial, staysOpen],
  ['fails, under a record with the line ends of Windows', onTrial.replaceAll('\n', '\r\n'), fails],
])('the release before takes over for good from one on trial that %s', async (_, text, current) => {
  writeFileSync(file, text)
  expect(await start(current)).toEqual(['0.3.0', '0.2.1', 0])
  expect(await start(current)).toEqual(['0.2.1', 0])
  expect(readFileSync(file, 'utf8')).toBe(text)
})

test.each<[string, string, Behaviour, number]>([
  ['is closed while on trial', onTrial, isClosed, 0],
  ['Windows ends with its session', onTrial, () => 0x40010004, 0x40010004],
  ['fails after earlier good starts', healthy, fails, 3],
  ['fails after it has proved itself', onTrial, failsAfter(() => markHealthy(root, '0.3.0')), 3],
  ['fails after it has installed the next', healthy, failsAfter(() => activate(root, '0.4.0', '0.3.0')), 3],
  ['fails and is the first', record('0.3.0', 1), fails, 3],
  ['hangs when the one before is gone', record('0.2.0', 1), staysOpen, 0],
])('nothing follows a release that %s', async (_, text, current, code) => {
  writeFileSync(file, text)
  expect(await start(current)).toEqual(['0.3.0', code])
})

test('a release that has proved itself may stay open, and is started again when that came too late', async () => {
  const provesItself = () => markHealthy(root, '0.3.0')
  writeFileSync(file, onTrial)
  const works: Behaviour = ended => {
    provesItself()
    return staysOpen(ended)
  }
  expect(await start(works)).toEqual(['0.3.0', 0])

  writeFileSync(file, onTrial)
  const isSlow: Behaviour = ended => staysOpen(ended.finally(provesItself))
  expect(await start(isSlow)).toEqual(['0.3.0', '0.3.0', 0])
})

const threeStarts = ['0.3.0', '0.3.0', '0.3.0', '0.2.1', '0.2.1']

test.each<[string, string[], () => unknown]>([
  ['three starts', threeStarts, () => {}],
  [
    'three starts after an earlier release has failed',
    threeStarts,
    () => writeFileSync(notes, failed('0.2.9')),
  ],
  [
    'three starts after it failed and was installed anew',
    threeStarts,
    async () => {
      writeFileSync(notes, failed('0.3.0'))
      writeFileSync(file, record('0.3.0', 1))
      await start(isClosed)
    },
  ],
  ['three starts over damaged notes', threeStarts, () => writeFileSync(notes, '{"rel')],
  ['every start where no notes can be kept', Array(5).fill('0.3.0'), () => mkdirSync(notes)],
])('a release that is closed before it has proved itself has %s', async (_, versions, prepare) => {
  await prepare()
  writeFileSync(file, onTrial)
  for (const version of versions) expect(await start(isClosed)).toEqual([version, 0])
})

test('a start that only finds the program running does not count', async () => {
  writeFileSync(file, onTrial)
  const isStartedAgain = async () => {
    for (let clicks = 0; clicks < 3; clicks++) expect(await start(isClosed)).toEqual(['0.3.0', 0])
    return 0
  }
  for (const version of threeStarts) expect(await start(isStartedAgain)).toEqual([version, 0])
})

test('a release that is ended twice has gone before another can follow', async () => {
  writeTree(join(root, 'versions/0.4.0'), { 'Marlox.exe': '#!/bin/sh\nsleep 600' })
  const release = runRelease(root, '0.4.0')
  vi.spyOn(ChildProcess.prototype, 'kill').mockImplementationOnce(function (this: ChildProcess) {
    return !this.emit('error', new Error('kill EPERM'))
  })
  release.end()
  expect(await release.exit).toBe(1)
})

test('the launcher itself fails when there is nothing to start', async () => {
  writeFileSync(file, healthy)
  await expect(start(missing)).rejects.toThrow('No such file')
  writeFileSync(file, '[release]\ncurrent=../x\n')
  await expect(start(isClosed)).rejects.toThrow('current.ini names no release')
})
