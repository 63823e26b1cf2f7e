import type { Page } from 'playwright-core'

const HOUR_MS = 3_600_000

/** From now on the page's timers move only by `page.clock`, so a slow machine misses no deadline. */
export async function stopClock(page: Page, now = Date.now()): Promise<void> {
  // The time runs on between these two calls.
  await page.clock.install({ time: now - HOUR_MS })
  await page.clock.pauseAt(now)
}
