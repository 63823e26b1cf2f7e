/*
 * Drives the settlement reference in the running program and compares the figures on its cards
 * with known ones. One program and one page serve all tests, so each starts from the page, the
 * chosen place and the stored data that the one before left. Later tests put places and a link in
 * older forms before the program and expect them to open with their data.
 */
import type { ChildProcess } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { accessibilityFaults } from '@marlox/testing'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { exitOf, startProgram } from './testing/running-program.ts'

/** Both were made by the program before its reference had districts. Never make them anew. */
const EARLIER_LINK =
  '/calculators/heat-loss?c=FggBD3J1LTIwMjYxMjI2LXYx0Y89QBBzcDEzMS0wNTMzLXNvY2kGxAIQBAB8HgDkEgYApAYQAFQcm4E'
/**
 * Holds coordinates but no loads, and says that it is not available; the loads expected from it
 * below must come from the reference itself.
 */
const EARLIER_PLACE =
  '{"code":1003805,"id":"marlox:1003805","locality":"Тольятти","region":"Самарская область","latitude":53.5303,"longitude":49.3461,"population":699400,"datasetVersion":"ru-20261226-v1","available":false}'

const root = mkdtempSync(join(tmpdir(), 'marlox-reference-'))
let program: ChildProcess
let page: Page

beforeAll(async () => {
  ;({ program, page } = await startProgram(root))
  await page.setViewportSize({ width: 1250, height: 720 })
})
afterAll(async () => {
  const exit = exitOf(program)
  if (program.kill()) await exit
  rmSync(root, { recursive: true, force: true, maxRetries: 5 })
})

const open = (path: string) => page.goto(new URL(path, page.url()).href)
/**
 * The heading must end with a colon, a space and the title, so a title that merely occurs within
 * another heading does not match.
 */
const card = (title: string) =>
  page.locator('article', { has: page.getByRole('heading', { name: new RegExp(`: ${title}$`) }) })
/**
 * The figures are the bold texts of a card, in the order in which they stand.
 */
const figures = (title: string) => card(title).locator('b').allInnerTexts()

/**
 * The list is searched by the query but the row is taken by its exact name, so "Москва обл" picks
 * the first row called just "Москва".
 */
async function choose(query: string, locality: string): Promise<void> {
  await page.getByRole('combobox', { name: 'Населённый пункт' }).fill(query)
  await page.getByRole('listbox').getByText(locality, { exact: true }).first().click()
}

test('the first screen shows Алеканово with its loads to be confirmed', async () => {
  await open('/reference/settlements/')
  for (const load of ['Снег', 'Ветер', 'Гололёд']) await card(load).getByText('Требует уточнения').waitFor()
  await card('Климат').getByText('Рязань (18 км)').waitFor()
  expect(await accessibilityFaults(page)).toEqual([])
})

test('an empty section links the norm that it names', async () => {
  // Works on the place that the first screen showed, as nothing has been chosen yet.
  await card('Зона влажности').click()
  const link = page.getByLabel('Подробности: Зона влажности').getByRole('link', { name: 'СП 50.13330' })
  const address = (await link.getAttribute('href'))!
  // The fetch runs within the page, so a relative address resolves as it would on a click.
  expect(await page.evaluate(async address => (await fetch(address)).status, address)).toBe(200)
})

test('Иркутск has values on seven cards', async () => {
  await choose('Иркутск', 'Иркутск')
  await expect.poll(() => figures('Климат')).toEqual(['−33', '230', '−7,1', '80'])
  // Counts cards with at least one bold figure, so a card that only has a notice is left out.
  expect(await page.locator('article:has(b)').count()).toBe(7)
  for (const title of ['Ветер', 'Промерзание грунта']) {
    await card(title).click()
    await page.getByLabel(`Подробности: ${title}`).getByRole('link').first().waitFor()
    expect(await accessibilityFaults(page)).toEqual([])
  }
})

test.each([
  ['Санкт-Петербург Ленинградская', 'Санкт-Петербург'],
  ['Москва обл', 'Москва'],
  ['Севастополь Крым', 'Севастополь'],
])('"%s" finds the settlement and not a bare row of the climate table', async (query, locality) => {
  await choose(query, locality)
  // The latitude is the sign of a real settlement: a bare row, as the test further down stores
  // one, carries no coordinates.
  await page
    .getByLabel('Выбранный населённый пункт')
    .filter({ hasText: locality })
    .getByText('с. ш.')
    .waitFor()
})

/**
 * Must be called with a page of the program open, because storage belongs to its origin. The
 * reload makes the page read the place as it does on opening.
 */
async function reopenWith(storedPlace: string): Promise<void> {
  await page.evaluate(place => {
    localStorage['marlox.settlement-reference.selection.v1'] = place
  }, storedPlace)
  await page.reload()
}

test('a stored bare row of the climate table opens as its settlement', async () => {
  await reopenWith(
    '{"id":"sp131-0533-soci","locality":"Сочи","region":"Краснодарский край","available":true}',
  )
  await expect.poll(() => figures('Гололёд')).toEqual(['IV', '15'])
})

test('a place that an earlier release stored opens with its loads', async () => {
  await reopenWith(EARLIER_PLACE)
  await expect.poll(() => figures('Снег')).toEqual(['IV', '1,65'])
  expect(await figures('Ветер')).toEqual(['III', '0,38'])
  expect(await figures('Гололёд')).toEqual(['II', '5'])
})

test('a link of an earlier release opens with its climate', async () => {
  await open(EARLIER_LINK)
  const place = page.frameLocator('iframe').getByRole('combobox', { name: 'Населённый пункт' })
  await place.waitFor()
  // The field can be visible before the link's data has filled it, hence the polling.
  await expect.poll(() => place.inputValue()).toBe('Сочи')
})

test('the way home keeps the language that the user chose', async () => {
  // This stays in storage, so the test comes last: those above find their cards and fields by
  // Russian names.
  await page.evaluate(() => localStorage.setItem('quenvar-language', 'de'))
  await open('/reference/settlements/')
  await page.locator('a.brand').click()
  await page.getByRole('link', { name: 'Neuigkeiten' }).waitFor()
  expect(await page.evaluate(() => localStorage.getItem('quenvar-language'))).toBe('de')
})
