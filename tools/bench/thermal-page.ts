/**
 * The thermal calculator's built page with a wall of ten layers: from the last keystroke to the new result, a search
 * of the material catalogue, and the PDF report. Beside them stand a keystroke and a million exponentials in an empty
 * page.
 */

import { serveBuiltPage } from '@marlox/testing'
import type { Page } from 'playwright-core'
import { encodeShareCode } from '../../apps/thermal/src/link/encode-share-code.ts'
import { wallOfLayers } from '../../apps/thermal/src/testing/report-walls.ts'
import { medianOf } from '../timing.ts'

const SAMPLES = 15

/** Presses a key and gives the time until a part of the page has changed, to the state named, and is drawn, ms. */
async function keystrokeMs(page: Page, key: string, part: string, state = '*'): Promise<number> {
  const shown = await page.evaluateHandle(
    ([part, state]) => {
      const watched = document.querySelector(part)!
      let pressedAt = 0
      // The event's timestamp is on the same clock as performance.now() and marks when the key
      // event arose, so time spent waiting for a busy thread is included.
      addEventListener('keydown', event => (pressedAt = event.timeStamp), { capture: true, once: true })
      // Wrapped in an object, since evaluateHandle would wait for a bare promise while the key is
      // pressed only after it returns.
      return {
        ms: new Promise<number>(resolve => {
          const observer = new MutationObserver(() => {
            // Changes on the way are passed over: results that first turn busy do not match, and
            // the clock runs on until they are ready. The default state matches any element, so
            // there the first change ends the wait.
            if (!watched.matches(state)) return
            observer.disconnect()
            // A frame callback runs before the page is painted, and a timer set in it runs after,
            // so layout and painting are included.
            requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - pressedAt)))
          })
          observer.observe(watched, { attributes: true, characterData: true, childList: true, subtree: true })
        }),
      }
    },
    [part, state] as const,
  )
  await page.keyboard.press(key)
  return shown.evaluate(({ ms }) => ms)
}

async function reportMs(page: Page): Promise<number> {
  const button = page.getByRole('button', { name: 'Отчёт PDF' })
  // A trial click waits until the button can be clicked but does not click it, which keeps that
  // wait out of the time.
  await button.click({ trial: true })
  const start = performance.now()
  // Listening starts together with the click, so a quick download is not missed.
  await Promise.all([page.waitForEvent('download'), button.click()])
  return performance.now() - start
}

/**
 * Runs inside the page, so it must not refer to the module. Using the sum in the result keeps the
 * engine from dropping the loop.
 */
function exponentialsMs(): number {
  const start = performance.now()
  let sum = 0
  for (let index = 0; index < 1_000_000; index++) sum += Math.exp(-5330 / (208 + (index % 110)))
  return sum > 0 ? performance.now() - start : Number.NaN
}

const print = (name: string, ms: number) => console.log(`${name.padEnd(34)}${ms.toFixed(0).padStart(6)} ms`)

const { browser, address, close } = await serveBuiltPage('apps/thermal')
try {
  const empty = await browser.newPage()
  await empty.setContent('<input autofocus oninput="shown.textContent = value"><output id="shown"></output>')
  await empty.locator('input').focus()
  print(
    'empty page: keystroke',
    await medianOf(SAMPLES, sample => keystrokeMs(empty, `${sample % 10}`, '#shown')),
  )
  print('empty page: exponentials', await medianOf(SAMPLES, () => empty.evaluate(exponentialsMs)))

  const page = await browser.newPage({ viewport: { width: 1440, height: 960 } })
  await page.goto(`${address}?c=${encodeShareCode(wallOfLayers(10))}`)
  const thickness = page.getByRole('spinbutton', { name: /^Толщина: / }).first()
  await thickness.click()
  print(
    'keystroke to new result',
    await medianOf(SAMPLES, async sample => {
      await page.locator('.results[aria-busy=false]').waitFor()
      // Every sample starts again from 1, so the key makes it 10 to 19. The waits on both sides
      // keep an earlier calculation from ending the measurement.
      await thickness.fill('1')
      await page.locator('.results[aria-busy=false]').waitFor()
      return keystrokeMs(page, `${sample % 10}`, '.results', '[aria-busy=false]')
    }),
  )

  // Timed apart and ahead of the others, as the first report may load what later ones find ready.
  print('first report to PDF', await reportMs(page))
  print('later report to PDF', await medianOf(SAMPLES, () => reportMs(page)))

  await page.getByRole('button', { name: 'Добавить слой' }).click()
  const search = page.getByRole('textbox', { name: 'Поиск по каталогу материалов' })
  print(
    'search of the catalogue',
    await medianOf(SAMPLES, async () => {
      // The key completes the query to "вата 80", the same step in each sample.
      await search.fill('вата 8')
      return keystrokeMs(page, '0', '.thermal-catalogue')
    }),
  )
} finally {
  await browser.close()
  await close()
}
