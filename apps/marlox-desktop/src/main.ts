import { randomUUID } from 'node:crypto'
import { existsSync, mkdirSync, readdirSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { openBridge } from './bridge.ts'
import { AccessStore, ORIGIN, readJson } from './core.ts'
import { placeDatabases } from './databases.ts'
import { allowedRemote, openGateway } from './gateway.ts'
import { openLog } from './log.ts'
import { schemeHandler } from './scheme.ts'
import type { Service, Shell, ShellWindow } from './shell/shell.ts'
import { noUpdates, type Updates } from './updates.ts'

/** The longest that the local data service may take to start. */
const SERVICE_START = 40_000
const UPDATE_CHECKS = 300_000

/** Keep the web engine from any traffic of its own. */
const ENGINE_SWITCHES: [name: string, value?: string][] = [
  ['disable-background-networking'],
  ['disable-component-update'],
  ['disable-domain-reliability'],
  ['dns-prefetch-disable'],
  ['disable-sync'],
  ['no-pings'],
  ['force-webrtc-ip-handling-policy', 'disable_non_proxied_udp'],
]

const PAGE_SCHEMES = ['marlox:', 'blob:', 'data:', 'devtools:']
/** The web engine's built-in viewer of PDF documents. */
const PDF_VIEWER = 'chrome-extension://mhjfbmdgcfjbbpaeojofohoefgiehjai/'

interface DesktopConfig {
  version: string
  feed?: string | null
  databaseHash?: string
}

/** Starts the program whose modules, configuration and site lie in `folder`. */
export async function startHost(shell: Shell, folder: string): Promise<void> {
  const {
    version,
    feed = null,
    databaseHash,
  } = readJson(join(folder, 'desktop-config.json'), {
    version: '0.1.0',
  }) as DesktopConfig
  const testRoot = process.env.MARLOX_DESKTOP_TEST_ROOT
  const root = shell.packaged
    ? dirname(dirname(dirname(shell.executable)))
    : testRoot || join(folder, '../../.local/desktop-dev')
  const data = join(root, 'user-data')
  const paths = {
    userData: join(data, 'userData'),
    sessionData: join(data, 'sessionData'),
    logs: join(data, 'logs'),
    crashDumps: join(data, 'crashDumps'),
  }
  const firstStart = !existsSync(paths.sessionData) || readdirSync(paths.sessionData).length === 0
  const log = openLog(paths.logs)
  for (const path of Object.values(paths)) mkdirSync(path, { recursive: true })
  shell.setPaths(paths)
  for (const [name, value] of ENGINE_SWITCHES) shell.engineSwitch(name, value)
  shell.registerScheme()
  if (!(await shell.singleInstance())) return shell.quit()

  const access = new AccessStore(data)
  const token = randomUUID()
  const controllers = new Set<AbortController>()
  const services: Service[] = []
  let window: ShellWindow | undefined
  let updates: Updates | undefined
  let quitting = false

  const allows = (url: string, method: string) => allowedRemote(url, method, access.value, feed)
  const abortInternet = () => {
    for (const controller of controllers) controller.abort(new Error('Internet access ended'))
  }
  openBridge({
    shell,
    access,
    window: () => window,
    updates: () => updates,
    cutInternet() {
      abortInternet()
      void shell.online.closeAllConnections()
    },
    relaunch() {
      shell.relaunch(shell.packaged ? { executable: join(root, 'Marlox.exe'), args: [] } : undefined)
    },
  })
  shell.onWindowsClosed(() => shell.quit())
  shell.onBeforeQuit(() => {
    quitting = true
    abortInternet()
    for (const service of services) service.kill()
  })

  await shell.ready()
  try {
    await startDesktop()
  } catch (error) {
    const { message } = error as Error
    console.error(error)
    log(`Startup failed: ${message}`)
    if (!testRoot) await shell.errorBox('Marlox — ошибка запуска', message)
    for (const service of services) service.kill()
    shell.exit(1)
  }

  async function startDesktop(): Promise<void> {
    shell.removeMenu()
    shell.pages.refusePermissions()
    shell.pages.filter(
      url => PAGE_SCHEMES.includes(URL.parse(url)?.protocol ?? '') || url.startsWith(PDF_VIEWER),
    )
    shell.online.filter(allows)

    const site = join(folder, 'site')
    const databases = placeDatabases(
      join(site, 'database/settlements.sqlite'),
      join(data, 'references'),
      databaseHash,
    )
    const search = join(data, 'search')
    mkdirSync(search, { recursive: true })
    const searchIndex = join(search, `${databaseHash}.sqlite`)
    performance.mark('database')

    const local = startService(
      'Marlox local data',
      'local-service',
      [site, JSON.stringify(databases), searchIndex],
      { MARLOX_LOCAL_TOKEN: token },
    )
    const port = await firstPort(local)
    performance.mark('local data service')

    updates = noUpdates
    const gateway = openGateway(shell.online, allows, controllers)
    shell.pages.handle(schemeHandler({ access, gateway, port, token }))

    window = await shell.openWindow({
      title: 'Marlox',
      width: 1440,
      height: 960,
      minWidth: 1250,
      minHeight: 720,
    })
    performance.mark('window')
    keepInside(shell, window)
    if (!testRoot) window.onReadyToShow(() => window!.show())
    // Only the first start chooses the language; later ones leave it to the user's own choice.
    await window.load(`${ORIGIN}/${firstStart ? '?lang=ru' : ''}`)
    const [page] = window.frames()
    if (!(await page?.evaluate("document.querySelector('.qvr-header-actions') !== null"))) {
      throw new Error('New release interface failed to load')
    }
    performance.mark('home page')

    startIndexing([site, databases[0]!, searchIndex])
    log(`Ready ${version}`)
    shell.onSecondInstance(() => {
      window!.restore()
      window!.focus()
    })
    void updates.check()
    setInterval(() => void updates!.check(), UPDATE_CHECKS).unref()
  }

  function startService(name: string, module: string, args: string[], environment = {}): Service {
    const service = shell.startService(join(folder, `${module}.js`), args, { name, environment })
    services.push(service)
    service.onOutput(text => {
      process.stdout.write(text)
      log(text)
    })
    return service
  }

  function startIndexing(args: string[]): void {
    const indexing = startService('Marlox search indexing', 'search-index-service', args)
    indexing.onMessage(progress => {
      const { status, rows } = progress as { status: string; rows: number }
      if (status === 'ready' || rows % 25_000 === 0) log(`Search index ${JSON.stringify(progress)}`)
    })
    indexing.onExit(code => {
      if (code !== 0 && !quitting) {
        log(`Search indexing stopped ${code}; direct search remains available`)
      }
    })
  }
}

/** The port in the first message of the local data service. */
function firstPort(service: Service): Promise<number> {
  return new Promise((resolve, reject) => {
    const late = setTimeout(() => reject(new Error('Local service timeout')), SERVICE_START)
    service.onMessage(message => {
      clearTimeout(late)
      resolve((message as { port: number }).port)
    })
    service.onExit(code => {
      clearTimeout(late)
      reject(new Error(`Local service exited ${code}`))
    })
  })
}

/** The rules that keep the window on the program's own pages. */
function keepInside(shell: Shell, window: ShellWindow): void {
  const isInside = (url: string) => url.startsWith(`${ORIGIN}/`)
  // The second letter is the same key on a Russian keyboard.
  window.onControlKey(['p', 'з'], () => window.print())
  window.onNewWindow(url => {
    if (isInside(url)) return void window.load(url).catch(() => {})
    void shell.ask({
      type: 'info',
      message: 'Внешняя ссылка недоступна в локальной версии.',
      detail: 'Для работы калькуляторов используются локальные данные и документы.',
      buttons: ['OK'],
      cancel: 0,
    })
  })
  window.filterNavigation(isInside)
  window.askForDownloads()
}
