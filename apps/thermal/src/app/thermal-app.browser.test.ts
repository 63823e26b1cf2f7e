/*
 * Drives the whole calculator in a browser, with a page opened anew for each test. Much of it is
 * about which construction wins after a reload, a step back, a link or an edit in another tab: the
 * link in the address, the tab's draft in `sessionStorage` or the shared one in `localStorage`.
 * The rest covers the portal, the layout, printing, reports, copied links and storage that fails.
 * The address is written a moment after an edit, so the tests poll for it or wait with
 * `addressDelay` before they rely on it.
 */
import { readFile } from 'node:fs/promises'
import { climateOf, settlement, stopClock, type ToolPage } from '@marlox/testing'
import { readPdf } from '@marlox/testing/pdf'
import { DRAFT_KEY } from '@marlox/thermal-core'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { openCalculator, waitUntilLoaded } from '../testing/calculator-page.ts'
import { LINK_WITHOUT_CLIMATE } from '../testing/constructions.ts'

let calculator: ToolPage
let page: Page

beforeAll(async () => {
  calculator = await openCalculator()
  // `copiedText` reads the clipboard back, which takes a permission of its own.
  await calculator.page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
})
// There is no calculator to close if opening it failed.
afterAll(() => calculator?.close())
beforeEach(async () => {
  page = await calculator.open()
})

const notice = () => page.getByRole('alert')
const labels = () => page.locator('.thermal-layer-label').allTextContents()
const names = () => page.locator('.thermal-layer-label b').allTextContents()
/**
 * Null until the page has written its link.
 */
const code = () => new URL(page.url()).searchParams.get('c')
const thickness = () => page.getByRole('spinbutton', { name: 'Толщина: Минеральная вата' })
/**
 * Undefined while no draft is stored, since '{}' has no layers.
 */
const storedLayers = () =>
  page.evaluate(key => JSON.parse(localStorage.getItem(key) ?? '{}').layers?.length, DRAFT_KEY)
const copiedText = () => page.evaluate(() => navigator.clipboard.readText())
const wall = () =>
  page.getByRole('group', { name: 'Тип конструкции' }).getByRole('button', { name: 'Наружная стена' })

/** The link in the address, once it has been written. */
async function linkCode() {
  // An edit made before the first link is written could not be told from the start by the address.
  await expect.poll(code).not.toBeNull()
  return code()
}

/** The page's own timer for its address was started before this one, and is shorter. */
const addressDelay = () => page.evaluate(() => new Promise(done => setTimeout(done, 200)))

async function reload() {
  await page.reload()
  await waitUntilLoaded(page)
}

test('a reload keeps everything, switched-off layers and names included', async () => {
  // The link from before both edits, to be compared with the later one.
  const olderCode = await linkCode()
  await page.getByRole('button', { name: 'Исключить из расчёта: Газобетон D500' }).click()
  await page.getByRole('spinbutton', { name: 'Толщина: Минеральная вата' }).fill('55')
  const shown = await labels()
  expect(shown[1]).toContain('отключён')
  // The first pass reloads right after the edits, when the address may still hold the older link.
  // The poll at its end waits for the new one, with which the second pass begins.
  for (const addressIs of ['older than the last edit', 'up to date']) {
    await reload()
    expect(await labels(), addressIs).toEqual(shown)
    expect(await page.getByRole('spinbutton', { name: 'Толщина: Минеральная вата' }).inputValue()).toBe('55')
    await expect.poll(code).not.toBe(olderCode)
  }
})

// The address must not change any more once the page is being left, and the edit must then come
// from what the tab has kept.
test('a page that is about to be loaded again keeps its address, by which it finds the last edit', async () => {
  await linkCode()
  const address = page.url()
  await page.evaluate(() => {
    // The timer puts the event after the page's own handling of the same input.
    const leave = () => setTimeout(() => dispatchEvent(new Event('beforeunload')))
    addEventListener('input', leave, { once: true })
  })
  await thickness().fill('55')
  // Waits longer than the page's timer, so an address that is still the same was held back and is
  // not merely late.
  await addressDelay()
  expect(page.url()).toBe(address)
  await reload()
  expect(await thickness().inputValue()).toBe('55')
})

