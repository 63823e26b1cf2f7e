import type { Locator, Page } from 'playwright-core'
import { field } from '../../testing/studio-page.ts'

export function layerCard(page: Page, position: number): Locator {
  return page.getByRole('article', { name: `Слой ${position}`, exact: true })
}

export function summary(page: Page): Promise<string | null> {
  return page.getByRole('region', { name: 'Основные результаты' }).textContent()
}

/** Types into a search box and takes the first entry. */
export async function lookUp(within: Page | Locator, label: string, text: string): Promise<void> {
  await field(within, label).fill(text)
  await field(within, label).press('Enter')
}
