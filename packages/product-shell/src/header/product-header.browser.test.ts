/*
 * Drives the tool header in a real browser, on a test page that is served once for the whole run.
 * Each test gets a fresh page whose catalogue request is answered from the variable catalogue, so
 * a test sets that variable first and then calls open(). Code inside page.evaluate runs in the
 * browser and sees only the page's globals and the arguments handed to it. The test page is in
 * French, which is why most expected texts are French.
 */
import { openServedPage, type ServedPage } from '@marlox/testing'
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, test } from 'vitest'
import type * as Header from './product-header.ts'

/**
 * A global of the test page, declared here for its type only; it exists inside page.evaluate once
 * open() has returned.
 */
declare const header: typeof Header

let served: ServedPage
let page: Page
/**
 * The answer to the next catalogue request; while undefined the request gets a 404, and the
 * built-in list stays.
 */
let catalogue: unknown
let fetched: number

beforeAll(async () => {
  // Vite puts a defined value into the source as code, so the host needs its own quotes inside the
  // string. The portal links expected below start with this host.
  served = await openServedPage('packages/product-shell', {
    path: 'src/testing/page.html',
    vite: { define: { 'import.meta.env.VITE_PORTAL_HOST': '"127.0.0.1"' } },
  })
})
// The optional call keeps a failed start of the server from causing a second error here.
afterAll(() => served?.close())
// A page of its own for each test: no request and no change of size comes late from the one before.
beforeEach(async () => {
  catalogue = undefined
  fetched = 0
  const browser = served.page.context().browser()!
  page = await browser.newPage({ viewport: { width: 1440, height: 960 } })
  // Set before any navigation, so that even the first request is caught. The handler reads the
  // variable at each request, which lets one test open the page twice with different catalogues.
  await page.route('**/calculator-shell/products.json', route => {
    fetched++
    return route.fulfill(catalogue ? { json: catalogue } : { status: 404 })
  })
})
afterEach(() => page.close())

/**
 * The set-up function runs in the browser before the page's own scripts, so globals it sets are
 * there when the header code loads. The wait is needed because navigation may end before the page
 * has published its global.
 */
async function open(setUp?: () => void): Promise<void> {
  if (setUp) await page.addInitScript(setUp)
  await page.goto(`${served.address}src/testing/page.html`)
  await page.waitForFunction(() => 'header' in globalThis)
}

const trigger = () => page.locator('button.trigger')
const menu = () => page.locator('#product-menu')
const expanded = () => trigger().getAttribute('aria-expanded')
/**
 * Focus is read from the shadow root, since the document itself would report only the host
 * element.
 */
const focused = () =>
  page.evaluate(
    () => document.querySelector('marlox-product-navigation')?.shadowRoot?.activeElement?.textContent,
  )

