/**
 * The cutting calculator's built page: what its first screen loads, a keystroke until it is drawn and until it is on
 * the disk, and the click on the calculate button until the first diagram. Beside them stands the bare write of one
 * small record. The list of thousands of boards and the report are measured in `cutting-report.ts`.
 */
import { serveBuiltPage } from '@marlox/testing'
import type { Page } from 'playwright-core'
import {
  button,
  editable,
  enterOrder,
  field,
  openCalculator,
  openTab,
} from '../../apps/cutting/src/testing/cutting-page.ts'
import { medianOf } from '../timing.ts'

const SAMPLES = 11

const print = (name: string, ms: number) => console.log(`${name.padEnd(44)}${ms.toFixed(0).padStart(6)} ms`)
const partRows = (count: number, pieces: number) =>
  Array.from({ length: count }, (_, index) => `${400 + ((index * 379) % 2300)} ${pieces}`).join('\n')

async function bareWriteMs(): Promise<number> {
  const opening = indexedDB.open('bare')
  opening.onupgradeneeded = () => opening.result.createObjectStore('records')
  await new Promise(resolve => opening.addEventListener('success', resolve))
  const start = performance.now()
  const transaction = opening.result.transaction('records', 'readwrite', { durability: 'strict' })
  transaction.objectStore('records').put('text', 'key')
  await new Promise(resolve => transaction.addEventListener('complete', resolve))
  return performance.now() - start
}

/** From a key to the frame that shows it, and to the message with which the page announces its commit. */
async function keystroke(page: Page): Promise<{ drawnMs: number; storedMs: number }> {
  const watch = await page.evaluateHandle(() => {
    const channel = new BroadcastChannel('quenvar-cutting-v3-updates')
    const pressed = new Promise<Event>(resolve =>
      addEventListener('keydown', resolve, { capture: true, once: true }),
    )
    const since = (done: (resolve: () => void) => void) =>
      pressed.then(({ timeStamp }) => new Promise<void>(done).then(() => performance.now() - timeStamp))
    return {
      drawn: since(resolve => requestAnimationFrame(() => setTimeout(resolve))),
      stored: since(resolve => channel.addEventListener('message', resolve)).finally(() => channel.close()),
    }
  })
  await page.keyboard.press('a')
  return watch.evaluate(async ({ drawn, stored }) => ({ drawnMs: await drawn, storedMs: await stored }))
}

async function measureTyping(page: Page, order: string): Promise<void> {
  await field(page, 'Описание детали 1').focus()
  print(`${order}: key to frame`, await medianOf(SAMPLES, async () => (await keystroke(page)).drawnMs))
  print(`${order}: key to commit`, await medianOf(SAMPLES, async () => (await keystroke(page)).storedMs))
}

/** Calculates and keeps the quick layout; gives the time from the click until its first diagram is drawn. */
async function firstDiagramMs(page: Page): Promise<number> {
  const watch = await page.evaluateHandle(() => ({
    ms: new Promise<number>(resolve => {
      let clickedAt = 0
      addEventListener('click', event => (clickedAt = event.timeStamp), { capture: true, once: true })
      const observer = new MutationObserver(() => {
        if (!document.querySelector('[aria-label^="Схема раскроя"]')) return
        observer.disconnect()
        requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - clickedAt)))
      })
      observer.observe(document.body, { childList: true, subtree: true })
    }),
  }))
  await page.getByText('Рассчитать раскрой', { exact: true }).click()
  const ms = await watch.evaluate(({ ms }) => ms)
  // Ends the search.
  await page.reload()
  await warm(page)
  return ms
}

/** Waits for the workers that the page starts ahead, as a user who has just typed an order has. */
async function warm(page: Page): Promise<void> {
  await editable(page)
  while (page.workers().length < 2) await page.waitForEvent('worker')
  await page.waitForLoadState('networkidle')
}

const built = await serveBuiltPage('apps/cutting')
const openFresh = async () =>
  editable(
    await openTab(await built.browser.newContext({ viewport: { width: 1440, height: 960 } }), built.address),
  )
try {
  // Without its idle moment the page loads only what the first screen needs.
  const cold = await openCalculator(built)
  const files = await cold.evaluate(() =>
    performance.getEntriesByType('resource').map(entry => entry.toJSON()),
  )
  const scripts = files.filter(({ name }) => name.includes('/assets/') && name.endsWith('.js'))
  console.log(
    `first load: ${scripts.map(file => `${file.name.split('/').at(-1)} ${Math.round(file.decodedBodySize / 1000)} kB`).join(', ')}`,
  )
  print('bare write of one record', await medianOf(SAMPLES, () => cold.evaluate(bareWriteMs)))
  await cold.context().close()

  const page = await openFresh()
  await warm(page)
  await enterOrder(page, '6000 0', partRows(30, 10))
  print(
    '300 pieces: click to first diagram',
    await medianOf(SAMPLES, async () => {
      await button(page, 'Удалить расчёт').click()
      await page.getByText('От списка деталей').waitFor()
      return firstDiagramMs(page)
    }),
  )
  await measureTyping(page, '30 rows with their result')
  await page.context().close()

  const large = await openFresh()
  await enterOrder(large, '6000 0', partRows(1000, 2))
  await warm(large)
  await measureTyping(large, '1,000 rows')
  print('1,000 rows: click to first diagram', await firstDiagramMs(large))
  await measureTyping(large, '1,000 rows with their result')
} finally {
  await built.close()
}
