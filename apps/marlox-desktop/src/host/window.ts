import { join } from 'node:path'
import { ORIGIN } from '../core.ts'
import type { ShellWindow } from '../shell/shell.ts'
import { EXECUTABLE } from '../updater/release-manifest.ts'
import { tell } from './notice.ts'
import type { Host } from './running-host.ts'

/** The web engine's built-in viewer of PDF documents. */
export const PDF_VIEWER = 'chrome-extension://mhjfbmdgcfjbbpaeojofohoefgiehjai/'

const RESTART = 'Закройте Marlox и запустите снова. Сохранённые расчёты останутся на месте.'

/** Opens the one window, which never leaves the program's own pages and says when they can't go on. */
export async function openProgramWindow({ shell, root, services, log }: Host): Promise<ShellWindow> {
  let hasLocalData = true
  let isTelling = false
  async function tellOfLostData(): Promise<void> {
    if (isTelling) return
    isTelling = true
    await tell(shell, 'warning', 'Служба локальных данных остановилась.', RESTART)
    isTelling = false
  }
  services.onLocalDataLost(() => {
    hasLocalData = false
    void tellOfLostData()
  })
  /** Without the data service no page can follow, so the one that holds the user's work stays. */
  function mayLeavePage(): boolean {
    if (!hasLocalData) void tellOfLostData()
    return hasLocalData
  }

  const window = await shell.openWindow({
    title: 'Marlox',
    launcher: join(root, EXECUTABLE),
    width: 1440,
    height: 960,
    minWidth: 1250,
    minHeight: 720,
  })
  const isInside = (url: string) => url.startsWith(`${ORIGIN}/`)

  window.onPageGone(reason => {
    log(`Page process gone: ${reason}`)
    void tell(shell, 'warning', 'Страница аварийно завершила работу.', RESTART)
  })
  // The second letter is the same key under a Russian layout.
  window.onControlKey(['p', 'з'], () =>
    window.print().catch(error => {
      log(`Printing failed: ${error.message}`)
      return tell(
        shell,
        'warning',
        'Не удалось напечатать страницу.',
        'Проверьте принтер и повторите печать.',
      )
    }),
  )
  window.onNewWindow(url => {
    if (!isInside(url)) {
      void tell(
        shell,
        'info',
        'Внешняя ссылка недоступна в локальной версии.',
        'Для работы калькуляторов используются локальные данные и документы.',
      )
    } else if (mayLeavePage()) {
      // The page itself shows what kept it from loading.
      window.load(url).catch(() => {})
    }
  })
  window.filterNavigation(url => url.startsWith(PDF_VIEWER) || (isInside(url) && mayLeavePage()))
  window.askForDownloads((end, place) => {
    // Whichever page has saved it may count on the file.
    for (const frame of window.frames())
      frame.evaluate(`globalThis.marloxFileEnd?.(${end === 'completed'})`).catch(() => {})
    if (end !== 'interrupted') return
    log(`Saving failed: ${place}`)
    void tell(
      shell,
      'warning',
      `Не удалось сохранить файл ${place}`,
      'Закройте его в других программах, проверьте свободное место или выберите другую папку.',
    )
  })
  return window
}
