// Runs a command of `tools/` under the project's own Node, after installing the packages that are missing.
// It must itself run under any Node from 20 on, from a fresh clone.
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { fileURLToPath } from 'node:url'

const root = fileURLToPath(new URL('..', import.meta.url))
const [command, ...rest] = process.argv.slice(2)
const stamp = join(root, 'node_modules/.installed')
const lock = createHash('sha256')
  .update(readFileSync(join(root, 'package-lock.json')))
  .digest('hex')

function run(program, args) {
  const bin = join(root, 'node_modules/.bin')
  const env = { ...process.env, PATH: `${bin}${delimiter}${process.env.PATH}` }
  return spawnSync(program, args, { cwd: root, env, stdio: 'inherit', shell: process.platform === 'win32' })
}

if (!existsSync(stamp) || readFileSync(stamp, 'utf8') !== lock) {
  console.log('Installing the packages that the project needs')
  // Packages that are there already stay usable while a changed list is brought up to date.
  const action = existsSync(join(root, 'node_modules')) ? 'install' : 'ci'
  const { status } = run('npm', [action, '--include=dev', '--no-audit', '--no-fund', '--loglevel=error'])
  if (status !== 0) process.exit(status ?? 1)
  writeFileSync(stamp, lock)
}

// Not by its full path, whose blanks the shell of Windows would take for ends of words.
const { status, signal } = run('node', [`tools/${command}.ts`, ...rest])
process.exit(status ?? (signal ? 1 : 0))
