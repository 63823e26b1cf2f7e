import { readFile } from 'node:fs/promises'
import { openToolPage, type ToolPage } from '@marlox/testing'
import type { ProjectFile } from '@marlox/ventilation-core'
import type { Locator, Page } from 'playwright-core'

/** The tests' browser draws the model in software: a test that doesn't look at it is quicker without WebGL. */
export async function openStudioPage({ webgl = true } = {}): Promise<ToolPage> {
  const studio = await openToolPage('apps/ventilation', waitForStudio)
  if (!webgl) await studio.page.addInitScript(withoutWebgl)
  return studio
}

function withoutWebgl(): void {
  const canvas = HTMLCanvasElement.prototype
  canvas.getContext = new Proxy(canvas.getContext, {
    apply: (get, self, given) => (given[0] === 'webgl2' ? null : Reflect.apply(get, self, given)),
  })
}

/** Until the draft has been read and the studio takes input. */
export function waitForStudio(page: Page): Promise<void> {
  return page.locator('.studio:not([inert])').waitFor()
}

export async function reloadStudio(page: Page): Promise<void> {
  await page.reload()
  await waitForStudio(page)
}

export function button(within: Page | Locator, name: string | RegExp): Locator {
  return within.getByRole('button', { name, exact: true })
}

export function field(within: Page | Locator, label: string): Locator {
  return within.locator(`:is(input, select)[aria-label="${label}"]`)
}

export function sidePanel(page: Page): Locator {
  return page.getByRole('complementary')
}

export function waitForToast(page: Page, text: string): Promise<void> {
  return page.getByRole('alert').getByText(text).waitFor()
}

export async function chooseFromMenu(page: Page, item: string): Promise<void> {
  await button(page, 'Меню проекта').click()
  await page.getByRole('menuitem', { name: item }).click()
}

interface ChosenFile {
  name: string
  mimeType: string
  buffer: Buffer
}

/** Answers the file picker that `open` brings up. */
export async function chooseFile(page: Page, file: ChosenFile, open: () => Promise<void>): Promise<void> {
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), open()])
  await chooser.setFiles(file)
}

export function chooseProjectFile(page: Page, text: string): Promise<void> {
  const file = { name: 'project.vent.json', mimeType: 'application/json', buffer: Buffer.from(text) }
  return chooseFile(page, file, () => chooseFromMenu(page, 'Открыть проект'))
}

export async function openProject(page: Page, project: ProjectFile): Promise<void> {
  await chooseProjectFile(page, JSON.stringify(project))
  await waitForToast(page, 'Проект открыт')
}

/** The file that `start` makes the page offer. */
export async function downloaded(
  page: Page,
  start: () => Promise<void>,
): Promise<{ name: string; bytes: Buffer }> {
  const [download] = await Promise.all([page.waitForEvent('download'), start()])
  return { name: download.suggestedFilename(), bytes: await readFile(await download.path()) }
}

/** The project as the studio saves it to a file now. */
export async function savedProject(page: Page): Promise<ProjectFile> {
  const { bytes } = await downloaded(page, () => chooseFromMenu(page, 'Сохранить файл проекта'))
  return JSON.parse(bytes.toString())
}

export async function calculate(page: Page): Promise<void> {
  const run = button(page, 'Рассчитать и подобрать')
  if (!(await run.isVisible())) await button(page, 'Расчёт').click()
  await run.click()
  await sidePanel(page).getByText('Общий расход', { exact: true }).waitFor()
}
