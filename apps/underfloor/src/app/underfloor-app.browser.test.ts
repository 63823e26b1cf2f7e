/*
 * Drives the underfloor calculator in a real browser through the shared page helper and checks
 * what the user sees against the state that is kept. The tests cover number entry, storage across
 * reloads and tabs, the contour estimate, dialogs, statistics and printing. They count on starting
 * from the default floor, with its 70 mm screed for example. Where the page answers later, they
 * poll or wait before they go on.
 */
import { accessibilityFaults } from '@marlox/testing'
import { pdfPageTexts } from '@marlox/testing/pdf'
import { expect, test } from 'vitest'
import { defaultUnderfloorState } from '../state/underfloor-state.ts'
import { underfloorPage } from '../testing/underfloor-page.ts'

const floor = underfloorPage()

const SCREED = 'Стяжка, всего'
const AREA = 'Площадь контура тёплого пола'

/**
 * Reads the visible text of the chosen option, since its value would not show how the choice is
 * worded.
 */
const chosenText = (name: string) => floor.choice(name).locator('option:checked').textContent()
const section = async () => (await floor.state()).settings.section
/**
 * Runs of white space become one plain space, no-break spaces and line breaks included, so the
 * patterns below can be written with ordinary spaces.
 */
const estimate = async () =>
  (await floor.page.getByRole('region', { name: 'Предварительная гидравлика контура' }).innerText()).replace(
    /\s+/g,
    ' ',
  )

test('a number field reads arithmetic on Enter and on leaving, and nothing on Escape; what ends the page confirms it', async () => {
  // 50 + 2 × 15.25 = 80.5, with the multiplication first, a × sign and a decimal comma.
  await floor.enter(SCREED, '50+2×15,25')
  expect(await floor.field(SCREED).inputValue()).toBe('80,5')
  // fill only types; without Enter or Tab the 90 is still a draft, which Escape drops in favour of
  // the last confirmed 80,5.
  await floor.field(SCREED).fill('90')
  await floor.field(SCREED).press('Escape')
  expect(await floor.field(SCREED).inputValue()).toBe('80,5')
  await floor.field('Подача').fill('40,1')
  await floor.field('Подача').press('Tab')
  await floor.choice('Перепад температур ΔT').selectOption('7')
  // The chosen difference of 7 holds when the supply changes, so the return follows: 38.3 - 7 =
  // 31.3.
  await floor.enter('Подача', '38,3')
  await expect
    .poll(floor.state)
    .toMatchObject({ settings: { supplyC: 38.3, returnC: 31.3, section: { screedMm: 80.5 } } })
  // Left unconfirmed on purpose: the number must outlive the reload without Enter or Tab.
  await floor.field(SCREED).fill('65')
  // A page that is killed hears no event of its end.
  await floor.page.evaluate(() => {
    // A capturing listener on the window hears an event before the elements below it do, so
    // stopping it there withholds the blur of the field as well.
    for (const event of ['pagehide', 'blur']) {
      addEventListener(event, ending => ending.stopImmediatePropagation(), { capture: true })
    }
  })
  await floor.reload()
  // The draft has by now become part of the settings, not just text put back into its field.
  await expect.poll(floor.state).toMatchObject({ settings: { section: { screedMm: 65 } } })
  // The second reload shows that the recovered number was stored anew and was not used up by the
  // first recovery.
  await floor.reload()
  expect(await floor.field(SCREED).inputValue()).toBe('65')
})

test('a number that is being typed when the window is closed is there at the next start', async () => {
  await floor.field(SCREED).fill('65')
  // To close the window leaves the field, and the page stores nothing more.
  await floor.page.evaluate(() => {
    ;(document.activeElement as HTMLElement).blur()
    // Runs in the same task as the blur, so a write that the blur merely schedules for later would
    // come too late and the number would be lost.
    Storage.prototype.setItem = Storage.prototype.removeItem = () => {}
  })
  await floor.reload()
  expect(await floor.field(SCREED).inputValue()).toBe('65')
})

