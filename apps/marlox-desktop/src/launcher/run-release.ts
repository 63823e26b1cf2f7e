import { spawn, spawnSync } from 'node:child_process'
import { constants } from 'node:os'
import { runnableExecutable } from '../updater/release-files.ts'

/** The milliseconds that a release has to store the user's work before it is killed. */
const GRACE = 10_000

export interface RunningRelease {
  /** Its exit code, or 128 and the number of the signal that ended it. Fails when it can't be started at all. */
  exit: Promise<number>
  /** Ends it with every process that it has started. */
  end(): void
}

/** Runs the executable of an installed release. */
export function runRelease(root: string, version: string): RunningRelease {
  const release = spawn(runnableExecutable(root, version), { stdio: 'inherit' })
  const id = String(release.pid)
  let killing: NodeJS.Timeout | undefined
  return {
    exit: new Promise((resolve, reject) => {
      release.on('exit', (code, signal) => {
        clearTimeout(killing)
        resolve(code ?? 128 + constants.signals[signal!])
      })
      release.on('error', error => {
        // Windows refuses to end a process twice. That one has been started, and its exit is still to come.
        if (!release.pid) reject(error)
      })
    }),
    end() {
      if (process.platform === 'win32') spawnSync('taskkill', ['/pid', id], { windowsHide: true })
      else release.kill()
      killing = setTimeout(() => {
        if (process.platform === 'win32') {
          spawnSync('taskkill', ['/f', '/t', '/pid', id], { windowsHide: true })
        } else spawnSync('kill', ['-9', ...withDescendants(id)])
        // Where the system lacks these programs, what it has started ends by itself.
        release.kill('SIGKILL')
      }, GRACE)
    },
  }
}

function withDescendants(id: string): string[] {
  const { stdout } = spawnSync('pgrep', ['-P', id], { encoding: 'utf8' })
  return [id, ...(stdout?.match(/\d+/g) ?? []).flatMap(withDescendants)]
}
