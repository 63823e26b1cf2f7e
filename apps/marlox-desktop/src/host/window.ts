import { ORIGIN } from '../core.ts'
import type { Shell, ShellWindow } from '../shell/shell.ts'

/** The web engine's built-in viewer of PDF documents. */
export const PDF_VIEWER = 'chrome-extension://mhjfbmdgcfjbbpaeojofohoefgiehjai/'

/** Opens the one window, which never leaves the program's own pages. */
export async function openProgramWindow(shell: Shell): Promise<ShellWindow> {
  const window = await shell.openWindow({
    title: 'Marlox',
    width: 1440,
    height: 960,
    minWidth: 1250,
    minHeight: 720,
  })
  const isInside = (url: string) => url.startsWith(`${ORIGIN}/`)

  // The second letter is the same key under a Russian layout.
  window.onControlKey(['p', 'з'], () => window.print())
  window.onNewWindow(url => {
    if (isInside(url)) {
      // The page itself shows what kept it from loading.
      window.load(url).catch(() => {})
      return
    }
    void shell.ask({
      type: 'info',
      message: 'Внешняя ссылка недоступна в локальной версии.',
      detail: 'Для работы калькуляторов используются локальные данные и документы.',
      buttons: ['OK'],
      cancel: 0,
    })
  })
  window.filterNavigation(url => isInside(url) || url.startsWith(PDF_VIEWER))
  window.askForDownloads()
  return window
}
