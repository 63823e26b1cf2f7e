// Builds what is stale and opens the program.
import { join } from 'node:path'
import { build } from './build.ts'
import { ensureChromium, ensureDialogs } from './machine.ts'
import { projectRoot, run, runPackage } from './project.ts'

const app = join(projectRoot, 'dist/app')

await build()
if (process.platform === 'win32') {
  await runPackage('electron', [app])
} else {
  await ensureChromium()
  await ensureDialogs()
  await run(process.execPath, [join(app, 'main-chromium.js')])
}
