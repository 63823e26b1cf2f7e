import type { ToolPage } from '@marlox/testing'
import { createDefaultProject, type ProjectFile } from '@marlox/ventilation-core'
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, onTestFinished, test } from 'vitest'
import { PIXEL_PNG, underlay, walledOffice } from '../../testing/projects.ts'
import {
  button,
  chooseFile,
  chooseFromMenu,
  chooseProjectFile,
  downloaded,
  field,
  openProject,
  openStudioPage,
  reloadStudio,
  savedProject,
  waitForStudio,
  waitForToast,
} from '../../testing/studio-page.ts'

const DAMAGED = 'Файл проекта повреждён или не удалось загрузить подложку'
const DEFAULT_NAME = createDefaultProject().name

let studio: ToolPage
let page: Page
beforeAll(async () => {
  studio = await openStudioPage('absent')
})
afterAll(() => studio.close())
beforeEach(async () => {
  page = await studio.open()
})
afterEach(() => page.unrouteAll())

const projectName = () => field(page, 'Название проекта')

/** The records of a table, after `added` was put there. */
function stored(table: 'drafts' | 'pictures', added?: object): Promise<unknown[]> {
  return page.evaluate(
    async ({ table, added }) => {
      const opening = indexedDB.open('luftaro-v1')
      await new Promise(resolve => opening.addEventListener('success', resolve))
      const transaction = opening.result.transaction(table, 'readwrite')
      const records = transaction.objectStore(table)
      if (added) records.put(added)
      const all = records.getAll()
      await new Promise(resolve => transaction.addEventListener('complete', resolve))
      opening.result.close()
      return all.result
    },
    { table, added },
  )
}

/** The drafts, after `project` was made the current one. */
function storedDrafts(project?: object): Promise<{ id: string; project: ProjectFile }[]> {
  const draft = project && { id: 'local-draft', project, updatedAt: '2026-01-01T00:00:00.000Z' }
  return stored('drafts', draft) as Promise<{ id: string; project: ProjectFile }[]>
}

function refuseDatabaseWrites(table?: string) {
  return page.evaluate(table => {
    const { put } = IDBObjectStore.prototype
    IDBObjectStore.prototype.put = function (...record) {
      if (this.name === (table ?? this.name)) throw new DOMException('The disk is full', 'QuotaExceededError')
      return put.apply(this, record)
    }
  }, table)
}

async function addPlan() {
  const plan = { name: 'plan.png', mimeType: 'image/png', buffer: PIXEL_PNG }
  await chooseFile(page, plan, () => button(page, 'Подложка').click())
  await waitForToast(page, 'Подложка добавлена')
}