// Imitates the browser's back-forward cache with hand-made page events: the old page is put away
// with 80, a later one stores the defaults, and the old one returns.
test('a page that the browser kept shows on the way back what a later one has stored', async () => {
  await floor.enter(SCREED, '80')
  await expect.poll(section).toMatchObject({ screedMm: 80 })
  // Set up before the events are sent, because a load that happens earlier than the wait would be
  // missed.
  const shownAnew = floor.page.waitForEvent('load')
  await floor.page.evaluate(later => {
    dispatchEvent(new PageTransitionEvent('pagehide', { persisted: true }))
    localStorage.setItem('marlox.underfloor-calculator.v1', later)
    // Not before this call has been answered.
    setTimeout(() => dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true })))
  }, JSON.stringify(defaultUnderfloorState()))
  // The returning page is expected to load afresh, which is how it comes to the later state.
  await shownAnew
  await floor.calculated()
  // 70 is the default that the later page stored; 80 would mean the old page still showed its own
  // number.
  expect(await floor.field(SCREED).inputValue()).toBe('70')
})

// Uses the keyboard and not fill, which would replace the text by itself and prove nothing.
test('what is typed after a click into a field, or after Enter in it, replaces its number', async () => {
  const { keyboard } = floor.page
  await floor.field(SCREED).click()
  await keyboard.type('75')
  await keyboard.press('Enter')
  // If Enter did not leave the number selected, this would add to the 75 instead of replacing it.
  await keyboard.type('80')
  await floor.field(AREA).click()
  await keyboard.type('12')
  await keyboard.press('Enter')
  await keyboard.type('16')
  await keyboard.press('Tab')
  await expect.poll(floor.state).toMatchObject({ areaM2: 16, settings: { section: { screedMm: 80 } } })
})

test('the undo key after Enter brings the last number back into the calculation, too', async () => {
  await floor.field(SCREED).click()
  await floor.page.keyboard.type('80')
  await floor.page.keyboard.press('Enter')
  // Waits until 80 is in the state; otherwise the check for 70 below could pass on the value from
  // before the edit.
  await expect.poll(section).toMatchObject({ screedMm: 80 })
  await floor.page.keyboard.press('ControlOrMeta+Z')
  await expect.poll(section).toMatchObject({ screedMm: 70 })
  expect(await floor.field(SCREED).inputValue()).toBe('70')
})

test('a refused edit says why and leaves the old value; the next good one clears the notice', async () => {
  // The thickness of the slab can be edited only with a slab chosen, and the last case needs that
  // field with its 200 mm.
  await floor.choice('Перекрытие').selectOption('timber')
  await floor.enter(AREA, '12')
  // The cases differ in why they fail: arithmetic in the area field, text that is no number, a
  // zero thickness, and a readable thickness that the timber model cannot take.
  for (const [name, text, kept, notice] of [
    [AREA, '4*5', '12', 'Введите положительное число с точкой или запятой'],
    [SCREED, 'толстая', '70', 'Введите конечное число с точкой или запятой'],
    [SCREED, '0', '70', 'Проверьте параметры: толщины и стенка трубы должны быть положительными'],
    ['Толщина перекрытия', '30', '200', 'Для этой модели нужна толщина больше 40 мм'],
  ] as const) {
    await floor.enter(name, text)
    await floor.status(notice).waitFor()
    expect(await floor.field(name).inputValue()).toBe(kept)
  }
  // 41 is the first whole number above the limit of 40, so it also shows that the limit is not set
  // too high.
  await floor.enter('Толщина перекрытия', '41')
  expect(await floor.status('больше 40 мм').count()).toBe(0)
})

test('a layer that is switched off keeps its thickness for its return; a new slab has its own', async () => {
  await floor.enter('Толщина утеплителя', '80')
  await floor.choice('Утеплитель').selectOption('')
  // The field is empty while the layer is off, yet the 80 mm must come back with it.
  expect(await floor.field('Толщина утеплителя').inputValue()).toBe('')
  await floor.choice('Утеплитель').selectOption('eps')

  await floor.choice('Перекрытие').selectOption('monolithic')
  await floor.enter('Толщина перекрытия', '250')
  await floor.choice('Утеплитель под перекрытием').selectOption('xps')
  await floor.enter('Толщина утеплителя под перекрытием', '120')
  // Changing the material keeps the thickness typed for the one before, so 120 goes from xps to
  // stone wool.
  await floor.choice('Утеплитель под перекрытием').selectOption('stoneWool')
  await floor.choice('Перекрытие').selectOption('')
  expect(await floor.choice('Утеплитель под перекрытием').isDisabled()).toBe(true)
  // The new slab starts from its own 220 mm, not the 250 typed for the monolithic one, while the
  // insulation below it returns unchanged.
  await floor.choice('Перекрытие').selectOption('hollowCore')
  await expect.poll(section).toMatchObject({
    insulationMm: 80,
    insulationDisabled: false,
    slab: { kind: 'hollowCore', thicknessMm: 220 },
    insulationBelowSlab: { kind: 'stoneWool', thicknessMm: 120 },
  })
})

