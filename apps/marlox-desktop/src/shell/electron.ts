import { join } from 'node:path'
import {
  app,
  BrowserWindow,
  dialog,
  type Event,
  ipcMain,
  Menu,
  protocol,
  type Session,
  screen,
  session,
  utilityProcess,
} from 'electron'
import type { Shell, ShellWindow } from './shell.ts'

/** The window system of an installed program. `folder` holds the script that gives pages their bridge. */
export function electronShell(folder: string): Shell {
  // A release may hold archives of this kind, which are files like any other to its updater.
  process.noAsar = true
  // A session fetches spelling dictionaries past every filter, even when none of its pages checks spelling.
  app.on('session-created', created => {
    created.setSpellCheckerEnabled(false)
    created.setSpellCheckerLanguages([])
  })
  let window: BrowserWindow | undefined
  const online = (): Session => session.fromPartition('desktop-online', { cache: false })

  return {
    packaged: app.isPackaged,
    executable: process.execPath,
    setPaths(paths) {
      for (const name of ['userData', 'sessionData', 'logs', 'crashDumps'] as const)
        app.setPath(name, paths[name])
      app.setAppLogsPath(paths.logs)
    },
    engineSwitch: (name, value) => app.commandLine.appendSwitch(name, value),
    registerScheme() {
      const privileges = {
        standard: true,
        secure: true,
        supportFetchAPI: true,
        corsEnabled: true,
        stream: true,
        // Without it the scripts of a tool are compiled anew at every visit.
        codeCache: true,
      }
      protocol.registerSchemesAsPrivileged([{ scheme: 'marlox', privileges }])
    },
    singleInstance: async () => app.requestSingleInstanceLock(),
    onSecondInstance: f => void app.on('second-instance', f),
    ready: () => app.whenReady(),
    onWindowsClosed: f => void app.on('window-all-closed', f),
    onBeforeQuit: f => void app.on('will-quit', f),
    quit: () => app.quit(),
    exit: code => app.exit(code),
    relaunch: target => app.relaunch(target && { execPath: target.executable, args: target.args }),
    removeMenu: () => Menu.setApplicationMenu(null),

    pages: {
      refusePermissions() {
        session.defaultSession.setPermissionRequestHandler((_page, _permission, answer) => answer(false))
        session.defaultSession.setPermissionCheckHandler(() => false)
      },
      filter(allows) {
        session.defaultSession.webRequest.onBeforeRequest(({ url }, answer) =>
          answer({ cancel: !allows(url) }),
        )
      },
      handle: f => protocol.handle('marlox', f),
    },

    online: {
      filter(allows) {
        online().webRequest.onBeforeRequest(({ url, method }, answer) =>
          answer({ cancel: !allows(url, method) }),
        )
      },
      fetch: (url, options) => online().fetch(url, options),
      closeAllConnections: () => online().closeAllConnections(),
    },

    async openWindow({ launcher, width, height, minWidth, minHeight, ...options }) {
      // On a laptop whose system enlarges everything, Windows would let the window reach under the taskbar and beyond.
      const room = screen.getPrimaryDisplay().workAreaSize
      window = new BrowserWindow({
        ...options,
        width: Math.min(width, room.width),
        height: Math.min(height, room.height),
        minWidth: Math.min(minWidth, room.width),
        minHeight: Math.min(minHeight, room.height),
        show: false,
        webPreferences: {
          preload: join(folder, 'preload.cjs'),
          contextIsolation: true,
          nodeIntegration: false,
          sandbox: true,
          webSecurity: true,
          spellcheck: false,
          // The viewer of PDF documents.
          plugins: true,
        },
      })
      // The engine's switch of the same meaning does not reach a window of this kind.
      window.webContents.setWebRTCIPHandlingPolicy('disable_non_proxied_udp')
      // Otherwise Windows would pin this very release, which is gone two updates later. It wants all three.
      if (process.platform === 'win32') {
        const { title } = options
        window.setAppDetails({ appId: title, relaunchCommand: `"${launcher}"`, relaunchDisplayName: title })
      }
      return shellWindow(window)
    },

    answer(channel, f) {
      ipcMain.handle(channel, (event, value) => f(event.senderFrame?.url ?? null, value))
    },
    errorBox: async (title, text) => dialog.showErrorBox(title, text),
    async ask({ cancel, ...question }) {
      const options = { ...question, defaultId: cancel, cancelId: cancel, noLink: true }
      const { response } = await (window
        ? dialog.showMessageBox(window, options)
        : dialog.showMessageBox(options))
      return response
    },

    startService(module, args, { name, environment }) {
      const service = utilityProcess.fork(module, args, {
        serviceName: name,
        stdio: 'pipe',
        env: { ...process.env, ...environment },
      })
      return {
        onMessage: f => void service.on('message', f),
        onOutput(f) {
          service.stdout!.setEncoding('utf8').on('data', f)
          service.stderr!.setEncoding('utf8').on('data', f)
          // Without a listener the service's fatal error would be thrown in the host.
          service.on('error', (type, location) => f(`${type} in ${location}\n`))
        },
        onExit: f => void service.on('exit', f),
        kill: () => void service.kill(),
      }
    },
  }
}

