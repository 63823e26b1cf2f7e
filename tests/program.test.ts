/*
 * Starts the built program as a real process and checks it from outside, through its page, its
 * log, its files and its process tree. The first group shares one program and one root, and its
 * tests run in order: some leave behind a page, a language or a dead service that later ones start
 * from. The last group starts a release put together from links and copies, which each test
 * changes further. Install roots are temporary and removed only when nothing runs in them any
 * longer.
 */
import type { ChildProcess } from 'node:child_process'
import {
  cpSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { DesktopBridge } from '@marlox/product-shell/desktop-bridge'
import { projectRoot } from '@marlox/testing'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest'
import { descendants, runningIn, stillRunning } from './testing/processes.ts'
import { built, exitOf, logOf, SLOW, startProcess, startProgram } from './testing/running-program.ts'

/**
 * Exists only within the page, so it may be used only inside callbacks given to evaluate.
 */
declare const marloxDesktop: DesktopBridge

/**
 * Recognises the service by its command line among the descendants of the program, and answers
 * undefined while it has not started.
 */
const localService = (program: ChildProcess) =>
  descendants(program.pid!).find(({ command }) => command.includes('local-service.js'))

/** Removes an install root once no process writes into it any more. */
async function removeRoot(root: string): Promise<void> {
  // A process that is still ending could hold files open or write new ones while the folder is
  // being removed.
  await vi.waitUntil(() => runningIn(root).length === 0, SLOW)
  rmSync(root, { recursive: true, force: true, maxRetries: 5 })
}

describe('the running program', () => {
  let root: string
  let program: ChildProcess
  let page: Page
  beforeAll(async () => {
    root = mkdtempSync(join(tmpdir(), 'marlox-program-'))
    ;({ program, page } = await startProgram(root))
  })
  afterAll(async () => {
    // Listening starts before the kill, so a quick exit is not missed. When the program has
    // already ended, kill answers false and nothing is awaited.
    const exit = exitOf(program)
    if (program.kill()) await exit
    await removeRoot(root)
  })

  test('shows the home page in Russian and says that it is ready', async () => {
    expect(logOf(root)).toMatch(/ Ready \d+\.\d+\.\d+\n/)
    await expect.poll(() => page.evaluate(() => localStorage.getItem('quenvar-language')), SLOW).toBe('ru')
    expect(await page.locator('.qvr-header-actions').isVisible()).toBe(true)
    // A single entry means that the start left no earlier page to go back to.
    expect(await page.evaluate(() => history.length)).toBe(1)
  })

  test('answers a page from the settlement database', async () => {
    const names = await page.evaluate(async () => {
      const answer = await fetch(`/api/settlements/search?q=${encodeURIComponent('Тула')}`)
      const { options } = await answer.json()
      return options.map((place: { locality: string }) => place.locality)
    })
    expect(names).toContain('Тула')
  })

  test('serves the calculator at an address as long as the longest link to a calculation', async () => {
    const status = await page.evaluate(
      async () => (await fetch(`/calculators/heat-loss?c=${'A'.repeat(1_398_102)}`)).status,
    )
    expect(status).toBe(200)
  })

  test('lets no page, frame or worker reach a foreign address', async () => {
    const heard: string[] = []
    const outside = createServer((request, response) => {
      heard.push(request.url!)
      // The header allows every origin, so a refusal below can't come from the browser's rule on
      // foreign origins.
      response.writeHead(200, { 'Access-Control-Allow-Origin': '*' }).end()
    }).listen(0, '127.0.0.1')
    await new Promise(resolve => outside.on('listening', resolve))
    const address = `http://127.0.0.1:${(outside.address() as AddressInfo).port}`

    const results = await page.evaluate(async address => {
      // The attempt is kept as text so that the page, the frame and the worker each run it with
      // their own fetch.
      const attempt = `fetch('${address}').then(() => 'reached', () => 'refused')`
      const frame = document.createElement('iframe')
      document.body.append(frame)
      const worker = new Worker(
        URL.createObjectURL(new Blob([`${attempt}.then(postMessage)`], { type: 'text/javascript' })),
      )
      // A socket does not go through fetch, so it is tried separately, on the same port.
      const socket = new WebSocket(address.replace('http', 'ws'))
      return Promise.all([
        // biome-ignore lint/security/noGlobalEval: the frame's own fetch is what is tried here.
        eval(attempt),
        (frame.contentWindow as typeof globalThis & Window).eval(attempt),
        new Promise(resolve => {
          worker.onmessage = event => resolve(event.data)
        }),
        new Promise(resolve => {
          socket.onopen = () => resolve('reached')
          socket.onerror = () => resolve('refused')
        }),
      ])
    }, address)
    outside.close()
    expect(results).toEqual(['refused', 'refused', 'refused', 'refused'])
    // The answers show what the page was told; this shows that no request reached the server
    // either.
    expect(heard).toEqual([])
  })

  test('keeps the permissions that a page sets', async () => {
    const access = { ai: false, updatesStatistics: true }
    const heard = await page.evaluate(async access => {
      // The listener is set before the change is made, otherwise its message could come too early
      // to be heard.
      const change = new Promise(resolve => marloxDesktop.onAccess(resolve))
      await marloxDesktop.setAccess(access)
      return change
    }, access)
    expect(heard).toEqual(access)
    expect(JSON.parse(readFileSync(join(root, 'user-data/access.json'), 'utf8'))).toEqual(access)
  })

  test('opens what belongs to it in its one window, and nothing else', async () => {
    // The void keeps evaluate from trying to send the opened window back as its result.
    await page.evaluate(() => void window.open('/news'))
    await page.waitForURL('**/news')
    // The handle holds on to the opened window, so that its closed flag can be polled from the
    // page that opened it.
    const popup = await page.evaluateHandle(() => ({ window: window.open('https://example.org/window')! }))
    await expect.poll(() => popup.evaluate(({ window }) => window.closed), SLOW).toBe(true)
    // The wait begins before the navigation and is awaited after it, so the event can't slip by in
    // between.
    const refused = page.waitForEvent('requestfailed', request => request.url() === 'https://example.org/')
    await page.evaluate(() => {
      location.href = 'https://example.org/'
    })
    // This error stands for a navigation that was called off, unlike one for a failed connection
    // or name lookup. The page therefore stays on /news, where the first step of this test took
    // it.
    expect((await refused).failure()?.errorText).toBe('net::ERR_ABORTED')
    expect(new URL(page.url()).pathname).toBe('/news')
  })

  test('shows a document in the viewer of its engine, one step from the page with its link', async () => {
    await page.evaluate(() => {
      const href = '/reference/settlements/documents/sp50.pdf#page=21'
      Object.assign(document.createElement('a'), { href, target: '_blank', rel: 'noreferrer' }).click()
    })
    // The viewer is a frame of the browser's own PDF extension, and the frame appears some time
    // after the click.
    const viewer = await vi.waitUntil(() => page.frame({ url: /^chrome-extension:.*\.html$/ }), SLOW)
    await expect.poll(() => viewer.evaluate(() => Boolean(customElements.get('pdf-viewer'))), SLOW).toBe(true)
    // One step back has to land on the page with the link, so opening the document may add just
    // one entry to the history.
    await page.goBack()
    expect(new URL(page.url()).pathname).toBe('/news')
  })

  test('shows no menu of the browser', async () => {
    const opensMenu = await page.evaluate(() =>
      document.body.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true })),
    )
    // dispatchEvent answers false when a listener cancelled the event, and a cancelled contextmenu
    // event opens no menu.
    expect(opensMenu).toBe(false)
  })

  test('keeps a second start to itself', async () => {
    // The second process gets the same root. It has to end by itself without an error, while the
    // first runs on.
    expect(await exitOf(startProcess(built, root))).toBe(0)
    expect(program.exitCode).toBe(null)
  })

  test('has on the disk within seconds what a page stores, so that a power cut loses nothing', async () => {
    const storage = join(root, 'user-data/sessionData/Default/Local Storage/leveldb')
    // Latin-1 turns each byte into one character, so plain text can be looked for in binary files
    // without a decoding error.
    const stored = () => readdirSync(storage).map(file => readFileSync(join(storage, file), 'latin1'))
    // Each value replaces the one before under the same key, so finding it proves that this very
    // write reached the disk.
    for (const typed of ['typed first', 'typed second', 'typed third']) {
      await page.evaluate(typed => localStorage.setItem('draft', typed), typed)
      // By itself the browser would write only the first at once, and the others in the next minutes.
      await expect
        .poll(() => stored().some(content => content.includes(typed)), { timeout: 20_000 })
        .toBe(true)
    }
  })

  test('ends with its window and leaves nothing running', async () => {
    // The language is stored just before the window closes, and the next test expects to find it.
    await page.evaluate(() => localStorage.setItem('quenvar-language', 'de'))
    // The list is taken while the program runs, because its children can't be traced from its pid
    // after it has ended. The count below guards against an empty list, with which the last check
    // would prove nothing.
    const started = descendants(program.pid!)
    expect(started.length).toBeGreaterThan(2)
    const exit = exitOf(program)
    await page.close()
    expect(await exit).toBe(0)
    await expect.poll(() => stillRunning(started), SLOW).toEqual([])
  })

  test('opens the next time in the language that the user chose', async () => {
    ;({ program, page } = await startProgram(root))
    await page.getByRole('link', { name: 'Neuigkeiten' }).first().waitFor()
    expect(new URL(page.url()).search).toBe('')
    expect(await page.evaluate(() => localStorage.getItem('quenvar-language'))).toBe('de')
  })

  test('keeps its page when the data service dies, and logs that', async () => {
    process.kill(localService(program)!.pid, 'SIGKILL')
    await expect.poll(() => logOf(root), SLOW).toMatch(/Local service exited \w+; pages are unavailable/)
    // The navigation is called off and the page that was open stays, which the visible header then
    // confirms.
    await expect(page.goto(new URL('/news', page.url()).href)).rejects.toThrow('ERR_ABORTED')
    expect(await page.locator('.qvr-header-actions').isVisible()).toBe(true)
  })

  test('logs a page whose process is gone', async () => {
    const devtools = await page.context().newCDPSession(page)
    // The process that should answer is the one that crashes, so the call is not awaited and its
    // failure is dropped.
    devtools.send('Page.crash').catch(() => {})
    await expect.poll(() => logOf(root), SLOW).toContain('Page process gone: crashed')
  })
})

