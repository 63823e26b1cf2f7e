// Electron can't run where the tests do. These hold the adapter to the events that its declarations describe, no more.
import { EventEmitter } from 'node:events'
import { beforeEach, expect, test, vi } from 'vitest'
import { electronShell } from './electron.ts'
import type { ShellWindow, WindowOptions } from './shell.ts'

// The fake window takes `page` and `frame` from the variables below when it is constructed, so
// `beforeEach` has to fill both before it calls `openWindow`. What the adapter passes in is kept
// in `sizes` and `pinned` for the tests to read.
vi.mock('electron', () => ({
  app: { on() {} },
  BrowserWindow: class {
    webContents = page
    on = frame.on.bind(frame)
    constructor({ width, height, minWidth, minHeight }: WindowOptions) {
      sizes = { width, height, minWidth, minHeight }
    }
    setAppDetails = (details: object) => {
      pinned = details
    }
    /**
     * Every load is rejected, so only `isLoading` can make the difference between the two outcomes
     * of `load`.
     */
    loadURL = () => Promise.reject(new Error('ERR_ABORTED (-3)'))
  },
  screen: { getPrimaryDisplay: () => ({ workAreaSize: { width: 1280, height: 672 } }) },
}))

/**
 * The window's history, with `shown` as the index of the current entry: 1 is the document, 0 the
 * page before it.
 */
const visited = ['marlox://app/news', 'marlox://app/reference/settlements/documents/sp50.pdf']
let shown: number
let printFailure: string
let isLoading: boolean
let frame: EventEmitter
let page: EventEmitter
let session: EventEmitter
let window: ShellWindow
let pinned: object
let sizes: object

// Takes the place of the real platform, so that the Windows behaviour is tested on whichever
// system runs this.
vi.spyOn(process, 'platform', 'get').mockReturnValue('win32')

beforeEach(async () => {
  shown = 1
  session = new EventEmitter()
  page = Object.assign(new EventEmitter(), {
    session,
    setWebRTCIPHandlingPolicy() {},
    isDestroyed: () => false,
    isLoadingMainFrame: () => isLoading,
    // Reports failure each time; the reason alone separates a declined print from a broken one.
    print: (_options: object, done: (printed: boolean, reason: string) => void) => done(false, printFailure),
    navigationHistory: {
      canGoBack: () => shown > 0,
      getActiveIndex: () => shown,
      getEntryAtIndex: (index: number) => ({ url: visited[index] }),
      goBack: () => shown--,
    },
  })
  frame = new EventEmitter()
  const size = { width: 1440, height: 960, minWidth: 1250, minHeight: 720 }
  // The space in the path is why the relaunch command is expected in quotes.
  const launcher = String.raw`C:\Мои программы\Marlox.exe`
  window = await electronShell('').openWindow({ title: 'Marlox', launcher, ...size })
})

test('an icon pinned to the taskbar of Windows starts the launcher', () => {
  expect(pinned).toEqual({
    appId: expect.stringMatching(/^\S+$/),
    relaunchCommand: String.raw`"C:\Мои программы\Marlox.exe"`,
    relaunchDisplayName: 'Marlox',
  })
})

test('the window is no larger than the screen beside the taskbar', () => {
  // The work area is 1280 by 672. Width 1440 shrinks to 1280, height 960 and minimum height 720
  // both shrink to 672, and the minimum width of 1250 already fits.
  expect(sizes).toEqual({ width: 1280, height: 672, minWidth: 1250, minHeight: 672 })
})

/**
 * `key` is the same for every press and only `code` varies, since Alt with the numeric keypad
 * enters characters by their code.
 */
const pressWithAlt = (code: string) =>
  page.emit('before-input-event', {}, { type: 'keyDown', alt: true, key: 'ArrowLeft', code })
const pressBackButton = () => frame.emit('app-command', {}, 'browser-backward')

test.each([
  ['Alt+Left', () => pressWithAlt('ArrowLeft')],
  ['the back button of the mouse', pressBackButton],
])('%s leads back from a document, unless the host forbids the way', (_, press) => {
  window.filterNavigation(() => false)
  press()
  expect(shown).toBe(1)
  window.filterNavigation(url => url === visited[0])
  press()
  // At index 0 `canGoBack` is false, so this further press must leave `shown` at 0 instead of
  // taking it to -1.
  press()
  expect(shown).toBe(0)
})

test('typing the code of a character leads nowhere', () => {
  pressWithAlt('Numpad4')
  expect(shown).toBe(1)
})

test('a load fails unless the user has gone on to another page', async () => {
  isLoading = true
  // A main frame that is still loading means another page has replaced this one, so the rejection
  // becomes `false`.
  expect(await window.load('marlox://app/')).toBe(false)
  isLoading = false
  await expect(window.load('marlox://app/')).rejects.toThrow('ERR_ABORTED')
})

test('a print fails unless the user declined it', async () => {
  printFailure = 'Print job canceled'
  await window.print()
  printFailure = 'Print job failed'
  await expect(window.print()).rejects.toThrow('Print job failed')
})

test('tells how every download has ended', () => {
  const ends: string[] = []
  window.askForDownloads((end, place) => ends.push(`${end} ${place}`))
  for (const state of ['completed', 'cancelled', 'interrupted']) {
    // A fresh item for each state, whose path differs, so that a listener that mixed up the
    // downloads would show in the result.
    const item = { getFilename: () => 'a.csv', getSavePath: () => `${state}.csv`, setSaveDialogOptions() {} }
    const download = Object.assign(new EventEmitter(), item)
    session.emit('will-download', {}, download)
    download.emit('done', {}, state)
  }
  expect(ends).toEqual(['completed completed.csv', 'cancelled cancelled.csv', 'interrupted interrupted.csv'])
})
