import { randomUUID } from 'node:crypto'
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { setImmediate as nextTurn } from 'node:timers/promises'
import { AccessStore, ORIGIN, patiently, readJson } from '../core.ts'
import { callHolder } from '../shell/instance-lock.ts'
import type { Shell } from '../shell/shell.ts'
import { markHealthy } from '../updater/launch-record.ts'
import { Updater } from '../updater/updater.ts'
import { broadcast, openBridge } from './bridge.ts'
import { placeDatabases } from './databases.ts'
import { adviceForFullDisk, DISK_FULL, isDiskFull, watchDiskSpace } from './disk-space.ts'
import { abortRequests, allowedRemote, openGateway } from './gateway.ts'
import { openLog } from './log.ts'
import { flushPageStorage } from './page-storage.ts'
import type { Host } from './running-host.ts'
import { schemeHandler } from './scheme.ts'
import { openServices } from './services.ts'
import { openProgramWindow, PDF_VIEWER } from './window.ts'

const UPDATE_CHECKS = 300_000

/** Keep the web engine from any traffic of its own, and have it store what is typed at once, not once a minute. */
const ENGINE_SWITCHES: [name: string, value?: string][] = [
  ['enable-aggressive-domstorage-flushing'],
  ['disable-background-networking'],
  ['disable-component-update'],
  ['disable-domain-reliability'],
  ['dns-prefetch-disable'],
  ['disable-sync'],
  ['no-pings'],
  ['force-webrtc-ip-handling-policy', 'disable_non_proxied_udp'],
]

/** What pages may load. The viewer of PDF documents stays blank without the engine's own controls. */
const PAGE_SOURCES = ['marlox:', 'blob:', 'data:', 'devtools:', PDF_VIEWER, 'chrome://resources/']

const REINSTALL = 'Если это повторится, установите Marlox заново в ту же папку: ваши данные сохранятся.'

/** Its message says what to do. */
class UnwritableFolder extends Error {}

interface DesktopConfig {
  version: string
  feed?: string | null
  databaseHash?: string
}

/** Starts the program whose modules, configuration and site lie in `folder`. */
export async function startHost(shell: Shell, folder: string): Promise<void> {
  const testRoot = process.env.MARLOX_DESKTOP_TEST_ROOT
  const root = shell.packaged
    ? dirname(dirname(dirname(shell.executable)))
    : testRoot || join(folder, '../../.local/desktop-dev')
  const data = join(root, 'user-data')
  const log = openLog(join(data, 'logs'))
  const services = openServices(shell, folder, log)
  const controllers = new Set<AbortController>()
  let quitting = false
  let hasFailed = false
  // Whoever has read what the program prints may be gone.
  process.stdout.on('error', () => {})
  shell.onWindowsClosed(() => {
    // The launcher must hear of a failure, even when the window goes before the box that tells of it.
    if (hasFailed) return
    quitting = true
    shell.quit()
  })
  shell.onBeforeQuit(() => {
    quitting = true
    abortRequests(controllers)
    services.kill()
  })

  try {
    prepareFolders(shell, data)
    for (const [name, value] of ENGINE_SWITCHES) shell.engineSwitch(name, value)
    shell.registerScheme()
    if (!(await shell.singleInstance())) return shell.quit()
    if (isDiskFull(data)) {
      // No failure of this release: the one before would find no room either. Nor may its trial end over such starts.
      log(DISK_FULL)
      await tellLauncher(shell, 'works')
      if (!testRoot) await shell.errorBox('Marlox', `${DISK_FULL}\n\n${adviceForFullDisk(data)}.`)
      return shell.quit()
    }
    const host: Host = { shell, root, data, log, services, access: new AccessStore(data), controllers }
    openBridge(host)
    await shell.ready()
    performance.mark('engine')
    await startDesktop(host, folder, { isShown: !testRoot })
  } catch (error) {
    // A window that the user closes too early ends the start too, and is no failure.
    await nextTurn()
    if (quitting) return
    hasFailed = true
    const { message } = error as Error
    console.error(error)
    log(`Startup failed: ${message}`)
    await tellLauncher(shell, 'failed')
    const texts = ['Не удалось запустить Marlox.', message]
    if (!(error instanceof UnwritableFolder)) texts.push(REINSTALL)
    if (!testRoot) await shell.errorBox('Marlox — ошибка запуска', texts.join('\n\n'))
    services.kill()
    shell.exit(1)
  }
}

