import type { CuttingDraft } from '@marlox/cutting-core'
import { STEP_LIMIT_MS } from '@marlox/testing'
import type { Browser, BrowserContext, Frame, Page } from 'playwright-core'
import type { CuttingWorkspace } from '../model/workspace.ts'
import { DATABASE_NAME, WORKSPACE_ID } from '../store/database.ts'

declare global {
  /** What the page has put off until it is idle. */
  var idleWork: (() => void)[]
}

/** The calculator on its own, or in the portal's frame. */
type View = Page | Frame

export const button = (page: View, name: string) => page.getByRole('button', { name, exact: true })
/** By its label alone: a search by role takes seconds in a table of a thousand rows. */
export const field = (page: View, name: string) => page.locator(`[aria-label="${name}"]:is(input, textarea)`)
export const panel = (page: View, name: string) => page.locator(`section[aria-label="${name}"]`)
export const tab = (page: View, name: string) => page.getByRole('tab', { name: new RegExp(`^${name}`) })
export const dialog = (page: View, name: string) => page.getByRole('dialog', { name })
export const diagrams = (page: View) => page.locator('[aria-label^="Схема раскроя"]')

/** Sixty sizes, on which the search proves nothing: it gives up after a quarter of a minute. */
export const LONG_SEARCH_PARTS = Array.from(
  { length: 60 },
  (_, index) => `${700 + ((index * 379) % 1900)} 2`,
).join('\n')

/** From 6000 mm stock the quick layout takes six boards; the search proves five at once, with 1294 mm to spare. */
export const IMPROVABLE_PARTS = '2350 3\n1950 4\n2150 4\n1550 3'

/** Waits until the page holds the lock and runs no search. */
export async function editable<Shown extends View>(page: Shown): Promise<Shown> {
  await page.locator('textarea:enabled').first().waitFor({ state: 'attached' })
  return page
}

/** Another tab of the calculator; the program's other services are down. */
export async function openTab(context: BrowserContext, address: string): Promise<Page> {
  const page = await context.newPage()
  page.setDefaultTimeout(STEP_LIMIT_MS)
  await page.goto(address)
  await page.locator('textarea').first().waitFor()
  // A face that arrives late moves what a test measures or clicks.
  await page.evaluate(() => document.fonts.ready)
  return page
}

/** An idle page starts workers and fetches files at a moment of its own. These pages wait for `becomeIdle`. */
export function keepFromIdling(context: BrowserContext): Promise<unknown> {
  return context.addInitScript('idleWork = []; requestIdleCallback = work => idleWork.push(work)')
}

export async function becomeIdle(page: Page): Promise<void> {
  await page.waitForFunction(() => idleWork.length > 0)
  await page.evaluate(() => {
    for (const work of idleWork.splice(0)) work()
  })
}

/** The calculator with nothing stored, ready for input and not idle. `prepare` may set the stage before it opens. */
export async function openCalculator(
  { browser, address }: { browser: Browser; address: string },
  prepare?: (context: BrowserContext) => Promise<unknown>,
): Promise<Page> {
  const context = await browser.newContext({
    viewport: { width: 1440, height: 960 },
    reducedMotion: 'reduce',
  })
  await keepFromIdling(context)
  await prepare?.(context)
  return editable(await openTab(context, address))
}

/** One edit, as a paste is. `fill` makes two of every line: a thousand lines would take it many seconds. */
function paste(buffer: HTMLTextAreaElement, text: string): void {
  buffer.focus()
  buffer.setRangeText(text, 0, buffer.value.length, 'end')
  buffer.dispatchEvent(new InputEvent('input', { bubbles: true, inputType: 'insertFromPaste' }))
}

/** Pastes the lists into the buffers and adds them to the tables. */
export async function enterOrder(page: View, stocks: string, parts: string): Promise<void> {
  for (const [title, buffer, text] of [
    ['Заготовки', 'Буфер заготовок', stocks],
    ['Детали', 'Буфер деталей', parts],
  ] as const) {
    if (text === '') continue
    const rows = panel(page, title).locator('tbody tr')
    const before = await rows.count()
    await field(page, buffer).and(page.locator(':enabled')).evaluate(paste, text)
    await panel(page, title).getByText('Добавить из буфера').click()
    await rows.nth(before).waitFor({ state: 'attached' })
  }
}

/** Puts the pieces into the warehouse and takes them from there into the order. */
export async function takeOffcuts(page: View, stocks: string): Promise<void> {
  await enterOrder(page, stocks, '')
  await button(page, 'Переместить остатки на склад').click()
  await button(page, 'Со склада').click()
  await page.getByText('Взяты со склада').first().waitFor()
}

/** The texts of a column of fields, such as "Длина детали". */
export function column(page: View, name: string): Promise<string[]> {
  return page
    .locator(`input[aria-label^="${name}"]`)
    .evaluateAll(inputs => inputs.map(input => (input as HTMLInputElement).value))
}

/** The rows of the warehouse screen, if it is shown, sorted: "2 × Брус, 900 мм, Доступно". */
export async function warehouseRows(page: View): Promise<string[]> {
  const rows = await page
    .locator('input[aria-label^="Количество: "]')
    .evaluateAll(inputs =>
      inputs.map(input => input.ariaLabel!.replace('Количество:', `${(input as HTMLInputElement).value} ×`)),
    )
  return rows.map(row => row.replaceAll('\u00a0', ''))
}

export async function saveAs(page: View, name: string): Promise<void> {
  await button(page, 'Сохранить результат расчёта').click()
  await field(page, 'Название сохранения').fill(name)
  await field(page, 'Название сохранения').press('Enter')
  await dialog(page, 'Сохранить результат расчёта').waitFor({ state: 'detached' })
}

/** The tables and buffers as the database holds them. */
export async function storedDraft(page: Page): Promise<CuttingDraft> {
  return ((await storedState(page, WORKSPACE_ID)) as CuttingWorkspace).order.draft
}

/** What the database keeps beside its lists under an id: the workspace or, as `offer`, a waiting offer. */
export async function storedState(page: Page, id: string): Promise<unknown> {
  const json = await page.evaluate(
    async ([database, id]) => {
      const opening = indexedDB.open(database)
      await new Promise(resolve => opening.addEventListener('success', resolve))
      const reading = opening.result.transaction('state').objectStore('state').get(id)
      await new Promise(resolve => reading.addEventListener('success', resolve))
      opening.result.close()
      return JSON.stringify(reading.result?.value ?? null)
    },
    [DATABASE_NAME, id] as const,
  )
  return JSON.parse(json)
}
