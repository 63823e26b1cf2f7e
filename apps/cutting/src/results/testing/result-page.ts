import { buffer } from 'node:stream/consumers'
import type { Page } from 'playwright-core'
import { button, diagrams, enterOrder } from '../../testing/cutting-page.ts'

/** Enters and calculates an order whose quick plan is the best, so that no other is offered. */
export async function calculateOnPage(page: Page, stocks: string, parts: string): Promise<void> {
  await enterOrder(page, stocks, parts)
  const calculate = button(page, 'Рассчитать раскрой')
  await calculate.click()
  await diagrams(page).first().waitFor()
  // The tables are free as soon as the search ends, the buttons only once its verdict is stored.
  await calculate.and(page.locator(':enabled')).waitFor()
}

/** The name and the content of the file that the action saves. */
export async function savedFile(page: Page, action: () => Promise<unknown>) {
  const [download] = await Promise.all([page.waitForEvent('download'), action()])
  return { name: download.suggestedFilename(), bytes: await buffer(await download.createReadStream()) }
}
