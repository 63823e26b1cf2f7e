/*
 * Runs `launch` on a temporary install root, with small files for the releases and functions for
 * their behaviour. `start` makes one start and gives the versions in the order they ran, then the
 * exit code, so `['0.3.0', '0.2.1', 0]` reads as a fallback that ended well. The record, the locks
 * and the notes on trials are real files, which is how one start affects the next within a test.
 * The last test alone runs a real process, through `runRelease`.
 */
import { ChildProcess } from 'node:child_process'
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest'
import { callHolder } from '../shell/instance-lock.ts'
import { writeTree } from '../testing/installation.ts'
import { activate, markHealthy } from '../updater/launch-record.ts'
import { launch } from './launch.ts'
import { runRelease } from './run-release.ts'

const root = mkdtempSync(join(tmpdir(), 'marlox-launch-'))
const file = join(root, 'current.ini')
const installed = (version: string) => join(root, 'versions', version)
const install = (...versions: string[]) => {
  for (const version of versions) {
    writeTree(installed(version), { 'Marlox.exe': 'shell', 'resources/app/main.js': 'host' })
  }
}
/** What the launcher keeps of the trials of a release. */
const notes = (version: string) => join(installed(version), 'trial.json')
beforeEach(() => {
  install('0.2.1', '0.3.0')
  // Only the launcher's clock is faked. Locks and the behaviours below need real immediates and
  // promises to go on.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
})
afterEach(() => {
  vi.useRealTimers()
  // The notes on trials lie in these folders and go with them, so each test begins with unused
  // starts. The record outlives a test.
  rmSync(join(root, 'versions'), { recursive: true })
})
afterAll(() => rmSync(root, { recursive: true }))

/**
 * `pending=1` puts 0.3.0 on trial, `pending=0` says that it has worked.
 */
const record = (previous: string, pending: number) =>
  `[release]\ncurrent=0.3.0\nprevious=${previous}\npending=${pending}\n`
const onTrial = record('0.2.1', 1)
const healthy = record('0.2.1', 0)

/** What a release does, up to its exit code. `ended` is the one that it has when the launcher ends it. */
type Behaviour = (ended: Promise<number>) => number | Promise<number>

const isClosed: Behaviour = () => 0
const isKilled: Behaviour = () => 137
const fails: Behaviour = () => 3
/**
 * Thrown within the async function in `start`, so `exit` rejects, as it does for a process that
 * can't be spawned.
 */
const missing: Behaviour = () => {
  throw new Error('No such file')
}
const failsAfter =
  (deed: () => unknown, code = 3): Behaviour =>
  async () => {
    await deed()
    return code
  }
/**
 * Reaches the launcher through the lock that it holds on the release's folder while it runs it.
 * The first word counts.
 */
const says = (verdict: string) => callHolder(installed('0.3.0'), verdict)

/** An hour passes, unless the launcher ends the release before. */
const staysOpen: Behaviour = ended =>
  new Promise(resolve => {
    ended.then(resolve)
    // The launcher sets its clock only after `run` has returned, so time may not pass before the
    // next turn.
    setImmediate(() => {
      vi.advanceTimersByTime(3_600_000)
      // A release on trial is ended at the 300th of the 3600 ticks. Its code 1 resolves before
      // this immediate, and the 0 is then ignored.
      setImmediate(() => resolve(0))
    })
  })

/** The releases that one start runs and the launcher's exit code, when the newest release behaves so. */
async function start(newest: Behaviour, log = (_message: string) => {}): Promise<(string | number)[]> {
  const versions: string[] = []
  const run = (version: string) => {
    versions.push(version)
    const { promise: ended, resolve } = Promise.withResolvers<number>()
    const exit = (async () => (version === '0.3.0' ? newest(ended) : 0))()
    // Ending only resolves `ended`. Whether and when the release exits on that is up to its
    // behaviour.
    return { exit, end: () => resolve(1) }
  }
  const code = await launch(root, run, log)
  return [...versions, code]
}