test('stored values that are not on offer stay in their lists', async () => {
  const state = defaultUnderfloorState()
  // The return of 37.9 is there for the difference list: the supply less 37.9 gives the 7.1 °C
  // expected below.
  Object.assign(state.settings, { pipeDiameterMm: 18, pipeWallMm: 2.5, spacingMm: 250, returnC: 37.9 })
  state.settings.section!.covering = { kind: 'tile', thicknessMm: 10 }
  await floor.reloadWith(state)
  const names = ['Труба', 'Основной шаг тёплого пола', 'Перепад температур ΔT', 'Напольное покрытие']
  expect(await Promise.all(names.map(chosenText))).toEqual([
    '18×2.5 мм',
    '250 мм',
    '7.1 °C',
    'Плитка 10 мм (сохранено)',
  ])
  // Opening the page must not round or replace the stored values by the nearest ones on offer.
  expect(await floor.state()).toEqual(state)
})

test('the estimate asks for the area, follows it, and warns above 25 kPa', async () => {
  expect(await estimate()).toContain('Укажите площадь контура.')
  // fill does not confirm, so the estimate has to follow the area while it is being typed.
  await floor.field(AREA).fill('16')
  expect(await estimate()).toMatch(/Длина трубы 103,9 м .* в контуре 22,\d кПа .* кПа$/)
  await floor.field(AREA).fill('17,5')
  expect(await estimate()).toContain('Потери давления превышают допустимый предел.')
  await floor.field(AREA).blur()
  // One text is unreadable and one is a number that is not positive. Both mark the field at once,
  // leave 17.5 in the state and give way to it when the field is left.
  for (const refused of ['18м', '0']) {
    await floor.field(AREA).fill(refused)
    expect(await floor.field(AREA).getAttribute('aria-invalid')).toBe('true')
    expect((await floor.state()).areaM2).toBe(17.5)
    await floor.field(AREA).blur()
    expect(await floor.field(AREA).inputValue()).toBe('17,5')
  }
  // An empty field is no fault, unlike the refused texts: it removes the area, and the prompt
  // returns.
  await floor.field(AREA).fill('')
  expect(await estimate()).toContain('Укажите площадь контура.')
  // One request in the whole test: changing the area recalculates only the estimate and never
  // sends the section to the worker again.
  expect((await floor.traffic()).requests).toHaveLength(1)
})

test('every dialog tells of the floor as it is, and can be read at every size of the window', async () => {
  const { page } = floor
  await floor.field(AREA).fill('40')
  for (const [button, text] of [
    [
      'Методика расчёта',
      /145 × 104 = 15\s080 ячеек\. .* 147 точек: 145 значений .* 6 проходов\..* не проверяются на соответствие нормам\..*8\. Предварительная гидравлика/,
    ],
    ['Как рассчитывается оценка контура', /Что учитывает расчёт/],
    ['О параметре «Напольное покрытие»', /Сравнение покрытий с доступными толщинами\.Материал/],
    ['О параметре «Стяжка»', /Сравнение при толщине 70 мм\. Выбранный вариант выделен\./],
    ['О параметре «Среда снизу»', /Воздух снизу = 20 °C\./],
  ] as const) {
    await page.getByRole('button', { name: button }).click()
    expect(await page.getByRole('dialog').textContent()).toMatch(text)
    expect(await accessibilityFaults(page)).toEqual([])
    // A dialog may offer more than one button of this name, and a click needs exactly one match.
    await page.getByRole('dialog').getByRole('button', { name: 'Закрыть' }).last().click()
  }
  await page.getByRole('tab', { name: 'Автоматический подбор' }).click()
  await floor.calculated()
  const prompt = page.getByTitle('Выберите населённый пункт')
  for (const size of [
    { width: 768, height: 960 },
    { width: 1250, height: 720 },
    { width: 1440, height: 960 },
  ]) {
    await page.setViewportSize(size)
    expect(await accessibilityFaults(page)).toEqual([])
    // The page must not be wider than the window, or it would scroll sideways.
    expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBeLessThanOrEqual(size.width)
    // A difference of 0 means that the prompt fits on its line and is not cut off.
    expect(await prompt.evaluate(line => line.scrollWidth - line.clientWidth)).toBe(0)
  }
})

