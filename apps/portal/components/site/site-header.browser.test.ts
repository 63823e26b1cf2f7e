/*
 * Drives the site header in a browser: its menus by keyboard and mouse, the addresses behind its
 * links, and the language it shows. The tests find controls by their accessible names, so those
 * names are checked along the way. States that follow from an event or a late language change are
 * polled, while settled ones are read once. The tests share one site and open a page of their own.
 */
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type PortalSite, startPortalSite } from '../../testing/portal-site.ts'

let site: PortalSite

beforeAll(async () => {
  site = await startPortalSite()
})
afterAll(() => site.close())

/**
 * An exact match, because by default a name also matches as a part of a longer one.
 */
const trigger = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

test('a menu opens on keyboard focus and stays closed after Escape until the focus comes back', async () => {
  const page = await site.open('/pricing?lang=en')
  const tools = trigger(page, 'Engineering tools')
  // Pairs focus with the open state, so `[true, 'false']` means a closed menu whose button still
  // has the focus.
  const state = () =>
    tools.evaluate(element => [element === document.activeElement, element.getAttribute('aria-expanded')])

  await page.getByRole('link', { name: 'Pricing' }).focus()
  await page.keyboard.press('Tab')
  await expect.poll(state).toEqual([true, 'true'])
  // The focus has already opened the menu, so a press that simply toggled it would close it here.
  await page.keyboard.press('Enter')
  expect(await state(), 'a press leaves it open').toEqual([true, 'true'])
  await page.keyboard.press('Escape')
  await expect.poll(state).toEqual([true, 'false'])
  // Leaves the button and comes back, which has to lift the effect of Escape.
  await page.keyboard.press('Shift+Tab')
  await page.keyboard.press('Tab')
  await expect.poll(state).toEqual([true, 'true'])

  await page.keyboard.press('Tab')
  const links = page.locator('.qvr-tools-link')
  await expect.poll(() => links.first().evaluate(element => element === document.activeElement)).toBe(true)
  // Pressed inside the menu, Escape must also bring the focus back to the button; otherwise it
  // would be lost with the hidden link.
  await page.keyboard.press('Escape')
  await expect.poll(state).toEqual([true, 'false'])
})

test('the tools are listed in the language of the page and open with it', async () => {
  const page = await site.open('/pricing?lang=en')
  await trigger(page, 'Engineering tools').hover()
  const link = page.getByRole('link', { name: 'Underfloor heating calculator' })
  expect(await link.getAttribute('href')).toBe('/calculators/Underfloor_heating/?lang=en')
  expect(await page.locator('.qvr-tools-link').count()).toBe(4)
})

// Runs on the web site and in the program. Only `lang` may change: the query `x=1` and the
// fragment `#top` have to survive the choice.
test.each(['open', 'openInProgram'] as const)('a chosen language keeps the address (%s)', async how => {
  const page = await site[how]('/pricing?x=1&lang=en#top')
  await trigger(page, 'Interface language: English').click()
  await page.getByRole('link', { name: 'Deutsch' }).click()
  await page.waitForURL('**/pricing?x=1&lang=de#top')
  await trigger(page, 'Sprache der Benutzeroberfläche: Deutsch').waitFor()
  await expect.poll(() => page.evaluate(() => localStorage.getItem('quenvar-language'))).toBe('de')
})

test('the header marks its page and follows the language, while the page stays Russian', async () => {
  const page = await site.open('/news?lang=fr')
  const current = page.locator('.qvr-header [aria-current=page]')
  await expect.poll(() => current.allInnerTexts()).toEqual(['Actualités'])
  // The news page has only Russian texts, so heading and footer stay as they are while the header
  // turns French.
  expect(await page.locator('h1').innerText()).toBe('Новости\nпроекта.')
  expect(await page.locator('.qvr-footer').innerText()).toContain('Развиваем Marlox')

  // Goes up to the parent of the current link to search among its neighbours. The locator
  // `current` is evaluated anew at each use, so after the move it finds the link of the new page.
  await current.locator('..').getByRole('link', { name: 'Tarifs' }).click()
  await page.waitForURL('**/pricing?lang=fr')
  await expect.poll(() => current.allInnerTexts()).toEqual(['Tarifs'])
})
