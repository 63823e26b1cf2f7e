/**
 * The cutting calculator's built page with a result of thousands of boards: scrolling the full list, and the PDF
 * report with the page's longest pause and the memory of its process meanwhile. Beside them stands an idle page.
 */

import { readFileSync } from 'node:fs'
import { serveBuiltPage } from '@marlox/testing'
import type { Browser, Page } from 'playwright-core'
import { calculateOnPage } from '../../apps/cutting/src/results/testing/result-page.ts'
import { partsForBoards } from '../../apps/cutting/src/results/testing/sample-results.ts'
import { button, editable, openTab } from '../../apps/cutting/src/testing/cutting-page.ts'

const print = (name: string, figure: string) => console.log(`${name.padEnd(40)}${figure}`)
const ms = (time: number) => `${time.toFixed(0).padStart(6)} ms`

/** The longest time for which the page's thread answered no timer during the work. */
async function longestPauseMs(page: Page, work: () => Promise<unknown>): Promise<number> {
  // The handle leaves the object in the page, where the timer keeps it up to date while the work
  // runs, and just the final number comes back. Each call makes its own object, so a pause from an
  // earlier measurement does not count.
  const watch = await page.evaluateHandle(() => {
    const watch = { longestMs: 0, last: performance.now() }
    setInterval(() => {
      const now = performance.now()
      // On a free thread neighbouring ticks lie a few milliseconds apart. A task of 300 ms holds
      // back the next tick and lifts the maximum to about that.
      watch.longestMs = Math.max(watch.longestMs, now - watch.last)
      watch.last = now
    })
    return watch
  })
  await work()
  return watch.evaluate(({ longestMs }) => longestMs)
}

/** The most that a page's process, which holds its workers too, has taken so far. Only Linux tells. */
async function peakMemory(browser: Browser): Promise<string> {
  if (process.platform !== 'linux') return 'unknown'
  const { processInfo } = await (await browser.newBrowserCDPSession()).send('SystemInfo.getProcessInfo')
  // VmHWM is the highest resident size since the process started, in kB, so it can be read once
  // the work is over: 204800 becomes 200 MB. With several renderers the largest one counts.
  const peaksKb = processInfo
    .filter(({ type }) => type === 'renderer')
    .map(({ id }) => Number(/VmHWM:\s*(\d+)/.exec(readFileSync(`/proc/${id}/status`, 'utf8'))![1]))
  return `${(Math.max(...peaksKb) / 1024).toFixed(0).padStart(6)} MB`
}

/**
 * Playwright sends this function's source into the page, so it may use nothing else from the
 * module.
 */
async function scrollThrough(box: Element): Promise<void> {
  for (let frame = 1; frame <= 200; frame++) {
    box.scrollTop = (box.scrollHeight * frame) / 200
    // Waiting for a frame lets the list draw at each of the 200 positions; without it they would
    // pass in one task.
    await new Promise(requestAnimationFrame)
  }
}

const { browser, address, close } = await serveBuiltPage('apps/cutting')

async function withFullList(boards: number, measure: (page: Page) => Promise<void>): Promise<void> {
  const context = await browser.newContext({ viewport: { width: 1440, height: 960 } })
  const page = await editable(await openTab(context, address))
  page.setDefaultTimeout(300_000)
  await calculateOnPage(page, '6000;0;Доска', partsForBoards(boards))
  await button(page, 'Полный список').click()
  // Gives the opened list time to settle, so that its first drawing is not taken for a pause of
  // the measured work.
  await page.waitForTimeout(2000)
  await measure(page)
  await context.close()
}

try {
  await withFullList(5000, async page => {
    print('idle page: longest pause', ms(await longestPauseMs(page, () => page.waitForTimeout(2000))))
    print('idle page: memory', await peakMemory(browser))
    const box = page.getByRole('group', { name: 'Доска' })
    await box.scrollIntoViewIfNeeded()
    print(
      'scrolling 5000 boards: longest pause',
      ms(await longestPauseMs(page, () => box.evaluate(scrollThrough))),
    )

    await button(page, 'Создать PDF').click()
    // The value attribute shows that the report is under way and counts its progress, so there is
    // something to cancel.
    await page.locator('dialog progress[value]').waitFor()
    // Timed inside the page, from the click until the button has left the document, so
    // Playwright's round trips stay out of the figure.
    const cancelMs = await button(page, 'Отмена').evaluate(async (cancel: HTMLElement) => {
      const start = performance.now()
      cancel.click()
      while (cancel.isConnected) await new Promise(requestAnimationFrame)
      return performance.now() - start
    })
    print('cancelling a report', ms(cancelMs))
  })

  for (const boards of [3000, 12_000]) {
    await withFullList(boards, async page => {
      await button(page, 'Создать PDF').click()
      const start = performance.now()
      const pauseMs = await longestPauseMs(page, () => page.locator('.pdf-preview-pages').waitFor())
      print(`report of ${boards} drawings`, ms(performance.now() - start))
      print('  longest pause of the page', ms(pauseMs))
      print('  memory', await peakMemory(browser))
    })
  }
} finally {
  await close()
}
