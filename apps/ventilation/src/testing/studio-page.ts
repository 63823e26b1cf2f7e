import { readFile } from 'node:fs/promises'
import { openToolPage, type ToolPage } from '@marlox/testing'
import type { ProjectFile } from '@marlox/ventilation-core'
import type { Locator, Page } from 'playwright-core'

/**
 * The tests' browser draws the model in software, which takes most of a test's time. One that only points at the
 * model leaves it `unpainted`, and one that keeps to the panels has the viewport `absent`.
 */
export async function openStudioPage(
  model: 'painted' | 'unpainted' | 'absent' = 'painted',
): Promise<ToolPage> {
  const studio = await openToolPage('apps/ventilation', waitForStudio)
  await studio.page.context().addInitScript(noteToasts)
  if (model !== 'painted')
    await studio.page.addInitScript(model === 'absent' ? withoutWebgl : withoutPainting)
  return studio
}

function withoutPainting(): void {
  const drawing = ['clear', 'drawArrays', 'drawElements', 'drawElementsInstanced'] as const
  const texturing = ['texStorage2D', 'texSubImage2D', 'generateMipmap'] as const
  for (const call of [...drawing, ...texturing]) WebGL2RenderingContext.prototype[call] = () => {}
}

function withoutWebgl(): void {
  const canvas = HTMLCanvasElement.prototype
  canvas.getContext = new Proxy(canvas.getContext, {
    apply: (get, self, given) => (given[0] === 'webgl2' ? null : Reflect.apply(get, self, given)),
  })
}

/** Until the draft has been read and the studio takes input. */
export async function waitForStudio(page: Page): Promise<void> {
  await page.locator('.studio:not([inert])').waitFor()
  await page.evaluate(noteToasts)
}

declare const shownToasts: string[]

/** On a busy machine a toast may come and go between two looks at the page. */
function noteToasts(): void {
  if ('shownToasts' in window) return
  Object.assign(window, { shownToasts: [] })
  const note = ({ target, newState }: ToggleEvent) => {
    const toast = (target as Element).querySelector('[role="alert"]')
    if (toast && newState === 'open') shownToasts.push(toast.textContent)
  }
  document.addEventListener('beforetoggle', note, { capture: true })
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

/** Until a toast has said this since the last one that was waited for. It is closed, or it would cover the view. */
export async function waitForToast(page: Page, text: string): Promise<void> {
  await page.waitForFunction(
    text => {
      const index = shownToasts.findIndex(shown => shown.includes(text))
      if (index < 0) return false
      shownToasts.splice(0, index + 1)
      document.querySelector<HTMLElement>(':popover-open [role="alert"] button')?.click()
      return true
    },
    text,
    { polling: 50 },
  )
}

export async function chooseFromMenu(page: Page, item: string): Promise<void> {
  await button(page, 'Меню проекта').click()
  await page.getByRole('menuitem', { name: item }).click()
  // It keeps the keys until it is gone.
  await page.getByRole('menu').waitFor({ state: 'hidden' })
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

/** With `losingEdits` it says yes to the question that comes first. */
export function chooseProjectFile(page: Page, content: string | Buffer, losingEdits = false): Promise<void> {
  const file = { name: 'project.vent.json', mimeType: 'application/json', buffer: Buffer.from(content) }
  return chooseFile(page, file, async () => {
    await chooseFromMenu(page, 'Открыть проект')
    if (losingEdits) await button(page.getByRole('dialog'), 'Открыть проект').click()
  })
}

export async function openProject(page: Page, project: ProjectFile, losingEdits = false): Promise<void> {
  await chooseProjectFile(page, JSON.stringify(project), losingEdits)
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
  await waitForToast(page, 'Файл проекта сохранён')
  return JSON.parse(bytes.toString())
}

export async function calculate(page: Page): Promise<void> {
  const run = button(page, 'Рассчитать и подобрать')
  if (!(await run.isVisible())) await button(page, 'Расчёт').click()
  await run.click()
  await sidePanel(page).getByText('Общий расход', { exact: true }).waitFor()
}