test('an edit is counted in the statistics when it reaches the worker, and nothing else is', async () => {
  const kinds: string[] = []
  // Answers the statistics requests in place of a server and accepts each event, recording its
  // kind on the way.
  await floor.page.route('**/stat/api/v1/collect', route => {
    const { events } = route.request().postDataJSON() as { events: { id: string; kind: string }[] }
    kinds.push(...events.map(event => event.kind))
    return route.fulfill({ json: { results: events.map(({ id }) => ({ id, status: 'accepted' })) } })
  })
  await floor.tool.open()
  await floor.field(AREA).fill('12')
  await floor.choice('Среда снизу').selectOption('ground')
  // Once this event has arrived, sending is known to work, so the missing 'parameter' below means
  // something.
  await expect.poll(() => kinds).toContain('progress')
  expect(kinds).not.toContain('parameter')
  await floor.choice('Среда снизу').selectOption('air')
  // This edit leads to a calculation that has to be posted, so it is the one to be counted.
  await floor.enter(SCREED, '60')
  await expect.poll(() => kinds).toContain('parameter')
  await floor.page.unrouteAll()
})

test('a tab tells that another one has changed what both keep, until it does so itself, and not that one was opened', async () => {
  await floor.field(AREA).fill('12')
  await floor.enter(SCREED, '80')
  // A page of the same browser context shares its localStorage, as a second tab would.
  const other = await floor.page.context().newPage()
  await other.goto(floor.tool.address)
  // Waits for a drawn result, so that what the new tab does on opening is over before the notice
  // is looked for.
  await other.getByText('P↑ = ').first().waitFor()
  const told = floor.status('Настройки изменены в другой вкладке')
  expect(await told.count()).toBe(0)
  const screed = other.getByRole('textbox', { name: SCREED, exact: true })
  await screed.fill('95')
  await screed.press('Enter')
  await told.waitFor()
  // An edit of its own makes this tab the last to write, and the notice goes.
  await floor.field(AREA).fill('14')
  await told.waitFor({ state: 'hidden' })
  await other.close()
})

test('the program may restart only when the floor has really been written', async () => {
  const { page } = floor
  // An init script runs before the scripts of the page, but only from the next load on, hence the
  // reload.
  await page.addInitScript(() => {
    globalThis.marloxDesktopOrigin = location.origin
  })
  await floor.reload()
  await page.evaluate(() => {
    // The real method is kept and called with the page's storage as `this`, so writing works again
    // as soon as the flag is gone.
    const { setItem } = Storage.prototype
    Storage.prototype.setItem = function (key, value) {
      if (document.body.dataset.isFull) throw new DOMException('full', 'QuotaExceededError')
      setItem.call(this, key, value)
    }
    document.body.dataset.isFull = 'yes'
  })
  await floor.enter(SCREED, '95')
  await floor.status('Браузер не разрешил сохранить настройки').waitFor()
  // The edit is shown in the page but not stored, so a restart now would lose it.
  expect(await page.evaluate(() => marloxSaveBeforeRestart!())).toBe(false)

  await page.evaluate(() => delete document.body.dataset.isFull)
  // The call has to try the write again, not repeat its last answer; the 95 read afterwards comes
  // from that attempt.
  expect(await page.evaluate(() => marloxSaveBeforeRestart!())).toBe(true)
  expect((await section())?.screedMm).toBe(95)
})

test('a printed page fills its first sheet, and the second has the drawing with its estimate', async () => {
  const sheets = await pdfPageTexts(await floor.page.pdf({ format: 'A4' }))
  // Exactly two sheets: a third would mean that the content has run over.
  expect(sheets).toHaveLength(2)
  expect(sheets[0]).toContain('Пирог пола')
  expect(sheets[1]).toMatch(/Температура воздуха в помещении.*Оценка контура/)
})