// Here the tab has stored the new address with the one before it, and the reload arrives with the
// latter.
test('a page loaded again just as its address is written may get the one before, and still finds the last edit', async () => {
  await linkCode()
  // Listens before the edit, which sets off the reload.
  const loadedAgain = page.waitForEvent('load')
  // Wraps `replaceState` so that the first new address is taken back at once and the page loaded
  // again.
  await page.evaluate(() => {
    const { href } = location
    const write = history.replaceState.bind(history)
    history.replaceState = (state, unused, address) => {
      write(state, unused, address)
      // A call without an address only sets the mark of `keepInTab`, and nothing is to be undone
      // then.
      if (!address) return
      setTimeout(() => {
        // The null state takes the mark away too. What is left to recognise the address by is the
        // `addressBefore` that the tab stored, together with the load being a reload.
        write(null, '', href)
        location.reload()
      })
    }
  })
  await thickness().fill('55')
  await loadedAgain
  await waitUntilLoaded(page)
  expect(await thickness().inputValue()).toBe('55')
})

test('a link opened again says what it did, also when the tab was left just after an edit of it', async () => {
  await linkCode()
  const link = page.url()
  await thickness().fill('55')
  await expect.poll(() => page.url()).not.toBe(link)
  // Another page of the same site, so the tab's `sessionStorage` stays filled.
  await page.goto(`${calculator.site}empty`)
  // The link is now the address before the last one, but it is opened and not reloaded.
  // `isOwnAddress` therefore refuses it, and the 100 of the link is shown instead of the 55 that
  // the tab kept.
  await page.goto(link)
  await waitUntilLoaded(page)
  expect(await thickness().inputValue()).toBe('100')
})

test('a reload opens the tab’s own construction whole, not the one edited last in another tab', async () => {
  await linkCode()
  // A switched-off layer shows whether the construction came back whole.
  await page.getByRole('button', { name: 'Исключить из расчёта: Газобетон D500' }).click()
  const shown = await labels()
  const other = await page.context().newPage()
  await other.goto(calculator.address)
  await waitUntilLoaded(other)
  // Clearing in the other tab changes the shared draft, but not the `sessionStorage` of this one.
  await other.getByRole('button', { name: 'Очистить' }).click()
  await other.close()
  await reload()
  expect(await labels()).toEqual(shown)
})

test('the way back leads to the latest work, whatever link the address had then', async () => {
  // This value goes into the link of the first visit, and 620 into the work of the second.
  await thickness().fill('270')
  await linkCode()
  await page.goto(`${calculator.site}empty`)
  await page.goto(calculator.address)
  await waitUntilLoaded(page)
  await thickness().fill('620')
  // A step back that meets the new link would be taken for done.
  await addressDelay()
  // Two steps lead past the empty page to the first visit. Its link says 270, yet the tab's latest
  // draft has 620, and that must win.
  await page.goBack()
  await page.goBack()
  await waitUntilLoaded(page)
  expect(await thickness().inputValue()).toBe('620')

  // Here the browser keeps no page for the way back. One that it kept finds that the tab has gone on without it.
  const shownAnew = page.waitForEvent('load')
  // Imitates a page that the browser brings back from its memory: the tab's draft is changed to
  // 700 behind its back, then `pageshow` is sent with `persisted` set.
  await page.evaluate(() => {
    // Finds the entry by its text, so that the test need not know the key.
    const [key, draft] = Object.entries(sessionStorage).find(([, text]) =>
      text.includes('"thicknessMm":620'),
    )!
    sessionStorage.setItem(key, draft.replace('"thicknessMm":620', '"thicknessMm":700'))
    // Not before this call has been answered.
    setTimeout(() => dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true })))
  })
  // The page has to load itself again to show 700, as its own state still says 620.
  await shownAnew
  await waitUntilLoaded(page)
  expect(await thickness().inputValue()).toBe('700')
})

