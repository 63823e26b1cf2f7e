import { buffer } from 'node:stream/consumers'
import type { Page } from 'playwright-core'
import { button, diagrams, editable, enterOrder } from '../../testing/cutting-page.ts'

/** Enters and calculates an order whose quick plan is the best, so that no other is offered. */
export async function calculateOnPage(page: Page, stocks: string, parts: string): Promise<void> {
  await enterOrder(page, stocks, parts)
  await button(page, 'Рассчитать раскрой').click()
  await diagrams(page).first().waitFor()
  await editable(page)
}

/** The name and the content of the file that the action saves. */
export async function savedFile(page: Page, action: () => Promise<unknown>) {
  const [download] = await Promise.all([page.waitForEvent('download'), action()])
  return { name: download.suggestedFilename(), bytes: await buffer(await download.createReadStream()) }
}
