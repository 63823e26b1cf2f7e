export { accessibilityFaults } from './accessibility.ts'
export {
  type BuiltPage,
  launchBrowser,
  launchProfile,
  openServedPage,
  type ServedPage,
  serveBuiltPage,
} from './browser.ts'
export { STEP_LIMIT_MS } from './limits.ts'
export { projectRoot } from './page-builds.ts'
export { climateOf, settlement } from './settlements.ts'
export { stopClock } from './stop-clock.ts'
export { openToolPage, type ToolPage } from './tool-page.ts'
