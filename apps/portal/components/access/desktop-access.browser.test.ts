import type { AccessSettings, DesktopBridge, UpdateState } from '@marlox/product-shell/desktop-bridge'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type PortalSite, startPortalSite } from '../../testing/portal-site.ts'

let site: PortalSite

beforeAll(async () => {
  site = await startPortalSite()
})
afterAll(() => site.close())

/** What the tests steer the host by. */
interface Host {
  settings: AccessSettings
  update: UpdateState
  /**
   * While true, storing settings and installing an update fail once they are answered; reading is
   * not affected.
   */
  refuses: boolean
  /** Tells whether the page listens. */
  announceUpdate(state: UpdateState): boolean
  /** Lets the calls answer that wait; tells whether there were any. */
  answer(): boolean
}

declare global {
  // Has to be var: only that makes host a typed property of globalThis, which let and const do
  // not.
  var host: Host
}

const ready: UpdateState = { status: 'ready', message: 'Обновление скачано.', version: '0.3.0' }
const checking: UpdateState = { status: 'checking', message: 'Проверяем обновления…' }

/** Opens the access page over a host that answers each call when it is told to. */
async function openAccess(settings: AccessSettings, update: UpdateState): Promise<Page> {
  // The init script runs before the page's own scripts, so the bridge is there when the page looks
  // for it.
  return site.openInProgram('/access?lang=ru', {
    prepare: page => page.addInitScript(startHost, { settings, update }),
  })
}

/**
 * Is sent to the browser as source text. It can use its argument and what it declares itself, but
 * none of this module's constants, such as ready.
 */
function startHost({ settings, update }: { settings: AccessSettings; update: UpdateState }): void {
  let waiting: (() => void)[] = []
  let tellUpdate: ((state: UpdateState) => void) | undefined
  // Gives a promise that stays open until answer settles it.
  const called = () => new Promise<void>(resolve => waiting.push(resolve))
  const host: Host = {
    settings,
    update,
    refuses: false,
    announceUpdate(state) {
      tellUpdate?.(state)
      return tellUpdate !== undefined
    },
    // Empties the list before letting the calls go, so each is released once. With nothing waiting
    // it returns false, and the helper below tries again.
    answer() {
      const calls = waiting
      waiting = []
      for (const call of calls) call()
      return calls.length > 0
    },
  }
  const bridge: DesktopBridge = {
    async access() {
      // Reads the value before the wait. An answer given late therefore carries the state at the
      // time of the call, which is how an outdated answer comes about.
      const now = host.settings
      await called()
      return now
    },
    async updates() {
      const now = host.update
      await called()
      return now
    },
    async setAccess(value) {
      // Whether the call is refused is decided after the wait, and the host's settings change only
      // if it is not.
      await called()
      if (host.refuses) throw new Error('Invalid access settings')
      host.settings = value
      return value
    },
    async installUpdate() {
      await called()
      if (host.refuses) throw new Error('No permitted update')
      return false
    },
    onAccess: () => () => {},
    onUpdate(callback) {
      tellUpdate = callback
      return () => {}
    },
  }
  Object.assign(globalThis, { host, marloxDesktop: bridge })
}

/**
 * Repeats until a call was waiting. The page asks for settings and update state in one go, so a
 * single answer releases both.
 */
const answer = (page: Page) => page.waitForFunction(() => globalThis.host.answer())
/**
 * Repeats until the page has subscribed; an announcement made earlier would reach nobody.
 */
const announce = (page: Page, state: UpdateState) =>
  page.waitForFunction(state => globalThis.host.announceUpdate(state), state)
/**
 * Looks inside main only, so an alert elsewhere in the document does not match.
 */
const alert = (page: Page) => page.getByRole('main').getByRole('alert')
/**
 * Two lines in page order: the mode of access, then the update.
 */
const lines = (page: Page) => page.getByRole('status').allInnerTexts()
const permission = (page: Page, name: string) => page.getByRole('checkbox', { name })
const install = (page: Page) => page.getByRole('button', { name: 'Установить и перезапустить' })

test('outside the program nothing can be changed', async () => {
  const page = await site.open('/access?lang=ru')
  expect(await alert(page).innerText()).toBe('Настройки доступны в локальном приложении Marlox.')
  // Without a bridge nothing is ever read, so both lines keep their first texts.
  expect(await lines(page)).toEqual(['Загружаем настройки…', 'Проверяем состояние…'])
  for (const box of await page.getByRole('checkbox').all()) {
    expect([await box.isChecked(), await box.isDisabled()]).toEqual([false, true])
  }
})

test.each<[AccessSettings, string, string, boolean]>([
  [
    { ai: false, updatesStatistics: false },
    'Оба разрешения выключены. Доступ в интернет полностью запрещён.',
    'Доступ к обновлениям и статистике отключён.',
    false,
  ],
  [
    { ai: true, updatesStatistics: false },
    'Разрешения применяются сразу и сохраняются в папке приложения.',
    'Доступ к обновлениям и статистике отключён.',
    false,
  ],
  [
    { ai: false, updatesStatistics: true },
    'Разрешения применяются сразу и сохраняются в папке приложения.',
    ready.message,
    true,
  ],
])('a ready update under %o', async (settings, mode, update, installable) => {
  // The update is ready in each row. What differs is the permission, which alone decides whether
  // the button can be pressed.
  const page = await openAccess(settings, ready)
  await answer(page)
  await expect.poll(() => lines(page)).toEqual([mode, update])
  expect(await install(page).isEnabled()).toBe(installable)
})

test('a permission is locked while it is stored, keeps the focus and returns when the program refuses', async () => {
  const page = await openAccess({ ai: true, updatesStatistics: false }, ready)
  await answer(page)
  const statistics = permission(page, 'Обновления и статистика')

  await statistics.press('Space')
  // The call is still unanswered here, and the other checkbox is locked along with the one that
  // was pressed.
  await expect.poll(() => permission(page, 'ИИ-функции').isDisabled()).toBe(true)
  await answer(page)
  await expect.poll(() => install(page).isEnabled()).toBe(true)
  // A disabled control loses the focus, so the page must have given it back.
  expect(await statistics.evaluate(element => element === document.activeElement)).toBe(true)
  expect(await page.evaluate(() => globalThis.host.settings)).toEqual({ ai: true, updatesStatistics: true })

  await page.evaluate(() => {
    globalThis.host.refuses = true
  })
  await statistics.click()
  await answer(page)
  await alert(page).filter({ hasText: 'Предыдущее разрешение сохранено.' }).waitFor()
  // The refused click tried to clear the box; it is still ticked because the page kept its earlier
  // settings.
  expect(await statistics.isChecked()).toBe(true)

  await install(page).click()
  await answer(page)
  await alert(page).filter({ hasText: 'Текущая версия сохранена.' }).waitFor()
  expect(await install(page).isEnabled()).toBe(true)
})

test('an answer that an announcement has overtaken does not hide a ready update', async () => {
  const page = await openAccess({ ai: false, updatesStatistics: true }, checking)
  // Both reads were made while the host was at checking. The announcement overtakes them, so the
  // answer that follows is out of date.
  await announce(page, ready)
  await answer(page)
  // The checkbox is enabled only once the settings are in, which proves that the late answer has
  // been dealt with before the button is examined.
  await permission(page, 'Обновления и статистика').and(page.locator(':enabled')).waitFor()
  expect(await install(page).isEnabled()).toBe(true)

  await announce(page, checking)
  await install(page).waitFor({ state: 'detached' })
})
