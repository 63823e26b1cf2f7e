import { openToolPage, type ToolPage } from '@marlox/testing'
import type { Page } from 'playwright-core'

export const openCalculator = (): Promise<ToolPage> => openToolPage('apps/thermal', waitUntilLoaded)

export async function waitUntilLoaded(page: Page): Promise<void> {
  await page.waitForSelector('.thermal-page:not([inert])')
  // Their arrival moves what a test measures or points at.
  await page.evaluate(() => document.fonts.ready.then(() => {}))
}
