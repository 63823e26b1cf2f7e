/*
 * Puts `openProgramWindow` on a fake shell and reads back what it does. The callbacks it hands
 * over are kept on one emitter, apart from the navigation filter, so a test plays the web engine
 * by emitting an event. What the window then logs, tells, loads or evaluates lands in one list, so
 * its order is compared as well.
 */
import { EventEmitter } from 'node:events'
import { setImmediate as nextTurn } from 'node:timers/promises'
import { beforeEach, expect, test } from 'vitest'
import type { Shell, ShellWindow } from '../shell/shell.ts'
import type { Host } from './running-host.ts'
import { openProgramWindow } from './window.ts'

const news = 'marlox://app/news'

let events: EventEmitter
/** What the host logged, told the user and loaded, in order. */
let done: unknown[]
let mayNavigate: (url: string) => boolean
let print: () => Promise<void>

beforeEach(async () => {
  events = new EventEmitter()
  done = []
  const window: Partial<ShellWindow> = {
    load: async url => done.push(url) > 0,
    // Looked up at the call, for a test sets `print` only after the window was opened.
    print: () => print(),
    onPageGone: f => void events.on('page gone', f),
    onControlKey: (_keys, f) => void events.on('print key', f),
    onNewWindow: f => void events.on('new window', f),
    filterNavigation(f) {
      mayNavigate = f
    },
    askForDownloads: f => void events.on('download end', f),
    frames: () => [{ evaluate: async script => done.push(script), send() {} }],
  }
  const shell: Partial<Shell> = {
    openWindow: async () => window as ShellWindow,
    ask: async ({ message }) => done.push(message),
  }
  const services: Partial<Host['services']> = { onLocalDataLost: f => void events.on('data lost', f) }
  await openProgramWindow({ shell, root: '', services, log: message => void done.push(message) } as Host)
})

test('without the data service the page stays, and every attempt to leave it is explained once', async () => {
  const notice = 'Служба локальных данных остановилась.'
  expect(mayNavigate(news)).toBe(true)
  events.emit('data lost')
  // The refusal asks for the notice again, but the first is still open in this turn, so none is
  // added.
  expect(mayNavigate(news)).toBe(false)
  expect(done).toEqual([notice])
  // Lets the first notice end. Without this turn the attempt below would count as a repeat and add
  // nothing.
  await nextTurn()
  events.emit('new window', news)
  expect(done).toEqual([notice, notice])
})

test('a page that is gone is logged and told of', () => {
  events.emit('page gone', 'oom')
  expect(done).toEqual(['Page process gone: oom', 'Страница аварийно завершила работу.'])
})

test('only a print that failed is told of', async () => {
  // The loop assigns the outer `print`, so the same key meets one that succeeds, then one that
  // fails.
  for (print of [async () => {}, () => Promise.reject(new Error('Print job failed'))]) {
    events.emit('print key')
    await nextTurn()
  }
  expect(done).toEqual(['Printing failed: Print job failed', 'Не удалось напечатать страницу.'])
})

test('the pages hear how the saving of a file has ended, and the user of one that failed', () => {
  events.emit('download end', 'completed', 'a.csv')
  events.emit('download end', 'cancelled', '')
  expect(done).toEqual(['globalThis.marloxFileEnd?.(true)', 'globalThis.marloxFileEnd?.(false)'])
  // Only an interrupted save is logged and told of. A cancelled one just gives the pages `false`.
  events.emit('download end', 'interrupted', 'b.csv')
  expect(done.slice(2)).toEqual([
    'globalThis.marloxFileEnd?.(false)',
    'Saving failed: b.csv',
    'Не удалось сохранить файл b.csv',
  ])
})
