'use client'

import {
  type AccessSettings,
  type DesktopBridge,
  desktopBridge,
  type UpdateState,
} from '@marlox/product-shell/desktop-bridge'
import { useEffect, useState } from 'react'
import { flushSync } from 'react-dom'
import { SiteFooter } from '../site/site-footer.tsx'
import { Header } from '../site/site-header.tsx'
import { SkipLink } from '../site/site-shell.tsx'

/**
 * One checkbox is drawn per entry, and field names the setting it changes.
 */
const PERMISSIONS: { field: keyof AccessSettings; title: string; explanation: string }[] = [
  {
    field: 'ai',
    title: 'ИИ-функции',
    explanation:
      'ИИ-функции пока не подключены. Это разрешение подготовлено для будущих инструментов; баланс и оплата появятся отдельно.',
  },
  {
    field: 'updatesStatistics',
    title: 'Обновления и статистика',
    explanation:
      'Разрешает скачивание обновлений и отправку сведений о посещениях и действиях в инструментах. Расчётные значения, файлы и содержимое проектов не отправляются.',
  },
]

const NOT_STORED = 'Не удалось сохранить настройку. Предыдущее разрешение сохранено.'
const NOT_INSTALLED = 'Не удалось установить обновление. Текущая версия сохранена.'

/**
 * Shows and changes what the desktop program permits. The bridge, the settings and the update
 * state are undefined until found or read, and meanwhile the checkboxes are unticked and locked.
 * The program is the owner of the settings: the page shows what it reports or returns and never
 * its own guess.
 */
export function DesktopAccessPage() {
  const [bridge, setBridge] = useState<DesktopBridge>()
  const [settings, setSettings] = useState<AccessSettings>()
  const [updateState, setUpdateState] = useState<UpdateState>()
  const [alertText, setAlertText] = useState('')
  const [busy, setBusy] = useState(false)

  // The bridge is looked up in an effect, so that the first drawing in the browser is the same as
  // the server's. The function returned by followProgram ends the subscriptions when the page goes
  // away.
  useEffect(() => {
    const found = desktopBridge()
    if (!found) {
      setAlertText('Настройки доступны в локальном приложении Marlox.')
      return
    }
    setBridge(found)
    return followProgram(found, {
      settings: setSettings,
      updateState: setUpdateState,
      unreadable: () => setAlertText('Не удалось прочитать настройки.'),
    })
  }, [])

  async function changePermission(box: HTMLInputElement, field: keyof AccessSettings) {
    if (!bridge || !settings) return
    // Sends the complete settings with one field replaced. With ai true and updatesStatistics
    // false, ticking the second gives true for both.
    const wanted = { ...settings, [field]: box.checked }
    setAlertText('')
    // Takes over what the program returns, not what was wanted. If the call fails, the settings
    // stay as they were, and the controlled checkbox goes back with them.
    await whileBusy(box, async () => setSettings(await bridge.setAccess(wanted)), NOT_STORED)
  }

  // The outcome of a call that succeeds is not looked at; only a failure leads to a text.
  async function install(button: HTMLButtonElement) {
    if (bridge) await whileBusy(button, () => bridge.installUpdate(), NOT_INSTALLED)
  }

  /** Locks the controls during a call. The one that started it loses the keyboard's focus by that and gets it back. */
  async function whileBusy(control: HTMLElement, call: () => Promise<unknown>, failure: string) {
    setBusy(true)
    // A rejected call ends as a text here, so the lines below still run and unlock the controls.
    await call().catch(() => setAlertText(failure))
    // Must reach the document at once: a control that is still disabled cannot take the focus in
    // the next line.
    flushSync(() => setBusy(false))
    // The body is active when nothing has the focus. If the user has moved on to another element
    // meanwhile, it is left there.
    if (document.activeElement === document.body) control.focus()
  }

  return (
    <div className="qvr-site qvr-access" lang="ru">
      <SkipLink />
      <Header />
      <main id="main-content" className="qvr-container">
        <p className="qvr-eyebrow">MARLOX / ЛОКАЛЬНОЕ ПРИЛОЖЕНИЕ</p>
        <h1>Настройка доступа</h1>
        <p className="qvr-access-lead">
          Калькуляторы и справочник работают на компьютере. Интернет используется только для разрешённых ниже
          функций.
        </p>
        <fieldset className="qvr-card qvr-access-permissions" aria-label="Разрешения на интернет">
          {PERMISSIONS.map(({ field, title, explanation }) => (
            <label key={field}>
              <input
                type="checkbox"
                checked={settings?.[field] ?? false}
                disabled={!settings || busy}
                onChange={event => void changePermission(event.currentTarget, field)}
              />
              <span>
                <strong>{title}</strong>
                <small>{explanation}</small>
              </span>
            </label>
          ))}
        </fieldset>
        <p className="qvr-access-mode" role="status">
          {modeLine(settings)}
        </p>
        <section className="qvr-card qvr-access-update" aria-labelledby="update-title">
          <h2 id="update-title">Обновление приложения</h2>
          <p role="status">{updateLine(settings, updateState)}</p>
          {updateState?.status === 'ready' && (
            <button
              type="button"
              className="qvr-button qvr-button-accent"
              disabled={!settings?.updatesStatistics || busy}
              onClick={event => void install(event.currentTarget)}
            >
              Установить и перезапустить
            </button>
          )}
        </section>
        {alertText && (
          <p className="qvr-access-alert" role="alert">
            {alertText}
          </p>
        )}
      </main>
      <SiteFooter />
    </div>
  )
}