test.each<[string, string, Behaviour]>([
  ['fails', onTrial, fails],
  ['says so', onTrial, failsAfter(() => says('failed'), 0)],
  ['hangs', onTrial, staysOpen],
  ['fails, under a record with the line ends of Windows', onTrial.replaceAll('\n', '\r\n'), fails],
  ['fails, when the one before is gone', record('0.2.0', 1), fails],
])('the release before takes over for good from one on trial that %s', async (_, text, current) => {
  writeFileSync(file, text)
  expect(await start(current)).toEqual(['0.3.0', '0.2.1', 0])
  // The failure left 0.3.0 no starts, so the second start passes it over without running it.
  expect(await start(current)).toEqual(['0.2.1', 0])
  expect(readFileSync(file, 'utf8')).toBe(text)
})

test.each<[string, string, Behaviour, number]>([
  ['is closed while on trial', onTrial, isClosed, 0],
  ['is killed while on trial', onTrial, isKilled, 137],
  ['works, and fails after earlier good starts', healthy, failsAfter(() => says('works')), 3],
  ['is killed after earlier good starts', healthy, isKilled, 137],
  ['fails after it has proved itself', onTrial, failsAfter(() => markHealthy(root, '0.3.0')), 3],
  ['fails after it could only say that it works', onTrial, failsAfter(() => says('works')), 3],
  [
    'fails after it has installed the next',
    healthy,
    failsAfter(async () => {
      await says('works')
      // The record now names another release, so only the word said before can show that this
      // start went well.
      activate(root, '0.4.0', '0.3.0')
    }),
    3,
  ],
])('nothing follows a release that %s', async (_, text, current, code) => {
  writeFileSync(file, text)
  expect(await start(current)).toEqual(['0.3.0', code])
})

test.each<[string, Behaviour, number | string]>([
  ['stays open', staysOpen, 0],
  ['has told of its failure', failsAfter(() => says('failed')), 3],
  ['ends without a word', fails, 'Release 0.3.0 failed (exit code 3)'],
])('the only release there is is never given up when it %s', async (_, current, outcome) => {
  rmSync(installed('0.2.1'), { recursive: true })
  // With no other release installed, 0.3.0 is the last choice and so not on trial: no starts are
  // counted and no clock ends it.
  writeFileSync(file, record('0.3.0', 1))
  // Five starts are more than the three that a trial allows.
  for (let starts = 0; starts < 5; starts++) {
    expect(await start(current).catch(({ message }) => ['0.3.0', message])).toEqual(['0.3.0', outcome])
  }
})

test.each<[string, () => void, (string | number)[]]>([
  ['without a record', () => rmSync(file), ['0.3.0', 0]],
  ['with half a record', () => writeFileSync(file, '[release]\ncurr'), ['0.3.0', 0]],
  ['with an empty executable', () => writeFileSync(join(installed('0.3.0'), 'Marlox.exe'), ''), ['0.2.1', 0]],
  ['without its executable', () => rmSync(join(installed('0.3.0'), 'Marlox.exe')), ['0.2.1', 0]],
  [
    'without its host',
    () => rmSync(join(installed('0.3.0'), 'resources'), { recursive: true }),
    ['0.2.1', 0],
  ],
])('what is sound starts %s, and that is logged', async (_, damage, started) => {
  rmSync(file, { recursive: true, force: true })
  writeFileSync(file, healthy)
  install('0.2.0', '0.0.9')
  const logged: string[] = []
  damage()
  expect(await start(isClosed, message => logged.push(message))).toEqual(started)
  // Without a readable record there is no current release, so even the newest, 0.3.0, is logged as
  // a step back.
  expect(logged).toEqual([expect.stringContaining(`going back to ${started[0]}`)])
  rmSync(file, { recursive: true, force: true })
})

test('a release that was given up never starts, whatever becomes of the others', async () => {
  writeFileSync(file, onTrial)
  await start(fails)
  rmSync(installed('0.2.1'), { recursive: true })
  await expect(start(isClosed)).rejects.toThrow('0.3.0 is damaged or was given up')
  // Giving up is noted in the release's own folder, so losing the record does not bring it back.
  rmSync(file)
  await expect(start(isClosed)).rejects.toThrow('current.ini names no release')
  install('0.2.0')
  expect(await start(isClosed)).toEqual(['0.2.0', 0])
})