describe('the draft', () => {
  test('counts as saved only once the disk has it', async () => {
    await page.evaluate(() => {
      const { put } = IDBObjectStore.prototype
      IDBObjectStore.prototype.put = function (...record) {
        document.title = `${this.name}: ${this.transaction.durability}`
        return put.apply(this, record)
      }
    })
    await projectName().fill('Школа')
    await expect.poll(() => page.title()).toBe('drafts: strict')
  })

  test('holds a change that was made the moment before leaving, even if the last write is dropped', async () => {
    await openProject(page, { ...createDefaultProject(), underlays: [underlay('plan')] })
    await projectName().fill('Склад')
    await page.getByText('Сохранено локально').waitFor()
    // However slow the machine, no timer comes before the leaving.
    await page.evaluate('window.setTimeout = () => 0')
    await projectName().fill('Склад № 2')
    await reloadStudio(page)
    expect(await projectName().inputValue()).toBe('Склад № 2')
    expect(await button(page, 'Отменить').isDisabled()).toBe(true)

    await refuseDatabaseWrites()
    await projectName().fill('Склад № 3')
    await reloadStudio(page)
    expect(await projectName().inputValue()).toBe('Склад № 3')
    expect(await storedDrafts()).toMatchObject([{ project: { name: 'Склад № 3' } }])
    expect((await savedProject(page)).underlays).toEqual([underlay('plan')])
  })

  test('holds a plan that was added or brought back the moment before leaving, and no edit writes its picture', async () => {
    const saved = () => page.getByText('Сохранено локально').waitFor()
    const plans = async () => (await savedProject(page)).underlays.map(({ dataUrl }) => dataUrl)
    const picture = underlay('').dataUrl
    // The short ones are those by which a toast is waited for.
    await page.evaluate(
      'const { setTimeout: start } = window; window.setTimeout = (f, ms) => (ms < 100 ? start(f, ms) : 0)',
    )
    await addPlan()
    await reloadStudio(page)
    expect(await plans()).toEqual([picture])

    await addPlan()
    await saved()
    await refuseDatabaseWrites('pictures')
    await projectName().fill('Склад')
    await saved()
    await button(page, 'Удалить').click()
    await saved()
    await page.evaluate('window.setTimeout = () => 0')
    await button(page, 'Отменить').click()
    await reloadStudio(page)
    expect(await plans()).toEqual([picture, picture])
  })

  test('gives up pictures only when no draft and no open tab needs them', async () => {
    const other = await page.context().newPage()
    onTestFinished(() => other.close())
    await addPlan()
    await button(page, 'Удалить').click()
    await page.getByText('Сохранено локально').waitFor()
    await other.goto(page.url())
    await waitForStudio(other)
    expect(await stored('pictures')).toHaveLength(1)
    await other.close()
    // The browser takes its time to note that a page is gone.
    await expect.poll(() => reloadStudio(page).then(() => stored('pictures'))).toEqual([])
  })

  test('of an earlier release, with the pictures in it, is taken over', async () => {
    const plans = [underlay('a'), underlay('b', { dataUrl: `${underlay('').dataUrl}AAAA` })]
    await storedDrafts({ ...createDefaultProject(), underlays: plans })
    await reloadStudio(page)
    await projectName().fill('Склад')
    await page.getByText('Сохранено локально').waitFor()
    await reloadStudio(page)
    expect(await savedProject(page)).toMatchObject({ name: 'Склад', underlays: plans })
  })

  test('holds what is being typed, for a power cut leaves no field', async () => {
    await openProject(page, walledOffice())
    const draft = async () => (await storedDrafts())[0]?.project
    await page.getByRole('tab', { name: 'Уровни' }).click()
    await field(page, 'Название уровня').last().fill('Чердак')
    await expect.poll(draft).toMatchObject({ floors: [{}, { name: 'Чердак', elevationM: 3 }] })
    await field(page, 'Высота уровня в миллиметрах').last().fill('3300')
    await expect.poll(draft).toMatchObject({ floors: [{}, { elevationM: 3.3 }] })
    await page.getByRole('tab', { name: 'Сети' }).click()
    await field(page, 'Название сети').first().fill('П2')
    await expect.poll(draft).toMatchObject({ systems: [{ name: 'П2' }, {}] })
  })

  test('is not given up for a parting copy that is older or cannot be read', async () => {
    const project = { ...createDefaultProject(), name: 'Копия' }
    const copies = [
      { project, updatedAt: '2025-01-01' },
      { project: { ...project, nodes: 1 }, updatedAt: '2027-01-01' },
    ]
    await storedDrafts({ ...project, name: 'Черновик' })
    for (const copy of copies) {
      await page.evaluate(
        text => localStorage.setItem('luftaro.parting-draft.v1', text),
        JSON.stringify(copy),
      )
      await reloadStudio(page)
      expect(await projectName().inputValue()).toBe('Черновик')
    }
  })

  test('is waited for: no key and no field works before it is read', async () => {
    await storedDrafts({ ...createDefaultProject(), name: 'Черновик' })
    const holder = await page.context().newPage()
    onTestFinished(() => holder.close())
    await holder.goto(`${studio.site}empty`)
    await holder.evaluate(async () => {
      const opening = indexedDB.open('luftaro-v1')
      await new Promise(resolve => opening.addEventListener('success', resolve))
      const drafts = opening.result.transaction('drafts', 'readwrite').objectStore('drafts')
      const hold = () => drafts.count().addEventListener('success', hold)
      hold()
      // Its first answer tells that the table is held.
      await new Promise(resolve => drafts.count().addEventListener('success', resolve))
    })
    await page.reload()
    await projectName().focus()
    await page.keyboard.type('w')
    expect(await projectName().inputValue()).toBe(DEFAULT_NAME)
    await holder.close()
    await waitForStudio(page)
    expect(await projectName().inputValue()).toBe('Черновик')
    expect(await button(page, 'Геометрия здания').getAttribute('aria-expanded')).toBe('false')
  })

  test('is kept aside when it cannot be read, and repaired when it can', async () => {
    const project = createDefaultProject()
    await storedDrafts({ ...project, schemaVersion: '2.0', name: 'Из будущего' })
    await reloadStudio(page)
    expect(await projectName().inputValue()).toBe(DEFAULT_NAME)
    await projectName().fill('Новый')
    await page.getByText('Сохранено локально').waitFor()
    expect((await storedDrafts()).map(record => record.project.name)).toEqual(['Новый', 'Из будущего'])

    await storedDrafts({ ...project, nodes: [...project.nodes, { ...project.nodes[1], id: 'orphan' }] })
    await reloadStudio(page)
    expect((await storedDrafts())[0]!.project.nodes).toEqual(project.nodes)
  })

  test('is not said to hold an opened file before its first edit', async () => {
    await projectName().fill('Склад')
    await page.getByText('Сохранено локально').waitFor()
    await openProject(page, { ...createDefaultProject(), name: 'Из файла' }, true)
    await page.getByText('Открыт из файла').waitFor()
    expect((await storedDrafts())[0]!.project.name).toBe('Склад')

    await projectName().fill('Правка')
    await page.getByText('Сохранено локально').waitFor()
    expect((await storedDrafts())[0]!.project.name).toBe('Правка')
  })

  test('that cannot be written is not called saved', async () => {
    await refuseDatabaseWrites()
    await projectName().fill('Склад')
    await waitForToast(page, 'Не удалось сохранить черновик')
    await page.getByText('Черновик не сохранён').waitFor()
  })

  test('comes back from the parting copy where no database can be opened', async () => {
    const address = page.url()
    page = await page.context().newPage()
    onTestFinished(() => page.close())
    await page.addInitScript(() => {
      IDBFactory.prototype.open = () => {
        throw new DOMException('The disk is full', 'QuotaExceededError')
      }
    })
    await page.goto(address)
    await waitForStudio(page)
    await projectName().fill('Склад')
    await page.getByText('Черновик не сохранён').waitFor()
    await reloadStudio(page)
    expect(await projectName().inputValue()).toBe('Склад')
  })

  test('holds the work on a plan for whose picture there is no room, and tells that the plan is missing', async () => {
    await refuseDatabaseWrites('pictures')
    await addPlan()
    await waitForToast(page, 'Не удалось сохранить черновик')
    await projectName().fill('Склад')
    await expect.poll(() => storedDrafts()).toMatchObject([{ project: { name: 'Склад' } }])
    await page.getByText('Черновик не сохранён').waitFor()
    await reloadStudio(page)
    await waitForToast(page, 'Добавьте их снова: plan.png')
    expect(await savedProject(page)).toMatchObject({ name: 'Склад', underlays: [] })

    await refuseDatabaseWrites()
    await addPlan()
    await projectName().fill('Склад № 2')
    await reloadStudio(page)
    await waitForToast(page, 'Добавьте их снова: plan.png')
    expect(await savedProject(page)).toMatchObject({ name: 'Склад № 2', underlays: [] })
  })
})

