import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { launchBrowser, projectRoot } from '@marlox/testing'
import { createDefaultProject } from '@marlox/ventilation-core'
import type { Page } from 'playwright-core'
import { afterAll, expect, onTestFinished, test } from 'vitest'
import { diagrams, editable, enterOrder } from '../../apps/cutting/src/testing/cutting-page.ts'
import { PIXEL_PNG, underlay } from '../../apps/ventilation/src/testing/projects.ts'
import {
  button,
  chooseFromMenu,
  openProject,
  savedProject,
  waitForStudio,
  waitForToast,
} from '../../apps/ventilation/src/testing/studio-page.ts'
import { member, startTestSite } from './testing/test-site.ts'

const site = await startTestSite()

/**
 * The cutting page counts through the site's route only where it has no statistics client: over plain HTTP away
 * from loopback. There a browser gives it its locks and random ids only when told to trust the address.
 */
const plainOrigin = site.origin.replace('127.0.0.1', 'marlox.test')
const browser = await launchBrowser([
  '--host-resolver-rules=MAP marlox.test 127.0.0.1',
  '--no-proxy-server',
  `--unsafely-treat-insecure-origin-as-secure=${plainOrigin}`,
])
afterAll(() => browser.close())

/** A new visitor's page. A script that fails in it, or a file that the site lacks, fails the test. */
async function newPage(): Promise<Page> {
  const page = await browser.newPage({ viewport: { width: 1440, height: 960 } })
  const faults: string[] = []
  page.on('pageerror', error => faults.push(error.message))
  page.on('response', response => {
    // The statistics and the sign-in are services of their own.
    const isOwn = !/^\/(stat|auth)\//.test(new URL(response.url()).pathname)
    if (isOwn && response.status() === 404) faults.push(response.url())
  })
  onTestFinished(async () => {
    await page.close()
    expect(faults).toEqual([])
  })
  return page
}

async function signIn(page: Page, token: string): Promise<void> {
  await page
    .context()
    .addCookies([{ name: '__Host-session', value: token, url: 'https://127.0.0.1', httpOnly: true }])
}

test.each([
  ['/licenses.txt', 'react-dom/LICENSE'],
  ['/calculators/cutting-app/licenses.txt', 'pdfmake/LICENSE'],
])('%s holds the notices of what its pages send', async (path, notice) => {
  const text = await (await fetch(site.origin + path)).text()
  expect(text).toContain(readFileSync(join(projectRoot, 'node_modules', notice), 'utf8').trim())
})

test.each([
  ['/vent/work', 200, 'Marlox Vent — проектирование'],
  ['/pricing', 200, 'Цены — Marlox'],
  ['/nothing/work', 404, 'Страница не найдена — Marlox'],
])('%s answers %i with the title "%s" in its head', async (path, status, title) => {
  const response = await fetch(site.origin + path)
  const [head] = (await response.text()).split('</head>')
  expect([response.status, head!.match(/<title>.*?<\/title>/g)]).toEqual([
    status,
    [`<title>${title}</title>`],
  ])
})

test('the portal follows the language and leads from page to page', async () => {
  const page = await newPage()
  await page.goto(`${site.origin}/?lang=en`)
  await expect.poll(() => page.title()).toContain('Quenvar')
  await page.getByRole('link', { name: 'News' }).click()
  await expect.poll(() => page.title()).toBe('Новости проекта — Marlox')
  await page.goBack()
  await page.locator('.qvr-orbit').waitFor()
})

test('every tool is at its mount', async () => {
  const page = await newPage()
  await page.goto(`${site.origin}/calculators/Underfloor_heating/`)
  await page.getByRole('combobox', { name: 'Населённый пункт' }).waitFor()
  await page.goto(`${site.origin}/reference/settlements/`)
  await page.getByRole('combobox').first().waitFor()
})

test('the thermal calculator runs in its frame with a climate of the settlement API', async () => {
  const page = await newPage()
  await page.goto(`${site.origin}/calculators/heat-loss?lang=ru`)
  const calculator = page.frameLocator('iframe')
  await calculator.locator('.thermal-page:not([inert])').waitFor()
  await calculator.getByRole('combobox', { name: 'Населённый пункт' }).fill('Якутск')
  const climate = page.waitForResponse('**/api/settlements/normative?*')
  await calculator
    .getByRole('option', { name: /^Якутск/ })
    .first()
    .click()
  expect(await (await climate).json()).toMatchObject({ locality: 'Якутск' })
  // The sanitary minimum of a wall at −51 °C: (20 + 51) / (4 · 8.7).
  await calculator.getByText('2,04 м²·К/Вт').waitFor()
})

test('the cutting page counts a browser once and every press of its button', async () => {
  const page = await newPage()
  const counters = page.getByRole('note').filter({ hasText: ' / ' })
  await page.goto(`${plainOrigin}/calculators/cutting-app/`)
  await expect.poll(() => counters.innerText()).toBe('1 / 0')
  await enterOrder(await editable(page), '6000 2', '1500 3')
  await button(page, 'Рассчитать раскрой').click()
  await diagrams(page).first().waitFor()
  await expect.poll(() => counters.innerText()).toBe('1 / 1')
  await page.reload()
  await expect.poll(() => counters.innerText()).toBe('1 / 1')

  const other = await newPage()
  await other.goto(`${plainOrigin}/calculators/cutting-app/`)
  await other.getByText('2 / 1').waitFor()
})

test('the studio saves a project with its underlay to the library, and opens it from there', async () => {
  const user = await member(site)
  const page = await newPage()
  await signIn(page, user.token)
  // The site has no mount for the studio.
  await page.route(`${site.origin}/studio/**`, route => {
    const file = new URL(route.request().url()).pathname.slice('/studio/'.length)
    return route.fulfill({ path: join(projectRoot, 'dist/app/site/ventilation', file) })
  })
  await page.goto(`${site.origin}/studio/index.html`)
  await waitForStudio(page)
  await openProject(page, { ...createDefaultProject(), id: 'office', underlays: [underlay('plan')] })

  await chooseFromMenu(page, 'Сохранить в облако')
  await waitForToast(page, 'Облачная версия 1 сохранена')
  const { project } = (await user.ask('GET', '/office')).body
  expect(project.underlays).toEqual([underlay('plan', { dataUrl: undefined, cloudAssetId: 'plan' })])
  expect(Buffer.from(await (await user.send('GET', '/office/underlays/plan')).bytes())).toEqual(PIXEL_PNG)

  await user.save(project)
  await chooseFromMenu(page, 'Облако · версия 1')
  await waitForToast(page, 'В облаке уже существует версия 2.')

  await openProject(page, { ...project, name: 'Из облака' })
  await expect
    .poll(() => savedProject(page))
    .toMatchObject({ name: 'Из облака', underlays: [underlay('plan')] })
})

test('the script of an uploaded drawing does not run when its address is opened', async () => {
  const user = await member(site)
  const path = '/office/underlays/drawing'
  await user.send('POST', path, {
    headers: { 'content-type': 'image/svg+xml' },
    body: `<svg xmlns="http://www.w3.org/2000/svg" id="still"><script>document.documentElement.id = 'ran'</script></svg>`,
  })
  const page = await browser.newPage()
  await signIn(page, user.token)
  await page.goto(`${site.origin}/api/projects${path}`)
  expect(await page.evaluate(() => document.documentElement.id)).toBe('still')
})