test('a link that waits for its climate stays in the address until the page is edited', async () => {
  const search = () => new URL(page.url()).search
  await calculator.open(LINK_WITHOUT_CLIMATE)
  await notice().getByText('Не удалось загрузить справочник').waitFor()
  await addressDelay()
  // Four layers are those of the construction opened in the link's stead; the link itself has
  // three.
  expect(await names()).toHaveLength(4)
  expect(search()).toBe(LINK_WITHOUT_CLIMATE)

  // Once the climate can be had, the same address opens the link.
  calculator.serve(() => climateOf(settlement(1, 'Аксень')))
  await reload()
  expect(await names()).toHaveLength(3)

  await calculator.open(LINK_WITHOUT_CLIMATE)
  await page.getByRole('button', { name: 'Очистить' }).click()
  // Clearing is an edit, after which the link no longer tells what is shown.
  await expect.poll(search).not.toBe(LINK_WITHOUT_CLIMATE)
})

test('a link replaces the stored work only once it is edited, and a damaged one never', async () => {
  // Leaves three layers for the link, so that counting them tells it from the stored work with
  // four.
  await page.getByRole('button', { name: 'Удалить слой: Газобетон D500' }).click()
  await page.getByRole('button', { name: 'Ссылка на расчёт' }).click()
  await notice().getByText('Ссылка на расчёт скопирована').waitFor()
  const link = await copiedText()
  await expect.poll(() => page.url()).toBe(link)

  await calculator.open()
  // The stored work: four layers, with 55 as its thickness.
  await thickness().fill('55')
  await linkCode()
  await page.goto(link)
  await waitUntilLoaded(page)
  await notice().getByText('займёт место вашего сохранённого расчёта').waitFor()
  const bar = page.getByRole('group', { name: 'Тип конструкции' })
  // Looking at another kind of construction and coming back is no edit. Storage and address stay
  // as they were.
  await bar.getByRole('button', { name: 'Утеплённая кровля' }).click()
  await wall().click()
  expect(await names()).toHaveLength(3)
  expect([await storedLayers(), page.url()]).toEqual([4, link])
  // Each field gets a 2 and then Escape. The edit replaces the link in the address, and taking it
  // back restores both the link and the stored four layers.
  for (const field of [thickness(), page.getByRole('spinbutton', { name: 'λB: Минеральная вата' })]) {
    await field.click()
    await page.keyboard.type('2')
    await expect.poll(() => page.url()).not.toBe(link)
    await page.keyboard.press('Escape')
    await expect.poll(() => page.url()).toBe(link)
    expect(await storedLayers()).toBe(4)
  }
  await thickness().fill('2')
  await bar.getByRole('button', { name: 'Чердачное перекрытие' }).click()
  await wall().click()
  // The link's own value typed by hand takes the edit back just as Escape does, even with a look
  // at another kind in between.
  await thickness().fill('100')
  await expect.poll(() => page.url()).toBe(link)
  expect(await storedLayers()).toBe(4)
  // The visit before the link still has its 55, since no edit of the link has lasted.
  await page.goBack()
  await waitUntilLoaded(page)
  expect(await thickness().inputValue()).toBe('55')
  await page.goForward()
  await waitUntilLoaded(page)
  expect(await names()).toHaveLength(3)
  // This edit is not taken back, so now the link's three layers become the stored work.
  await thickness().fill('66')
  await reload()
  expect([await thickness().inputValue(), await storedLayers()]).toEqual(['66', 3])

  // A code that cannot be read leaves the stored three layers in place.
  await page.goto(`${calculator.site}calculators/heat-loss-app/?lang=ru&x=1&c=damaged`)
  await waitUntilLoaded(page)
  expect(await names()).toHaveLength(3)
  expect(await notice().textContent()).toContain('Ссылка на расчёт повреждена')
  // The new link takes the place of the damaged one, while the foreign parameter `x` is kept.
  await expect.poll(() => new URL(page.url()).search).toMatch(/^\?x=1&c=(?!damaged)/)
  await notice().getByRole('button', { name: 'Закрыть' }).click()
  expect(await notice().count()).toBe(0)
})