function shellWindow(window: BrowserWindow): ShellWindow {
  const { webContents: page } = window
  let mayNavigate = (_url: string) => true
  // A document takes the place of the page and has no link back, and this window knows no keys of a browser.
  const goBack = () => {
    const history = page.navigationHistory
    if (!history.canGoBack()) return
    // No event announces a step that the host itself takes.
    if (mayNavigate(history.getEntryAtIndex(history.getActiveIndex() - 1).url)) history.goBack()
  }
  // By its place, not by its meaning: with Alt, the arrow of the number pad types the code of a character.
  page.on('before-input-event', (_event, { type, alt, control, shift, code }) => {
    if (type === 'keyDown' && alt && !control && !shift && code === 'ArrowLeft') goBack()
  })
  window.on('app-command', (_event, command) => {
    if (command === 'browser-backward') goBack()
  })
  return {
    async load(url) {
      try {
        await window.loadURL(url)
        return true
      } catch (error) {
        // The load of a window that is gone, or of a page that can't be had, leaves nothing that still loads.
        if (page.isDestroyed() || !page.isLoadingMainFrame()) throw error
        return false
      }
    },
    onReadyToShow: f => void window.once('ready-to-show', f),
    show: () => window.show(),
    restore() {
      if (window.isMinimized()) window.restore()
    },
    focus: () => window.focus(),
    print: () =>
      new Promise((resolve, reject) => {
        page.print({ printBackground: true }, (printed, reason) => {
          if (printed || /cancel/i.test(reason)) resolve()
          else reject(new Error(reason))
        })
      }),
    onPageGone(f) {
      page.on('render-process-gone', (_event, { reason }) => {
        if (reason !== 'clean-exit') f(reason)
      })
    },
    onControlKey(keys, f) {
      page.on('before-input-event', (event, input) => {
        if (input.type !== 'keyDown' || !input.control || !keys.includes(input.key.toLowerCase())) return
        event.preventDefault()
        f()
      })
    },
    onNewWindow(f) {
      page.setWindowOpenHandler(({ url }) => {
        f(url)
        return { action: 'deny' }
      })
    },
    filterNavigation(allows) {
      mayNavigate = allows
      const filter = (event: Event<{ url: string }>) => {
        if (!allows(event.url)) event.preventDefault()
      }
      page.on('will-frame-navigate', filter).on('will-redirect', filter)
    },
    askForDownloads(onEnd) {
      page.session.on('will-download', (_event, item) => {
        // Without a title the dialog shows the address of the download.
        item.setSaveDialogOptions({ title: 'Сохранить файл', defaultPath: item.getFilename() })
        item.once('done', (_event, state) => onEnd(state, item.getSavePath()))
      })
    },
    // The frames of a page whose process is gone refuse even to be listed.
    frames: () =>
      page.isDestroyed() || page.isCrashed()
        ? []
        : page.mainFrame.framesInSubtree.map(frame => ({
            evaluate: script => frame.executeJavaScript(script),
            send: (channel, value) => frame.send(channel, value),
          })),
  }
}
