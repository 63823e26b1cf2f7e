import type { BrowserContext, Page } from 'playwright-core'

export const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/** By its label alone: a search by role takes seconds in a table of a thousand rows. */
export const field = (page: Page, name: string) => page.locator(`[aria-label="${name}"]:is(input, textarea)`)
export const panel = (page: Page, name: string) => page.locator(`section[aria-label="${name}"]`)
export const tab = (page: Page, name: string) => page.getByRole('tab', { name: new RegExp(`^${name}`) })
export const diagrams = (page: Page) => page.locator('[aria-label^="Схема раскроя"]')

/** Waits until the page holds the lock and runs no search. */
export async function editable(page: Page): Promise<Page> {
  await page.locator('textarea:enabled').first().waitFor({ state: 'attached' })
  return page
}

/** Another tab of the calculator; the program's other services are down. */
export async function openTab(context: BrowserContext, address: string): Promise<Page> {
  const page = await context.newPage()
  page.setDefaultTimeout(20_000)
  await page.goto(address)
  await page.locator('textarea').first().waitFor()
  return page
}

/** Pastes the lists into the buffers and adds them to the tables. */
export async function enterOrder(page: Page, stocks: string, parts: string): Promise<void> {
  for (const [title, buffer, text] of [
    ['Заготовки', 'Буфер заготовок', stocks],
    ['Детали', 'Буфер деталей', parts],
  ] as const) {
    if (text === '') continue
    const rows = panel(page, title).locator('tbody tr')
    const before = await rows.count()
    await field(page, buffer).fill(text)
    await panel(page, title).getByText('Добавить из буфера').click()
    await rows.nth(before).waitFor({ state: 'attached' })
  }
}

/** The texts of a column of fields, such as "Длина детали". */
export function column(page: Page, name: string): Promise<string[]> {
  return page
    .locator(`input[aria-label^="${name}"]`)
    .evaluateAll(inputs => inputs.map(input => (input as HTMLInputElement).value))
}

export async function saveAs(page: Page, name: string): Promise<void> {
  await button(page, 'Сохранить результат расчёта').click()
  await field(page, 'Название сохранения').fill(name)
  await page.keyboard.press('Enter')
  await page.getByRole('dialog', { name: 'Сохранить результат расчёта' }).waitFor({ state: 'detached' })
}

/** Sixty sizes, on which the search goes on for a quarter of a minute at least. */
export const LONG_SEARCH_PARTS = Array.from(
  { length: 60 },
  (_, index) => `${700 + ((index * 379) % 1900)} 2`,
).join('\n')