// The restored draft must be the latest from the other tab, not the one from when the link was
// first edited.
test('an edit of a link that is taken back leaves the work that went on in another tab', async () => {
  await thickness().fill('150')
  await page.getByRole('button', { name: 'Ссылка на расчёт' }).click()
  await notice().getByText('Ссылка на расчёт скопирована').waitFor()
  const link = await copiedText()
  // The first tab goes on from the link's 150, so the shared draft has 111 when the link is
  // opened.
  await thickness().fill('111')
  const visit = await page.context().newPage()
  await visit.goto(link)
  await waitUntilLoaded(visit)
  // The third thickness field, which matches `layers[2]` in `stored`.
  const thicknessOfLink = visit.getByRole('spinbutton', { name: 'Толщина' }).nth(2)
  const stored = () =>
    visit.evaluate(key => JSON.parse(localStorage.getItem(key)!).layers[2].thicknessMm, DRAFT_KEY)
  // The first edit of the link takes over the shared draft. The work that it replaces is 111.
  await thicknessOfLink.fill('155')
  await expect.poll(stored).toBe(155)
  await page.bringToFront()
  // The first tab writes 222 while the other one has its edit open.
  await thickness().fill('222')
  await expect.poll(stored).toBe(222)
  await visit.bringToFront()
  // 160 is one more edit, and 150 is the link's own value, which takes the edit back. The draft
  // then has to be 222: neither 111 from the beginning nor 160 from the visit.
  for (const edit of ['160', '150']) await thicknessOfLink.fill(edit)
  await expect.poll(stored).toBe(222)
  await visit.close()
})

test('a tab tells of the work that went on in another one, and replaces it by an edit but not by a look at another kind', async () => {
  await thickness().fill('120')
  const other = await page.context().newPage()
  await other.goto(calculator.address)
  await waitUntilLoaded(other)
  await other.getByRole('spinbutton', { name: 'Толщина: Минеральная вата' }).fill('250')
  await other.close()
  const warning = notice().getByText('Расчёт изменён в другой вкладке')
  await warning.waitFor()
  // The warning has to come again after a reload, when the page compares its own draft with the
  // shared one.
  await reload()
  await warning.waitFor()
  const bar = page.getByRole('group', { name: 'Тип конструкции' })
  await bar.getByRole('button', { name: 'Утеплённая кровля' }).click()
  await wall().click()
  expect([await thickness().inputValue(), await warning.count()]).toEqual(['120', 1])
  const stored = () =>
    page.evaluate(key => JSON.parse(localStorage.getItem(key)!).layers[2].thicknessMm, DRAFT_KEY)
  // The other tab's 250 outlives the look at another kind.
  expect(await stored()).toBe(250)
  // An edit replaces that 250, and with the difference gone the warning goes too.
  await thickness().fill('130')
  await expect.poll(stored).toBe(130)
  await warning.waitFor({ state: 'detached' })
})

test('within the portal the link lives in the address of the portal’s page', async () => {
  // The star does not reach past a slash, so the calculator's own address inside the frame is not
  // caught.
  const portalPage = '**/calculators/heat-loss*'
  // Stands in for the portal: a page with nothing but the calculator in a frame.
  await page.route(portalPage, route =>
    route.fulfill({ contentType: 'text/html', body: '<iframe src="/calculators/heat-loss-app/"></iframe>' }),
  )
  await page.goto(`${calculator.site}calculators/heat-loss`)
  // Reads the address of the outer page, as `page.url()` is that of the main frame.
  await linkCode()
  // The first frame is the page itself, the second the calculator, whose own address stays without
  // a link.
  expect(new URL(page.frames()[1]!.url()).search).toBe('')
  await page.unroute(portalPage)
})

test('nothing can be edited before the construction has been opened', async () => {
  let answer = (_: unknown) => {}
  // The climate's answer is held back until `answer` is called, which keeps the page in its
  // opening state.
  const held = new Promise(resolve => {
    answer = resolve
  })
  calculator.serve(() => held)
  await page.goto(calculator.address + LINK_WITHOUT_CLIMATE)
  const remove = page.locator('button[aria-label="Удалить слой: Газобетон D500"]')
  // Focusing is tried without an error if the button cannot take it, so the next line looks at the
  // outcome.
  await remove.focus()
  expect(await remove.evaluate(button => button.matches(':focus'))).toBe(false)
  answer(climateOf(settlement(1, 'Аксень')))
  await waitUntilLoaded(page)
  await remove.click()
  // One of the link's three layers is gone, so the button works once the page has opened.
  expect(await names()).toHaveLength(2)
})

