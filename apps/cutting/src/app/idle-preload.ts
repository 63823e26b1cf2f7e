import { isDesktopPage } from '@marlox/product-shell/desktop-page'
import { prewarmOptimizerWorker } from '../optimiser/worker-slot.ts'
import { warmReport } from '../results/pdf/warm-report.ts'

const DELAY_MS = 350
const IDLE_TIMEOUT_MS = 5000
const FONTS_ID = 'cutting-fonts'
const OWN_FONTS = '/desktop-assets/fonts/fonts.css'
const FONT_QUERY =
  'family=Golos+Text:wght@400;450;500;550;600;650;700&family=IBM+Plex+Mono:wght@400;450;500&display=swap'

/** The web site may name a font service in the build setting `VITE_FONT_SERVICE`; the program never asks one. */
function linkFonts(): void {
  if (document.getElementById(FONTS_ID)) return
  const service = import.meta.env.VITE_FONT_SERVICE
  const href = service && !isDesktopPage() ? `${service}?${FONT_QUERY}` : OWN_FONTS
  document.head.append(
    Object.assign(document.createElement('link'), { id: FONTS_ID, rel: 'stylesheet', href }),
  )
}

/** Starts the workers and fetches the report's files while the page is idle. The returned function undoes that. */
export function idlePreload(): () => void {
  const undo: (() => void)[] = []
  function warmUp() {
    try {
      undo.push(prewarmOptimizerWorker())
    } catch {
      // The first calculation makes its own worker, and tells of a failure then.
    }
    linkFonts()
    undo.push(warmReport())
  }
  const timer = setTimeout(() => {
    if (!globalThis.requestIdleCallback) return warmUp()
    const idle = requestIdleCallback(warmUp, { timeout: IDLE_TIMEOUT_MS })
    undo.push(() => cancelIdleCallback(idle))
  }, DELAY_MS)
  return () => {
    clearTimeout(timer)
    for (const step of undo) step()
  }
}
