// Lays out the release tree for Windows in `dist/windows`, makes a release of it in `dist/release` and signs it.
import { cpSync, readFileSync, renameSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { parseArgs } from 'node:util'
import { projectRoot } from '../project.ts'
import { makeRelease } from './release.ts'

const { values } = parseArgs({
  options: { shell: { type: 'string' }, key: { type: 'string' }, archive: { type: 'boolean' } },
})
const { shell, key, archive } = values
if (!shell || !key)
  throw new Error('Name the window system’s folder with --shell and the private key with --key')

const tree = join(projectRoot, 'dist/windows')
const output = join(projectRoot, 'dist/release')
for (const folder of [tree, output]) rmSync(folder, { recursive: true, force: true })
cpSync(shell, tree, { recursive: true })
renameSync(join(tree, 'electron.exe'), join(tree, 'Marlox.exe'))
cpSync(join(projectRoot, 'dist/app'), join(tree, 'resources/app'), { recursive: true })
// It starts the program without its own window system, which is here.
rmSync(join(tree, 'resources/app/main-chromium.js'))

const release = { tree, output, key: readFileSync(key, 'utf8'), format: archive ? 1 : 2 } as const
const { version, files } = await makeRelease(release)
console.log(`Signed release ${version} of ${Object.keys(files).length} files in dist/release`)