test('each kind of construction keeps its own layers, which can be dragged to another', async () => {
  const bar = page.getByRole('group', { name: 'Тип конструкции' })
  const roof = bar.getByRole('button', { name: 'Утеплённая кровля' })
  const attic = bar.getByRole('button', { name: 'Чердачное перекрытие' })
  await roof.click()
  // A kind that has not been used yet has no layers.
  expect([await names(), await roof.getAttribute('aria-pressed')]).toEqual([[], 'true'])
  await wall().dragTo(attic)
  expect(await notice().locator('span').first().textContent()).toBe(
    'Состав «Наружная стена» скопирован в «Чердачное перекрытие».',
  )
  // The roof stays open and empty, while the 4 on the attic's button is the number of layers
  // copied there.
  expect([await names(), await attic.textContent()]).toEqual([[], 'Чердачное перекрытие4'])
  // Dragging an empty kind onto the wall must not wipe its four layers.
  await roof.dragTo(wall())
  await wall().click()
  expect(await names()).toHaveLength(4)
})

test.each([1149, 820, 768])(
  'a window %i px wide shows every layer’s name and nothing beyond its edge',
  async width => {
    await page.setViewportSize({ width, height: 900 })
    try {
      for (const name of ['Теплозащита', 'Теплопотери']) {
        await page.getByRole('tab', { name }).click()
        // A page as wide as its window has nothing that sticks out sideways. The tab's name is
        // compared along, so that a failure tells which one it was.
        expect([name, await page.evaluate(() => document.documentElement.scrollWidth)]).toEqual([name, width])
      }
      const label = page.locator('.thermal-layer-label').last()
      expect((await label.boundingBox())!.width).toBeGreaterThan(200)
      await page.locator('.thermal-add').click()
      await page.getByRole('dialog').getByRole('textbox').fill('поризованной керамики')
      const found = page.getByRole('dialog').getByRole('option').locator('b').first()
      // Zero means that the found name fits its box and is not cut off.
      expect(await found.evaluate(({ scrollWidth, clientWidth }) => scrollWidth - clientWidth)).toBe(0)
    } finally {
      // Put back after a failure as well.
      await page.setViewportSize({ width: 1440, height: 960 })
    }
  },
)

test('a printed section does not lie over the analysis that follows it', async () => {
  await page.getByText('Тепловой поток q').waitFor()
  const sheets = await readPdf(await page.pdf({ format: 'A4' }))
  // Lays the sheets below one another on one scale, where a greater number is higher up. A
  // baseline of 700 on the second sheet counts as -300, and so lies below one of 40 on the first.
  const heightOf = (word: string) => {
    const places = sheets.flatMap(({ texts }, sheet) =>
      texts.filter(({ text }) => text === word).map(({ baseline }) => baseline - sheet * 1000),
    )
    return places[0]!
  }
  expect(heightOf('ПОДРОБНЫЙ')).toBeLessThan(heightOf('Ссылка'))
})

test('a link is copied where the clipboard refuses, and the keyboard stays at its button', async () => {
  await page.evaluate(() => {
    // Refuses as a browser does without permission, so copying has to find another way.
    navigator.clipboard.writeText = () => Promise.reject(new DOMException('denied', 'NotAllowedError'))
  })
  await page.getByRole('spinbutton', { name: 'Толщина: Минеральная вата' }).fill('123')
  await page.getByRole('button', { name: 'Ссылка на расчёт' }).press('Enter')
  await notice().getByText('Ссылка на расчёт скопирована').waitFor()
  await expect.poll(() => page.url()).toBe(await copiedText())
  // That other way must not leave the focus elsewhere.
  expect(await page.locator(':focus').textContent()).toContain('Ссылка на расчёт')
})

