// Runs a command of `tools/` under the project's own Node, after installing the packages that are missing.
// It must itself run under any Node from 20 on, from a fresh clone.
import { spawn, spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { copyFileSync, existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { fileURLToPath } from 'node:url'

const root = fileURLToPath(new URL('..', import.meta.url))
const [command, ...rest] = process.argv.slice(2)
const shell = process.ppid

function run(start, program, args, cwd = root) {
  const bin = join(root, 'node_modules/.bin')
  const env = { ...process.env, PATH: `${bin}${delimiter}${process.env.PATH}` }
  return start(program, args, { cwd, env, stdio: 'inherit', shell: process.platform === 'win32' })
}

/** npm takes away the folder in which the project's Node came once the list of packages changes, but not this copy. */
function keepLicenseOfNode() {
  const node = join(root, 'node_modules/node')
  const arrivals = join(node, 'node_modules')
  for (const name of existsSync(arrivals) ? readdirSync(arrivals) : []) {
    const license = join(arrivals, name, 'LICENSE')
    if (existsSync(license)) copyFileSync(license, join(node, 'LICENSE'))
  }
}

function install(folder, user) {
  const stamp = join(folder, 'node_modules/.installed')
  const lock = createHash('sha256')
    .update(readFileSync(join(folder, 'package-lock.json')))
    .digest('hex')
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === lock) return
  console.log(`Installing the packages that ${user} needs`)
  keepLicenseOfNode()
  // Packages that are there already stay usable while a changed list is brought up to date.
  const action = existsSync(join(folder, 'node_modules')) ? 'install' : 'ci'
  const { status } = run(
    spawnSync,
    'npm',
    [action, '--include=dev', '--no-audit', '--no-fund', '--loglevel=error'],
    folder,
  )
  if (status !== 0) process.exit(status ?? 1)
  keepLicenseOfNode()
  writeFileSync(stamp, lock)
}

install(root, 'the project')
if (command === 'web' || command === 'test') install(join(root, 'web'), 'the web site')

// Not by its full path, whose blanks the shell of Windows would take for ends of words.
const child = run(spawn, 'node', [`tools/${command}.ts`, ...rest])
const stop = () => child.kill()
process.on('SIGTERM', stop)
child.on('exit', status => process.exit(status ?? 1))
// When npm is told to end, it ends only the shell between itself and this process.
if (process.env.npm_lifecycle_event) {
  const watch = setInterval(() => {
    if (process.ppid === shell) return
    clearInterval(watch)
    stop()
  }, 500)
}
