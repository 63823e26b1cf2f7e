import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { AccessStore } from '../core.ts'
import type { Question, Shell, ShellWindow } from '../shell/shell.ts'
import type { Updater } from '../updater/updater.ts'
import { openBridge } from './bridge.ts'
import type { Host } from './running-host.ts'

const page = 'marlox://app/access'
const state = { status: 'ready', message: 'Обновление скачано.', version: '0.3.0' } as const

let folder: string
let access: AccessStore
/** Everything that the host did, in order. */
let done: unknown[]
let answers: Map<string, (sender: string | null, value?: unknown) => unknown>
/** What the frames of the window say when they are asked for their save, and the user to each question. */
let saves: (() => Promise<unknown>)[]
let choices: number[]
let install: () => Promise<void>
let packaged: boolean

beforeEach(() => {
  vi.useFakeTimers()
  folder = mkdtempSync(join(tmpdir(), 'marlox-bridge-'))
  access = new AccessStore(folder)
  writeFileSync(join(folder, 'Marlox.exe'), 'launcher')
  packaged = true
  done = []
  answers = new Map()
  choices = []
  saves = [async () => true]
  install = async () => void done.push('install')
  const request = new AbortController()
  request.signal.addEventListener('abort', () => done.push('abort'))
  const window = {
    frames: () =>
      saves.map((evaluate, index) => ({
        evaluate,
        send(channel: string, value: unknown) {
          if (index === 1) throw new Error('The frame has gone')
          done.push([channel, value])
        },
      })),
  }
  openBridge({
    shell: {
      answer: (channel, f) => void answers.set(channel, f),
      async ask({ message }: Question) {
        done.push(message)
        return choices.shift()
      },
      quit: () => void done.push('quit'),
      relaunch: target => void done.push(['relaunch', target]),
      get packaged() {
        return packaged
      },
      online: { closeAllConnections: async () => void done.push('close connections') },
    } as Partial<Shell> as Shell,
    root: folder,
    access,
    controllers: new Set([request]),
    window: window as Partial<ShellWindow> as ShellWindow,
    updater: {
      state,
      check: async () => void done.push('check'),
      install: () => install(),
    } as Partial<Updater> as Updater,
  } as Partial<Host> as Host)
})
afterEach(() => {
  vi.useRealTimers()
  rmSync(folder, { recursive: true })
})

const request = async (channel: string, value?: unknown, sender: string | null = page) =>
  answers.get(channel)!(sender, value)

test('only pages of the program are answered', async () => {
  for (const channel of ['desktop:access', 'desktop:set-access', 'desktop:updates', 'desktop:install']) {
    for (const sender of [null, 'about:blank', 'marlox://app', 'marlox://application/', 'https://app/']) {
      await expect(request(channel, undefined, sender), `${channel} ${sender}`).rejects.toThrow(
        'Untrusted caller',
      )
    }
  }
  expect(await request('desktop:access')).toEqual({ ai: true, updatesStatistics: true })
  expect(await request('desktop:updates')).toEqual(state)
})

test('a changed permission takes effect before the pages hear of it', async () => {
  saves = [async () => true, async () => true, async () => true]
  const off = { ai: true, updatesStatistics: false }
  const on = { ai: true, updatesStatistics: true }
  expect(await request('desktop:set-access', off)).toEqual(off)
  const change = ['desktop:access-change', off]
  expect(done.splice(0)).toEqual(['abort', 'close connections', change, change])
  await request('desktop:set-access', on)
  expect(done.splice(0)).toEqual([['desktop:access-change', on], ['desktop:access-change', on], 'check'])
  await expect(request('desktop:set-access', { ai: true })).rejects.toThrow('Invalid access settings')
  expect(done).toEqual([])
})

const question = 'Установить скачанное обновление?'
const refusal = 'Перезапуск отменён: сохранение расчётов не подтверждено.'

test('an update is installed once every frame has saved its work', async () => {
  choices = [0]
  saves = [async () => true, async () => true]
  const installed = request('desktop:install')
  await vi.advanceTimersByTimeAsync(1_499)
  expect(done).toEqual([question])
  await vi.advanceTimersByTimeAsync(1)
  expect(await installed).toBe(true)
  const launcher = { executable: join(folder, 'Marlox.exe'), args: [] }
  expect(done).toEqual([question, 'install', ['relaunch', launcher], 'quit'])
})

test.each([
  ['an installed program', true, []],
  ['a program that was not installed', false, [['relaunch', undefined]]],
])('without a launcher %s says so before it quits', async (_, isPackaged, restart) => {
  rmSync(join(folder, 'Marlox.exe'))
  packaged = isPackaged
  choices = [0, 0]
  const installed = request('desktop:install')
  await vi.advanceTimersByTimeAsync(1_500)
  await installed
  expect(done).toEqual([question, 'install', 'Новая версия не запустится автоматически.', ...restart, 'quit'])
})

test('a declined update changes nothing', async () => {
  choices = [1]
  expect(await request('desktop:install')).toBe(false)
  expect(done).toEqual([question])
})

test.each<[string, () => Promise<unknown>]>([
  ['says no', async () => false],
  ['answers something else than true', async () => 'true'],
  ['fails', () => Promise.reject(new Error('Storage is full'))],
  ['never answers', () => new Promise(() => {})],
])('no update is installed when a frame %s', async (_, save) => {
  choices = [0, 0]
  saves = [async () => true, save]
  const installed = request('desktop:install')
  await vi.advanceTimersByTimeAsync(31_500)
  expect(await installed).toBe(false)
  expect(done).toEqual([question, refusal])
})

test('a failed installation leaves the program running', async () => {
  choices = [0]
  install = () => Promise.reject(new Error('No permitted update'))
  const failure = expect(request('desktop:install')).rejects.toThrow('No permitted update')
  await vi.advanceTimersByTimeAsync(1_500)
  await failure
  expect(done).toEqual([question])
})