describe('the menu of tools', () => {
  beforeEach(() => open())

  test('names the current tool in the language of the page and links to the others', async () => {
    expect(await trigger().textContent()).toBe('Calculateur de découpe linéaire')
    // The current tool is a button and not a link, so its address is expected to be null.
    const entries = await menu()
      .locator('nav > *')
      .evaluateAll(all => all.map(entry => [entry.textContent, entry.getAttribute('href')]))
    const portal = 'https://127.0.0.1/'
    expect(entries).toEqual([
      ['Calculateur thermique', `${portal}calculators/heat-loss?lang=fr`],
      ['Calculateur de plancher chauffant', `${portal}calculators/Underfloor_heating/?lang=fr`],
      ['Calculateur de découpe linéaire', null],
      ['Conditions de construction', `${portal}reference/settlements/?lang=fr`],
      ['Accueil Marlox', `${portal}?lang=fr`],
    ])
  })

  test('leads out of a Russian page in the language that the user chose', async () => {
    // Setting an attribute renders synchronously, so the links can be read on the next line. The
    // set folds the queries of all links together: a single entry proves that they agree.
    const languages = await page.evaluate(() => {
      const host = document.querySelector('marlox-product-navigation')!
      const linked = () => [
        ...new Set([...host.shadowRoot!.querySelectorAll('a')].map(({ search }) => search)),
      ]
      localStorage.setItem('quenvar-language', 'de')
      host.setAttribute('language', 'ru')
      const chosen = linked()
      localStorage.clear()
      // A change of localStorage gives no event in the page that makes it, so the test sends the
      // one that the navigation listens to.
      dispatchEvent(new Event('quenvar-language-change'))
      return [chosen, linked()]
    })
    expect(languages).toEqual([['?lang=de'], ['?lang=ru']])
  })

  test('opens and closes by its button, by a click elsewhere and by a change of the window', async () => {
    await trigger().click()
    await expect.poll(() => menu().isVisible()).toBe(true)
    // Polled, as the browser reports the toggling of a popover in a later task.
    await expect.poll(expanded).toBe('true')
    await trigger().click()
    await expect.poll(() => menu().isVisible()).toBe(false)
    await expect.poll(expanded).toBe('false')

    await trigger().click()
    // A click on the heading lands inside the element and must leave the menu open; the click at
    // 700, 600 lands outside it.
    await menu().locator('h2').click()
    await expect.poll(() => menu().isVisible()).toBe(true)
    await page.mouse.click(700, 600)
    await expect.poll(() => menu().isVisible()).toBe(false)
    await expect.poll(expanded).toBe('false')

    await trigger().click()
    await page.setViewportSize({ width: 1250, height: 720 })
    await expect.poll(() => menu().isVisible()).toBe(false)
  })

  test('is walked by keys, around both ends', async () => {
    const press = async (key: string) => {
      await page.keyboard.press(key)
      return focused()
    }
    await trigger().focus()
    expect(await press('ArrowDown')).toBe('Calculateur thermique')
    expect(await press('ArrowUp')).toBe('Accueil Marlox')
    expect(await press('ArrowDown')).toBe('Calculateur thermique')
    expect(await press('End')).toBe('Accueil Marlox')
    expect(await press('ArrowUp')).toBe('Conditions de construction')
    expect(await press('Home')).toBe('Calculateur thermique')
    // Escape gives the focus back to the button, whose text is the name of the current tool.
    expect(await press('Escape')).toBe('Calculateur de découpe linéaire')
    await expect.poll(() => menu().isVisible()).toBe(false)
  })

  test('stays within the window, whatever the place of its button', async () => {
    const place = (left: number, bottom: number) =>
      page.evaluate(
        ([left, bottom]) => {
          const host = document.querySelector('marlox-product-navigation')!
          // Even an unchanged attribute value makes the element render anew. Each call thus starts
          // with a closed menu and a fresh button, whose measured place can be replaced before the
          // click.
          host.setAttribute('language', 'ru')
          const button = host.shadowRoot!.querySelector<HTMLElement>('.trigger')!
          button.getBoundingClientRect = () => new DOMRect(left, bottom - 30, 200, 30)
          button.click()
          const { style } = host.shadowRoot!.querySelector<HTMLElement>('#product-menu')!
          return [style.left, style.top, style.maxHeight]
        },
        [left, bottom] as const,
      )
    await page.setViewportSize({ width: 1000, height: 800 })
    // The page has to know its new size first: the place is computed from it, and a late resize
    // event would close the menu.
    await page.waitForFunction(() => innerWidth === 1000 && innerHeight === 800)
    // The button at 10 is pushed right to the margin of 12. The menu starts at 60 + 12 = 72 and
    // may be 800 - 60 - 24 = 716 high.
    expect(await place(10, 60)).toEqual(['12px', '72px', '716px'])
    // The left edge stops at 1000 - 330 - 12 = 658. Only 800 - 795 - 24 = -19 would remain for the
    // height, so the minimum of 100 applies.
    expect(await place(900, 795)).toEqual(['658px', '807px', '100px'])
  })

  // The tags in the title must appear as text. The language is the name of an inherited object
  // property, which must not be taken for a set of texts, though links still carry it.
  test('shows a page of its own title and an unknown language with Russian texts', async () => {
    await page.evaluate(() => {
      const host = document.querySelector('marlox-product-navigation')!
      host.setAttribute('product', 'wall')
      host.setAttribute('product-title', '<b>Стена</b>')
      host.setAttribute('language', 'constructor')
      host.setAttribute('portal-url', 'marlox://app')
    })
    expect(await trigger().textContent()).toBe('<b>Стена</b>')
    // One more than the usual five, because a product that the catalogue lacks gets an entry of
    // its own.
    expect(await menu().locator('nav > *').count()).toBe(6)
    expect(await menu().locator('[aria-current]').textContent()).toBe('<b>Стена</b>')
    expect(await menu().locator('a').last().getAttribute('href')).toBe('https://127.0.0.1/?lang=constructor')
    expect(await menu().locator('a').last().textContent()).toBe('Главная Marlox')
  })
})