test('a release that was given up is tried afresh once it is installed again', async () => {
  writeFileSync(file, onTrial)
  await start(fails)
  // Must undo the zero starts left by the failure, or `launch` would skip 0.3.0 again.
  activate(root, '0.3.0', '0.2.1')
  expect(await start(isClosed)).toEqual(['0.3.0', 0])
})

test.each([
  ['cannot be started', missing],
  ['was damaged after good starts', fails],
])('a release that %s makes way each time, also for one that has yet to work', async (_, current) => {
  // A release that has worked before is not on trial, so its failure is not noted and it runs
  // first again each time. With 0.2.0 as the one before, which is not installed, 0.2.1 follows as
  // the newest of the rest.
  for (const text of [healthy, record('0.2.0', 0), healthy]) {
    writeFileSync(file, text)
    expect(await start(current)).toEqual(['0.3.0', '0.2.1', 0])
  }
})

test('a release that has proved itself may stay open, and is started again when that came too late', async () => {
  const provesItself = () => markHealthy(root, '0.3.0')
  writeFileSync(file, onTrial)
  const works: Behaviour = ended => {
    provesItself()
    return staysOpen(ended)
  }
  expect(await start(works)).toEqual(['0.3.0', 0])

  // The proof above has made the record healthy, so the trial has to be set up anew.
  writeFileSync(file, onTrial)
  // The proof is written only once the launcher ends the release at 300 s, but before it exits. So
  // it was merely slow and runs again, now with the limit behind it.
  const isSlow: Behaviour = ended => staysOpen(ended.finally(provesItself))
  expect(await start(isSlow)).toEqual(['0.3.0', '0.3.0', 0])
})

/**
 * Each start that is closed without proof uses up one: 3, 2, 1, then none, and the fourth goes to
 * 0.2.1.
 */
const threeStarts = ['0.3.0', '0.3.0', '0.3.0', '0.2.1', '0.2.1']

test.each<[string, string[], () => unknown]>([
  ['three starts', threeStarts, () => {}],
  ['three starts over damaged notes', threeStarts, () => writeFileSync(notes('0.3.0'), '{"rel')],
  ['every start where no notes can be kept', Array(5).fill('0.3.0'), () => mkdirSync(notes('0.3.0'))],
])('a release that is closed before it has proved itself has %s', async (_, versions, prepare) => {
  prepare()
  writeFileSync(file, onTrial)
  for (const version of versions) expect(await start(isClosed)).toEqual([version, 0])
})

test('a start that only finds the program running does not count', async () => {
  writeFileSync(file, onTrial)
  // Runs while the outer start holds the lock, so these clicks find it taken and use up nothing.
  // In the third round no start is left, and only the answer of the holder lets them through.
  const isStartedAgain = async () => {
    for (let clicks = 0; clicks < 3; clicks++) expect(await start(isClosed)).toEqual(['0.3.0', 0])
    return 0
  }
  for (const version of threeStarts) expect(await start(isStartedAgain)).toEqual([version, 0])
})

test('a second start of a release that hangs is ended, too', async () => {
  writeFileSync(file, onTrial)
  let second: unknown
  const isStartedAgain: Behaviour = async ended => {
    // Both launchers count on the same fake clock, so the hour ends both releases. The second just
    // passes on code 1. The first judges, gives 0.3.0 up and falls back.
    second = await start(staysOpen)
    return ended
  }
  expect(await start(isStartedAgain)).toEqual(['0.3.0', '0.2.1', 0])
  expect(second).toEqual(['0.3.0', 1])
})

test('a release that does not end when asked to is killed', async () => {
  const script = '#!/bin/sh\ntrap "" TERM\nwhile :; do sleep 0.1; done'
  writeTree(installed('0.4.0'), { 'Marlox.exe': script })
  const release = runRelease(root, '0.4.0')
  // Windows refuses to end a process twice.
  vi.spyOn(ChildProcess.prototype, 'kill').mockImplementationOnce(function (this: ChildProcess) {
    // `emit` is true as `runRelease` listens, so this returns false like a failed kill. The
    // process has a pid, so the error must not reject `exit`.
    return !this.emit('error', new Error('kill EPERM'))
  })
  // Set before `end`, which starts the ten seconds of grace, so that they pass at once.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  release.end()
  vi.runAllTimers()
  // 128 and 9, the number of SIGKILL.
  expect(await release.exit).toBe(137)
})
