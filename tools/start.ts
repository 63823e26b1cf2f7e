// Builds what is stale and opens the program.
import { join } from 'node:path'
import { build } from './build.ts'
import { ensureChromium } from './machine.ts'
import { projectRoot, run } from './project.ts'

await ensureChromium()
await build()
await run('node', [join(projectRoot, 'dist/app/main-chromium.js')])
