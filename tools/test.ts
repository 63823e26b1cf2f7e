// Every check of the project: format and lint, types, the build, and the tests.
import { globSync } from 'node:fs'
import { dirname } from 'node:path'
import { buildWebSite } from './build/web-site.ts'
import { ensureChromium } from './machine.ts'
import { projectRoot, runPackage } from './project.ts'

// Colours belong to a terminal, not into a log.
const inColour = process.stdout.isTTY

console.log('Checking format and lint')
await runPackage('@biomejs/biome', [
  'ci',
  '--error-on-warnings',
  `--colors=${inColour ? 'force' : 'off'}`,
  '.',
])

console.log('Checking types')
const projects = globSync('{apps/*,packages/*,tools,tests,web}/tsconfig.json', { cwd: projectRoot })
await Promise.all(projects.map(project => runPackage('typescript', ['-p', dirname(project)])))

await ensureChromium()
await buildWebSite()

await runPackage('vitest', ['run', inColour ? '--color' : '--no-color', ...process.argv.slice(2)])