describe('a project file', () => {
  /** Whether the studio asks before another project takes the place of this one. */
  async function isAsked(page: Page) {
    // A tab behind another draws no frames, and its menu never closes.
    await page.bringToFront()
    const question = page.getByRole('dialog', { name: 'Вы уверены?' })
    let picked = false
    page.once('filechooser', () => {
      picked = true
    })
    await chooseFromMenu(page, 'Открыть проект')
    await expect.poll(async () => picked || (await question.isVisible())).toBe(true)
    if (!picked) await button(question, 'Отмена').click()
    return !picked
  }
  test('is saved under a safe name with all that was opened', async () => {
    const drawn = underlay('drawn', { dataUrl: 'data:image/svg+xml,<svg title="План\\1"\n/>' })
    const project = { ...walledOffice(), name: 'a/b:c', underlays: [underlay('plan'), drawn] }
    await openProject(page, project)
    const { name, bytes } = await downloaded(page, () => chooseFromMenu(page, 'Сохранить файл проекта'))
    expect(name).toBe('a-b-c.vent.json')
    expect(bytes.toString()).toMatch(/^{\n {2}"schemaVersion": "1.0"/)
    expect(JSON.parse(bytes.toString())).toEqual(project)
  })

  test('that would be too large to be opened again is not said to be saved', async () => {
    await page.evaluate(() => Object.defineProperty(Blob.prototype, 'size', { value: 2 ** 29 }))
    await chooseFromMenu(page, 'Сохранить файл проекта')
    await waitForToast(page, 'Файл не сохранён')
  })

  test('is said to be saved in the program only once it is, and asked for if the user has declined', async () => {
    await projectName().fill('Склад')
    await page.evaluate(() => Object.assign(globalThis, { marloxDesktopOrigin: location.origin }))
    for (const [isSaved, toast] of [
      [false, 'Файл проекта не сохранён'],
      [true, 'Файл проекта сохранён'],
    ] as const) {
      await downloaded(page, () => chooseFromMenu(page, 'Сохранить файл проекта'))
      expect(await page.getByText('Файл проекта').count()).toBe(0)
      await page.evaluate(isSaved => globalThis.marloxFileEnd!(isSaved), isSaved)
      await waitForToast(page, toast)
      expect(await isAsked(page)).toBe(!isSaved)
    }
  })

  test('can be opened again at once, for it may have been changed', async () => {
    await openProject(page, createDefaultProject())
    const [chooser] = await Promise.all([
      page.waitForEvent('filechooser'),
      chooseFromMenu(page, 'Открыть проект'),
    ])
    // A picker that still held the file would not report it again.
    expect(await chooser.element().inputValue()).toBe('')
  })

  test('is opened without a question only over a project that has no edits, or whose edits are in a file', async () => {
    const saveDraft = () => page.getByText('Сохранено локально').waitFor()

    await field(page, 'Активная сеть').selectOption({ label: 'Default' })
    expect(await isAsked(page)).toBe(false)
    await projectName().fill('Склад')
    expect(await isAsked(page)).toBe(true)
    await saveDraft()
    await reloadStudio(page)
    expect(await isAsked(page)).toBe(true)
    await savedProject(page)
    await page.getByRole('tab', { name: 'Уровни' }).click()
    const height = field(page, 'Высота уровня в миллиметрах').last()
    for (const typed of ['4000', '3000']) await height.fill(typed)
    expect(await isAsked(page)).toBe(false)
    await reloadStudio(page)
    expect(await isAsked(page)).toBe(false)
  })

  test('is opened with a question over edits that another tab has made, whatever this one has filed', async () => {
    const other = await page.context().newPage()
    onTestFinished(() => other.close())
    await other.goto(page.url())
    await waitForStudio(other)
    async function rename(tab: Page, name: string) {
      await tab.bringToFront()
      await field(tab, 'Название проекта').fill(name)
      await tab.getByText('Сохранено локально').waitFor()
    }
    await rename(other, 'Склад')
    await page.evaluate(() => window.dispatchEvent(new Event('focus')))
    await waitForToast(page, 'в нём проект «Склад» из другой вкладки')
    expect(await isAsked(page)).toBe(true)
    await rename(page, 'Офис')
    await rename(other, 'Склад № 2')
    await savedProject(page)
    await reloadStudio(other)
    expect(await isAsked(other)).toBe(true)
  })

  test('that takes long to read does not replace what is edited meanwhile', async () => {
    await page.evaluate(() => {
      const { text } = Blob.prototype
      const read = new Promise<void>(done => Object.assign(window, { endReading: done }))
      Blob.prototype.text = function () {
        return read.then(() => text.call(this))
      }
    })
    await chooseProjectFile(page, JSON.stringify({ ...createDefaultProject(), name: 'Склад' }))
    await projectName().fill('Офис')
    await page.evaluate('endReading()')
    await waitForToast(page, 'Проект изменён, пока читался файл')
    expect(await projectName().inputValue()).toBe('Офис')
  })

  test('that is damaged, or whose pictures cannot be had, leaves the project as it is', async () => {
    const asked: string[] = []
    await page.route('**/api/**', route => {
      asked.push(new URL(route.request().url()).pathname)
      return route.fulfill(asked.at(-1)!.endsWith('lost') ? { status: 404 } : { body: PIXEL_PNG })
    })
    const other = { ...createDefaultProject(), id: 'a/b?c', name: 'Другой' }
    const inCloud = (...ids: string[]) => ({
      ...other,
      underlays: ids.map(id => underlay(id, { dataUrl: undefined, cloudAssetId: id })),
    })
    const damaged = [
      null,
      { ...other, underlays: undefined },
      { ...other, nodes: 1 },
      inCloud('..'),
      inCloud('lost'),
    ]
    const inCodePage = Buffer.from(JSON.stringify(other).replace(/[а-яё]/gi, 'ï'), 'latin1')
    for (const content of ['{', inCodePage, ...damaged.map(document => JSON.stringify(document))]) {
      await chooseProjectFile(page, content)
      await waitForToast(page, DAMAGED)
      expect(await projectName().inputValue()).toBe(DEFAULT_NAME)
    }
    await openProject(page, inCloud('../plan'))
    expect((await savedProject(page)).underlays[0]!.dataUrl).toBe(underlay('').dataUrl)
    expect(asked).toEqual([
      '/api/projects/a%2Fb%3Fc/underlays/lost',
      '/api/projects/a%2Fb%3Fc/underlays/..%2Fplan',
    ])
  })
})

describe('the cloud library', () => {
  /** Answers the requests in turn, and gives the list that they arrive in. */
  async function answerWith(...answers: [status: number, json: object][]) {
    const requests: { path: string; type?: string; body: Buffer }[] = []
    await page.route('**/api/**', route => {
      const request = route.request()
      const [status, json] = answers[requests.length]!
      const { pathname: path } = new URL(request.url())
      requests.push({ path, type: request.headers()['content-type'], body: request.postDataBuffer()! })
      return route.fulfill({ status, json })
    })
    return requests
  }

  test('gets the pictures first, then the project on top of its last version', async () => {
    await openProject(page, { ...createDefaultProject(), id: 'p', underlays: [underlay('plan')] })
    const uploaded: [number, object] = [201, { assetId: 'plan' }]
    const requests = await answerWith(
      uploaded,
      [201, { version: 7 }],
      uploaded,
      [409, { error: 'Уже есть версия 8' }],
      [413, {}],
    )
    await chooseFromMenu(page, 'Сохранить в облако')
    await waitForToast(page, 'Облачная версия 7 сохранена')
    await chooseFromMenu(page, 'Облако · версия 7')
    await waitForToast(page, 'Уже есть версия 8')
    await chooseFromMenu(page, 'Облако · версия 7')
    await waitForToast(page, 'Не удалось загрузить подложку «plan»')

    expect(requests).toHaveLength(5)
    expect(requests[0]).toEqual({
      path: '/api/projects/p/underlays/plan',
      type: 'image/png',
      body: PIXEL_PNG,
    })
    const [first, second] = [1, 3].map(index => JSON.parse(requests[index]!.body.toString()))
    expect([first.baseVersion, second.baseVersion]).toEqual([undefined, 7])
    expect(first.project.underlays).toEqual([underlay('plan', { dataUrl: undefined, cloudAssetId: 'plan' })])
    expect((await savedProject(page)).underlays).toEqual([underlay('plan')])

    await openProject(page, createDefaultProject())
    await button(page, 'Меню проекта').click()
    await page.getByRole('menuitem', { name: 'Сохранить в облако' }).waitFor()
  })

  test('sends a stranger to sign in, once the project is in the draft', async () => {
    await openProject(page, { ...createDefaultProject(), name: 'Из файла' })
    await answerWith([401, { error: 'Требуется вход.' }])
    await page.route('**/sign-in?*', route => route.fulfill({ contentType: 'text/html', body: '' }))
    await chooseFromMenu(page, 'Сохранить в облако')
    await page.waitForURL(`${studio.site}sign-in?return_to=%2Fvent%2Fwork`)
    expect((await storedDrafts())[0]!.project.name).toBe('Из файла')
  })
})