/** The launcher that tries a release out can't see how its start went: whether it was ended, or found no disk to write on. */
async function tellLauncher(shell: Shell, verdict: 'works' | 'failed'): Promise<void> {
  await callHolder(dirname(shell.executable), verdict)
}

/** Gives the window system its folders. */
function prepareFolders(shell: Shell, data: string): void {
  const paths = {
    userData: join(data, 'userData'),
    sessionData: join(data, 'sessionData'),
    logs: join(data, 'logs'),
    crashDumps: join(data, 'crashDumps'),
  }
  try {
    for (const path of Object.values(paths)) mkdirSync(path, { recursive: true })
    // Where it can't write, the window system believes that the program runs already, and ends without a word.
    patiently(() => writeFileSync(join(paths.userData, 'trial'), ''))
  } catch (cause) {
    throw new UnwritableFolder(
      `В папку ${data} нельзя записывать. Освободите место на диске или перенесите папку Marlox туда, где у вас есть право записи. (${(cause as Error).message})`,
      { cause },
    )
  }
  shell.setPaths(paths)
}

async function startDesktop(host: Host, folder: string, { isShown }: { isShown: boolean }): Promise<void> {
  const { shell, root, data, log, services, access, controllers } = host
  const config = readJson(join(folder, 'desktop-config.json'), null) ?? { version: '0.1.0' }
  const { version, feed = null, databaseHash } = config as DesktopConfig
  const allows = (url: string, method: string) => allowedRemote(url, method, access.value, feed)
  shell.removeMenu()
  shell.pages.refusePermissions()
  shell.pages.filter(url => PAGE_SOURCES.some(source => url.startsWith(source)))
  shell.online.filter(allows)

  const site = join(folder, 'site')
  const shipped = join(site, 'database/settlements.sqlite')
  const databases = placeDatabases(shipped, join(data, 'references'), databaseHash)
  const search = join(data, 'search')
  mkdirSync(search, { recursive: true })
  const searchIndex = join(search, `${databaseHash}.sqlite`)
  performance.mark('database')

  const token = randomUUID()
  const port = await services.startLocalData(site, databases, searchIndex, token)
  performance.mark('local data service')

  const gateway = openGateway(shell.online, allows, controllers)
  const updater = new Updater({
    root,
    version,
    key: readFileSync(join(folder, 'public-key.pem'), 'utf8'),
    feed,
    access,
    gateway,
    notify: state => broadcast(host.window, 'desktop:update-change', state),
    onError: error => log(`Update failed: ${error.message}`),
  })
  host.updater = updater
  // A release on offer is large: it is digested while the window opens.
  const offer = updater.restoreOffer()
  const handleSchemeRequest = schemeHandler({ access, gateway, port, token })
  shell.pages.handle(handleSchemeRequest)
  // A language in the address would undo the user's own choice. Without one the page is in Russian.
  const home = `${ORIGIN}/`
  // The first page made takes longest: it is made once while the window opens.
  handleSchemeRequest(new Request(home))
    .then(page => page.text())
    .catch(() => {})

  const window = await openProgramWindow(host)
  host.window = window
  performance.mark('window')
  if (isShown) window.onReadyToShow(() => window.show())
  // Whoever has gone on from there already has seen it.
  const isHome = await window.load(home)
  const [page] = window.frames()
  if (isHome && !(await page!.evaluate("document.querySelector('.qvr-header-actions') !== null"))) {
    throw new Error('New release interface failed to load')
  }
  performance.mark('home page')

  void watchDiskSpace(shell, data)
  void flushPageStorage(join(data, 'sessionData'))
  services.startIndexing(site, databases[0]!, searchIndex)
  void tellLauncher(shell, 'works')
  function recordHealth(): void {
    try {
      markHealthy(root, version)
    } catch (error) {
      log(`Launch record deferred: ${(error as Error).message}`)
    }
  }
  recordHealth()
  await offer
  await updater.cleanup().catch(error => log(`Old release cleanup deferred: ${error.message}`))
  log(`Ready ${version}`)
  console.log(`Marlox ${version} is ready`)
  shell.onSecondInstance(() => {
    window.restore()
    window.focus()
  })
  void updater.check()
  setInterval(() => {
    recordHealth()
    void updater.check()
  }, UPDATE_CHECKS).unref()
}
