import { type ChildProcess, type SpawnOptions, spawn } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'

/** The project's folder, with a trailing slash. */
export const projectRoot = fileURLToPath(new URL('../', import.meta.url))

const running = new Set<ChildProcess>()

function stopRunning(): void {
  for (const child of running) child.kill()
}

/**
 * Runs a program to its end. When that fails, the program has said why, and this process ends as it did. To end this
 * process is to end the program.
 */
export function run(program: string, args: string[], options: SpawnOptions = {}): Promise<void> {
  return new Promise((resolve, reject) => {
    const child = spawn(program, args, { cwd: projectRoot, stdio: 'inherit', ...options })
    if (running.size === 0) process.on('SIGTERM', stopRunning)
    running.add(child)
    child.on('error', reject)
    child.on('exit', code => {
      running.delete(child)
      if (running.size === 0) process.off('SIGTERM', stopRunning)
      if (code === 0) resolve()
      else process.exit(code ?? 1)
    })
  })
}

/** Runs the command of an installed package under this Node: on Windows the command itself is no program. */
export function runPackage(name: string, args: string[], options?: SpawnOptions): Promise<void> {
  const folder = join(projectRoot, 'node_modules', name)
  const { bin } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'))
  const [script] = Object.values<string>(bin)
  return run(process.execPath, [join(folder, script!), ...args], options)
}