test('a program that is killed while it starts leaves no service behind', async () => {
  const root = mkdtempSync(join(tmpdir(), 'marlox-program-'))
  const program = startProcess(built, root)
  // Killing earlier would prove nothing, as there would be no service yet that could stay behind.
  await vi.waitUntil(() => localService(program), SLOW)
  const started = descendants(program.pid!)
  const exit = exitOf(program)
  // SIGKILL gives the program no chance to run code of its own, so the service has to end without
  // being told by it.
  program.kill('SIGKILL')
  await exit
  await expect.poll(() => stillRunning(started), SLOW).toEqual([])
  await removeRoot(root)
})

describe('a changed release', () => {
  let root: string
  let host: string
  let site: string
  beforeAll(() => {
    root = mkdtempSync(join(tmpdir(), 'marlox-program-'))
    // Beside the built release, where the program finds its packages.
    host = mkdtempSync(join(projectRoot, 'dist/changed-'))
    site = join(host, 'site')
    // These are copies because a test rewrites the configuration, which must not touch the built
    // release.
    for (const file of ['main-chromium.js', 'local-service.js', 'desktop-config.json', 'public-key.pem']) {
      cpSync(join(built, file), join(host, file))
    }
    mkdirSync(join(site, 'api'), { recursive: true })
    // The large folders are only linked. Removing such a link later leaves the built folder as it
    // was.
    for (const folder of ['database', 'portal'])
      symlinkSync(join(built, 'site', folder), join(site, folder), 'junction')
  })
  afterAll(() => Promise.all([root, host].map(removeRoot)))

  test('stays on trial when its home page is not the portal’s', async () => {
    // The record names 0.3.0 as current and still pending. A failed start must leave the file
    // exactly so, which the last line checks.
    const record = '[release]\ncurrent=0.3.0\nprevious=0.2.1\npending=1\n'
    const configuration = join(host, 'desktop-config.json')
    const shipped = JSON.parse(readFileSync(configuration, 'utf8'))
    writeFileSync(configuration, JSON.stringify({ ...shipped, version: '0.3.0' }))
    writeFileSync(join(root, 'current.ini'), record)
    // The service code is copied, not linked, since a later test overwrites one of its modules.
    cpSync(join(built, 'site/api'), join(site, 'api'), { recursive: true })
    writeFileSync(join(site, 'applications.json'), JSON.stringify([{ mount: '/', output: '.' }]))
    writeFileSync(join(site, 'index.html'), '<h1>Marlox</h1>')
    expect(await exitOf(startProcess(host, root))).toBe(1)
    expect(logOf(root)).toContain('Startup failed: New release interface failed to load')
    expect(readFileSync(join(root, 'current.ini'), 'utf8')).toBe(record)
  })

  test('works when its home page is left at once, and when the launcher can’t be told so', async () => {
    writeFileSync(join(site, 'index.html'), '<script>location.href = "/left.html"</script>')
    writeFileSync(join(site, 'left.html'), '<h1>Marlox</h1>')
    // A folder stands where the new record would be written, so writing fails with EISDIR. The
    // program must log that and still become ready.
    mkdirSync(join(root, 'current.ini.new'))
    const program = startProcess(host, root)
    const exit = exitOf(program)
    // The version comes from the configuration that the test before wrote.
    await expect.poll(() => logOf(root), SLOW).toContain('Ready 0.3.0')
    expect(logOf(root)).toContain('Launch record deferred: EISDIR')
    program.kill()
    expect(await exit).toBe(0)
  })

  test('gets no further than the loopback interface from within a service', async () => {
    writeFileSync(
      join(site, 'api/repository.js'),
      `import { connect } from 'node:net'
       import { spawn } from 'node:child_process'
       const messages = [() => connect(80, '198.51.100.1'), () => spawn('node')].map(attempt => {
         try { attempt(); return 'reached' } catch (error) { return error.message }
       })
       throw new Error(messages.join('; '))`,
    )
    expect(await exitOf(startProcess(host, root))).toBe(1)
    expect(logOf(root)).toContain(
      'Local service internet access denied; Local service child processes denied',
    )
    expect(logOf(root)).toContain('Startup failed: Local service exited 1')
  })

  test('does not start on a damaged database', async () => {
    // Takes away the log and the launch record of the tests before, so that only this start is
    // judged.
    await removeRoot(root)
    rmSync(join(site, 'database'))
    mkdirSync(join(site, 'database'))
    // These 15 characters begin the header of an SQLite file, which is 100 bytes long, so the file
    // looks like a database but holds none.
    writeFileSync(join(site, 'database/settlements.sqlite'), 'SQLite format 3')
    expect(await exitOf(startProcess(host, root))).toBe(1)
    expect(logOf(root)).toContain('Startup failed: Локальная база справочника повреждена.')
  })
})
