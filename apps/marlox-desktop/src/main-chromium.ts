// Starts the program where its own window system can't run, with this module's folder as the host's folder:
// `node main-chromium.js`. It needs the package `playwright-core` and a Chromium on the machine.
// README.md describes its settings. A parent that forked this process hears when each step of the start was done.
import { enableCompileCache } from 'node:module'
import { startHost } from './host/start-host.ts'
import { chromiumShell } from './shell/chromium.ts'
import { desktopDialogs, ensureUnicodeLocale, hasDisplay, scriptedDialogs } from './shell/dialogs.ts'

const {
  MARLOX_CHROMIUM_SWITCHES,
  MARLOX_DESKTOP_TEST_ROOT,
  MARLOX_TEST_ANSWERS = '[]',
  MARLOX_TEST_PORTAL,
} = process.env

// The browser's driver is so large that compiling it takes a good part of the start.
enableCompileCache()

ensureUnicodeLocale()

const noDisplay = !hasDisplay()
if (noDisplay && !MARLOX_DESKTOP_TEST_ROOT)
  console.log('There is no display: the program runs with its window hidden')
const hidden = noDisplay || Boolean(MARLOX_DESKTOP_TEST_ROOT)

await startHost(
  chromiumShell({
    hidden,
    dialogs: hidden ? scriptedDialogs(JSON.parse(MARLOX_TEST_ANSWERS)) : desktopDialogs,
    switches: MARLOX_CHROMIUM_SWITCHES?.split(' ') ?? [],
    reroute: url => (MARLOX_TEST_PORTAL ? url.replace(/^https:\/\/[^/]+/, MARLOX_TEST_PORTAL) : url),
  }),
  import.meta.dirname,
)

const steps = performance.getEntriesByType('mark')
process.send?.(steps.map(({ name, startTime }) => ({ name, at: performance.timeOrigin + startTime })))
