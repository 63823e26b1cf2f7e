// A pattern of the linter that matches nothing fails silently, so each is tried on a small project of its own.
import { spawnSync } from 'node:child_process'
import { cpSync, mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { projectRoot } from '@marlox/testing'
import { afterAll, beforeAll, expect, test } from 'vitest'

/**
 * Only these folders exist in the small project. Rows below that point into the portal, tools,
 * tests or web name files that are never written, so they are judged by the import path alone.
 */
const FOLDERS = ['apps/one', 'apps/two', 'packages/ui', 'packages/pdf', 'packages/a-core', 'packages/b-core']

/**
 * A row without a third entry must pass the linter, and one with it must be refused by exactly
 * that rule. The testing package is not among the folders, so no package.json declares it, which
 * is what its row relies on.
 */
const IMPORTS: [folder: string, imported: string, refusedBy?: string][] = [
  ['apps/one/src', '@marlox/ui'],
  ['apps/one/src/input', '../tools/select.ts'],
  ['apps/one/src', '../../two/src/index.ts', 'noRestrictedImports'],
  ['apps/one/src', '../../portal/content/texts.ts', 'noRestrictedImports'],
  ['apps/one/src/testing', '@marlox/two/src/index.ts', 'noRestrictedImports'],
  ['apps/one/src', '../../../packages/ui/src/index.ts', 'noRestrictedImports'],
  ['apps/one/src', '../../../tools/project.ts', 'noRestrictedImports'],
  ['apps/one/src', '@marlox/testing', 'noUndeclaredDependencies'],
  ['packages/pdf/src', '../../../apps/one/vite.config.ts', 'noRestrictedImports'],
  ['packages/pdf/src', '../../../tests/testing/processes.ts', 'noRestrictedImports'],
  ['packages/ui/src', '@marlox/pdf/writer', 'noRestrictedImports'],
  ['packages/ui/src', '../../a-core/src/index.ts', 'noRestrictedImports'],
  ['packages/a-core/src', '@marlox/b-core'],
  ['packages/a-core/src', '@marlox/pdf/writer'],
  ['packages/a-core/src', '@marlox/pdf/rasteriser', 'noRestrictedImports'],
  ['packages/a-core/src', '@marlox/ui', 'noRestrictedImports'],
  ['packages/a-core/src', 'react-dom/client', 'noRestrictedImports'],
  ['packages/a-core/src', 'node:fs/promises', 'noNodejsModules'],
  ['packages/a-core/src', '../../../web/host.ts', 'noRestrictedImports'],
]

/**
 * The first circle consists of type imports within one app, the second runs across two packages
 * through their names.
 */
const CIRCLES = {
  'apps/one/src/hen.ts': "import type { Egg } from './egg.ts'\nexport type Hen = Egg[]",
  'apps/one/src/egg.ts': "import type { Hen } from './hen.ts'\nexport type Egg = { hen: Hen }",
  'packages/a-core/src/circle.ts': "import '@marlox/b-core/circle'",
  'packages/b-core/src/circle.ts': "import '@marlox/a-core/circle'",
}

let root: string
let report: string[]

function write(file: string, text: string): void {
  mkdirSync(dirname(join(root, file)), { recursive: true })
  writeFileSync(join(root, file), text)
}

const importer = (folder: string, imported: string) => `${folder}/${imported.replace(/\W/g, '-')}.ts`
const packageName = (folder: string) => folder.replace(/^\w+/, '@marlox')

/**
 * Picks the report lines about one file and takes the last part of the rule's path, so
 * title=lint/style/noRestrictedImports, gives noRestrictedImports. The comma after the file name
 * makes sure that the name ends there.
 */
function refusals(file: string): string[] {
  return report.filter(line => line.includes(`${file},`)).map(line => /title=[\w/]*?(\w+),/.exec(line)![1]!)
}

beforeAll(() => {
  root = mkdtempSync(join(tmpdir(), 'marlox-imports-'))
  cpSync(join(projectRoot, 'biome.json'), join(root, 'biome.json'))
  write('.gitignore', 'node_modules')
  mkdirSync(join(root, 'node_modules/@marlox'), { recursive: true })
  // Every folder lists every other: to name a package must not be enough to import it.
  const dependencies = Object.fromEntries([...FOLDERS.map(packageName), 'react-dom'].map(name => [name, '*']))
  for (const folder of FOLDERS) {
    const name = packageName(folder)
    const exports = { './circle': './src/circle.ts' }
    write(`${folder}/package.json`, JSON.stringify({ name, type: 'module', exports, dependencies }))
    // On Windows a junction needs no special rights, as a symbolic link may; elsewhere the type is
    // ignored.
    symlinkSync(join(root, folder), join(root, 'node_modules', name), 'junction')
  }
  for (const [folder, imported] of IMPORTS) write(importer(folder, imported), `import '${imported}'`)
  for (const [file, text] of Object.entries(CIRCLES)) write(file, text)
  const linter = join(projectRoot, 'node_modules/@biomejs/biome/bin/biome')
  // One run judges all the files. The refused imports are expected findings, so the exit status is
  // not looked at.
  const { stdout } = spawnSync(process.execPath, [linter, 'lint', '--reporter=github'], { cwd: root })
  report = String(stdout).split('\n')
})
afterAll(() => rmSync(root, { recursive: true }))

test.each(IMPORTS)('the linter judges an import into %s of %s', (folder, imported, refusedBy) => {
  // The whole list is compared, so a finding of a second rule fails the row too.
  expect(refusals(importer(folder, imported))).toEqual(refusedBy ? [refusedBy] : [])
})

test.each(Object.keys(CIRCLES))('the linter finds the circle through %s', file => {
  expect(refusals(file)).toEqual(['noImportCycles'])
})