function modeLine(settings: AccessSettings | undefined): string {
  if (!settings) return 'Загружаем настройки…'
  // One permission is enough for the other line: ai true with updatesStatistics false already
  // gives it.
  if (!settings.ai && !settings.updatesStatistics) {
    return 'Оба разрешения выключены. Доступ в интернет полностью запрещён.'
  }
  return 'Разрешения применяются сразу и сохраняются в папке приложения.'
}

function updateLine(settings: AccessSettings | undefined, updateState: UpdateState | undefined): string {
  // The missing permission outranks the update state, so even a ready update shows as switched off
  // here, with its button drawn but locked. While the settings are unknown, the program's message
  // is shown if there is one.
  if (settings && !settings.updatesStatistics) return 'Доступ к обновлениям и статистике отключён.'
  return updateState?.message ?? 'Проверяем состояние…'
}

/**
 * Receives what followProgram learns. The first two can be called any number of times, unreadable
 * at most once.
 */
interface Follower {
  settings(value: AccessSettings): void
  updateState(value: UpdateState): void
  unreadable(): void
}

/**
 * Reads the program's settings and update state and follows their changes until the returned function is called.
 * An answer that a change has overtaken is older than the change and is dropped.
 */
function followProgram(bridge: DesktopBridge, follower: Follower): () => void {
  // The reads cannot be cancelled, so this flag keeps an answer that arrives after the end from
  // reaching the follower.
  let following = true
  // Kept apart from the flag for updates, because a change of one value does not make the answer
  // about the other outdated.
  let settingsChanged = false
  let updateChanged = false
  // Subscribes before reading, so that no change falls between the two.
  const endAccess = bridge.onAccess(settings => {
    if (!following) return
    settingsChanged = true
    follower.settings(settings)
  })
  const endUpdate = bridge.onUpdate(state => {
    if (!following) return
    updateChanged = true
    follower.updateState(state)
  })
  // Both reads succeed or the whole is unreadable: if one fails, the other's answer is dropped
  // too. The subscriptions go on either way.
  Promise.all([bridge.access(), bridge.updates()]).then(
    ([settings, state]) => {
      if (!following) return
      if (!settingsChanged) follower.settings(settings)
      // If the read was made at 'checking' and 'ready' has been announced since, the flag is true
      // and the older 'checking' is left out.
      if (!updateChanged) follower.updateState(state)
    },
    () => {
      if (following) follower.unreadable()
    },
  )
  return () => {
    following = false
    endAccess()
    endUpdate()
  }
}