test('a link holds the place that was typed right before', async () => {
  const place = settlement(1, 'Аксень')
  const climate = Promise.withResolvers<unknown>()
  // The search answers at once, but the climate of the place found only when the test lets it.
  calculator.serve(route => (route === 'search' ? { options: [place] } : climate.promise))
  const box = page.getByRole('combobox', { name: 'Населённый пункт' })
  await box.click()
  await page.keyboard.type('акс')
  await page.getByRole('option', { name: 'Аксень', selected: true }).waitFor()
  // The press leaves the box and so takes the place. The link is asked for while its climate is
  // still on the way.
  await page.getByRole('button', { name: 'Ссылка на расчёт' }).click()
  // Only now can the link be complete. One copied earlier would lack the place and differ from the
  // address below.
  climate.resolve(climateOf(place))
  await notice().getByText('Ссылка на расчёт скопирована').waitFor()
  expect(await box.inputValue()).toBe('Аксень')
  await expect.poll(() => page.url()).toBe(await copiedText())
})

test('a report is made also when the place that its press takes is calculated before the button is let go', async () => {
  const place = settlement(1, 'Аксень')
  calculator.serve(route => (route === 'search' ? { options: [place] } : climateOf(place)))
  const box = page.getByRole('combobox', { name: 'Населённый пункт' })
  await box.click()
  await page.keyboard.type('акс')
  await page.getByRole('option', { name: 'Аксень', selected: true }).waitFor()
  // Brings the pointer over the button first, so that pressing and letting go can be done apart.
  await page.getByRole('button', { name: 'Отчёт PDF' }).hover()
  await stopClock(page)
  // Pressing takes the place from the box and starts its calculation. A button disabled by that
  // would get no click when the mouse is let go.
  await page.mouse.down()
  await expect.poll(() => box.inputValue()).toBe('Аксень')
  // Listens before the release, which may start the download.
  const report = page.waitForEvent('download')
  await page.mouse.up()
  await page.clock.resume()
  const [sheet] = await readPdf(await readFile(await (await report).path()))
  expect(sheet!.texts.map(({ text }) => text).join(' ')).toContain('Аксень')
})

test('a link copied in the program’s window is said to open on the site only', async () => {
  await page.addInitScript(() => {
    // Makes the page's own origin count as that of the program's window.
    globalThis.marloxDesktopOrigin = location.origin
  })
  // An init script runs only when a page is loaded.
  await reload()
  await page.getByRole('button', { name: 'Ссылка на расчёт' }).click()
  await notice().getByText('Ссылка на расчёт скопирована. Она открывается только на сайте').waitFor()
  await expect.poll(() => page.url()).toBe(await copiedText())
})

test('a draft that does not fit the storage is said to be unsaved until it fits again', async () => {
  // The address is the last thing that the page writes after its start.
  await linkCode()
  await page.evaluate(() => {
    // Tells whether a text of this length could be stored; one that fits stays there.
    const fits = (key: string, length: number) => {
      try {
        localStorage.setItem(key, 'x'.repeat(length))
        return true
      } catch {
        return false
      }
    }
    let rest = 0
    // Creates the key while there is room, so that later only its value has to grow.
    fits('rest', rest)
    // Goes from 4,194,304 characters down by halves to 64 and keeps every piece that fits, which
    // fills the storage in a few steps.
    for (let length = 2 ** 22; length >= 64; length /= 2) fits(`filler-${length}`, length)
    // Fills what is left by single characters until not one more fits. A draft that gets longer
    // then finds no room.
    while (fits('rest', rest)) rest++
  })
  const unsaved = notice().getByText('Не удалось сохранить на устройстве')
  // The browser goes on writing those megabytes, and on a busy machine the page waits for it.
  await thickness().fill('123,456', { timeout: 90_000 })
  await unsaved.waitFor()
  // Frees the room, but the notice goes only with the next edit that is saved.
  await page.evaluate(() => localStorage.clear())
  await thickness().fill('120')
  await unsaved.waitFor({ state: 'detached' })
})

test('without storage the calculator works all the same and says what that means', async () => {
  await page.addInitScript(() => {
    // The property itself throws, so even a mere look at `localStorage` fails, not just reading or
    // writing.
    Object.defineProperty(window, 'localStorage', {
      get() {
        throw new DOMException('denied', 'SecurityError')
      },
    })
  })
  await reload()
  expect(await notice().textContent()).toContain('Хранилище браузера недоступно.')
  await page.getByRole('button', { name: 'Удалить слой: Газобетон D500' }).click()
  // Edits work on the construction in memory: one of the four layers is gone.
  expect(await names()).toHaveLength(3)
})
