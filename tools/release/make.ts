// Lays out the release tree in `dist/release-tree`, makes a release of it in `dist/release` and signs it.
import { readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { parseArgs } from 'node:util'
import { projectRoot } from '../project.ts'
import { makeRelease } from './release.ts'
import { layOutRelease } from './release-tree.ts'

const { values } = parseArgs({
  options: {
    shell: { type: 'string' },
    'stand-in': { type: 'boolean' },
    key: { type: 'string' },
    archive: { type: 'boolean' },
  },
})
const { shell, key, archive } = values
// A release without its window system is never made by leaving a word out: programs in the field would take it.
if (!shell && !values['stand-in'])
  throw new Error('Name the window system’s folder with --shell, or say --stand-in')
if (!key) throw new Error('Name the private key with --key')

const tree = join(projectRoot, 'dist/release-tree')
const output = join(projectRoot, 'dist/release')
rmSync(output, { recursive: true, force: true })
await layOutRelease(tree, shell)

const release = { tree, output, key: readFileSync(key, 'utf8'), format: archive ? 1 : 2 } as const
const { version, files } = await makeRelease(release)
console.log(`Signed release ${version} of ${Object.keys(files).length} files in dist/release`)
