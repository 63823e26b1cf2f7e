import { execFileSync } from 'node:child_process'
import { chmodSync, mkdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { join } from 'node:path'
import { bundleModule } from '../build/bundle.ts'
import { makeIfStale } from '../build/stale.ts'
import { projectRoot } from '../project.ts'

const FOLDER = 'dist/executables'
const INJECTOR = createRequire(import.meta.url).resolve('postject/dist/cli.js')

/** Node's own names for the script in a single executable, and for the mark that says there is one. */
const SCRIPT = ['NODE_SEA_BLOB', '--sentinel-fuse', 'NODE_SEA_FUSE_fce680ab2cc467b6e072b8b5df1996b2'] as const

/**
 * Makes a single executable of an entry of the host and gives its place. `node` is the Node that it is made of: of this
 * project's version, for the system that it is to run on.
 */
export async function buildExecutable(
  entry: 'launcher' | 'stand-in',
  node = process.execPath,
): Promise<string> {
  const output = `${FOLDER}/${entry}.exe`
  const executable = join(projectRoot, output)
  await makeIfStale({
    name: `executable of the ${entry}`,
    inputs: ['apps/marlox-desktop', 'tools/release/executable.ts'],
    settings: `${node} ${statSync(node).size}`,
    output,
    async make() {
      const cwd = join(projectRoot, FOLDER)
      const runNode = (...args: string[]) => execFileSync(process.execPath, args, { cwd, stdio: 'pipe' })
      mkdirSync(cwd, { recursive: true })
      await bundleModule(`apps/marlox-desktop/src/${entry}.ts`, FOLDER, [], 'cjs')
      const blob = `${entry}.blob`
      const configuration = { main: `${entry}.cjs`, output: blob, disableExperimentalSEAWarning: true }
      writeFileSync(join(cwd, `${entry}.json`), JSON.stringify(configuration))
      runNode('--experimental-sea-config', `${entry}.json`)
      writeFileSync(executable, withoutConsole(readFileSync(node)))
      chmodSync(executable, 0o755)
      const [name, ...mark] = SCRIPT
      runNode(INJECTOR, executable, name, blob, ...mark)
    },
  })
  return executable
}

export function isForWindows(executable: Buffer): boolean {
  return executable.toString('latin1', 0, 2) === 'MZ'
}

/** Windows opens a console beside Node, unless the field Subsystem of its PE header says that it has windows. */
function withoutConsole(executable: Buffer): Buffer {
  if (isForWindows(executable)) executable.writeUInt16LE(2, executable.readUInt32LE(0x3c) + 0x5c)
  return executable
}
