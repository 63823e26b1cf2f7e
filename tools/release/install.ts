// Lays out an install root from the build: `install.ts <folder> [--shell <folder>] [--node <node.exe>]`.
import { join, resolve } from 'node:path'
import { parseArgs } from 'node:util'
import { EXECUTABLE } from '../../apps/marlox-desktop/src/updater/release-manifest.ts'
import { layOutInstallRoot } from './install-root.ts'

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: { shell: { type: 'string' }, node: { type: 'string' } },
})
const [folder] = positionals
if (!folder) throw new Error('Name the folder to install the program in')

const root = resolve(folder)
const version = await layOutInstallRoot(root, values)
console.log(`Installed ${version}: start it with ${join(root, EXECUTABLE)}`)