test('a current catalogue replaces the built-in one, once and only when it is sound', async () => {
  const product = { id: 'new', path: '/calculators/new', icon: 'unknown', label: { ru: 'Новый' } }
  catalogue = { version: 1, products: [product] }
  await open()
  await expect.poll(() => menu().locator('nav > *').allTextContents()).toEqual(['Новый', 'Accueil Marlox'])
  // Taking the element out and putting it back connects it a second time, and loadProducts is
  // called once more on top; the count of requests must stay at one.
  await page.evaluate(async () => {
    const host = document.querySelector('marlox-product-navigation')!
    const parent = host.parentElement!
    host.remove()
    parent.append(host)
    await header.loadProducts()
  })
  expect(fetched).toBe(1)

  // Two products with the same id make the catalogue invalid. The second open() loads the modules
  // anew, so the request is made again.
  catalogue = { version: 1, products: [product, product] }
  await open()
  // Waits until the bad answer has been dealt with; otherwise the count could be taken before it
  // arrives.
  await page.evaluate(() => header.loadProducts())
  expect(await menu().locator('nav > *').count()).toBe(5)
})

test('an older published header gets the navigation in the language that its page chooses', async () => {
  await open()
  const outcome = await page.evaluate(async () => {
    document.querySelector('header')!.remove()
    // Called while the page has no header, so the upgrade has to wait for the one inserted next.
    header.upgradePublishedHeader('heat-loss')
    document.body.insertAdjacentHTML(
      'afterbegin',
      `<header class="topbar"><a class="brand">Old</a><div><b class="product-name">Inner</b></div>
       <select class="language-select"><option>en</option><option>de</option></select></header>`,
    )
    while (!document.querySelector('marlox-product-navigation')) await new Promise(requestAnimationFrame)
    const navigation = document.querySelector('header > marlox-product-navigation:first-child')!
    const before = navigation.getAttribute('language')
    const select = document.querySelector('select')!
    select.value = 'de'
    // Setting the value from a script fires no change event, so one is sent by hand.
    select.dispatchEvent(new Event('change', { bubbles: true }))
    const shown = (selector: string) => getComputedStyle(document.querySelector(selector)!).display !== 'none'
    return [
      before,
      navigation.getAttribute('language'),
      navigation.getAttribute('product'),
      shown('.brand'),
      shown('.product-name'),
    ]
  })
  expect(outcome).toEqual(['en', 'de', 'heat-loss', false, true])
})

describe('in the window of the program', () => {
  beforeEach(() =>
    open(() => {
      // Makes the served address count as the program's window, so desktop behaviour can be tested
      // in an ordinary browser.
      globalThis.marloxDesktopOrigin = location.origin
    }),
  )

  test('every link stays in the program and the built-in catalogue serves', async () => {
    await page.evaluate(() =>
      document
        .querySelector('marlox-product-navigation')!
        .setAttribute('portal-url', 'https://elsewhere.test'),
    )
    const links = await menu()
      .locator('a')
      .evaluateAll(all => all.map(link => (link as HTMLAnchorElement).origin))
    expect(new Set(links)).toEqual(new Set([new URL(served.address).origin]))
  })

  test('only a page whose work is stored lets the program restart', async () => {
    const answers = await page.evaluate(async () => {
      // biome-ignore lint/suspicious/noExplicitAny: put there by the test page
      const register = (globalThis as any).registerSaveBeforeRestart as (save: () => unknown) => () => void
      const withdrawFirst = register(() => true)
      const first = await globalThis.marloxSaveBeforeRestart?.()
      const withdraw = register(async () => {
        throw new Error('full')
      })
      // The earlier registration is withdrawn while the later one stands, so the second answer
      // must come from the save that throws: false. Once both are gone, the global must be gone
      // too.
      withdrawFirst()
      const second = await globalThis.marloxSaveBeforeRestart?.()
      withdraw()
      return [first, second, 'marloxSaveBeforeRestart' in globalThis]
    })
    expect(answers).toEqual([true, false, false])
  })
})
