import { spawn, spawnSync } from 'node:child_process'
import { runnableExecutable } from '../updater/release-files.ts'

export interface RunningRelease {
  /** Its exit code. Fails when it can't be started at all. */
  exit: Promise<number>
  /** Ends it with every process that it has started. */
  end(): void
}

/** Runs the executable of an installed release. */
export function runRelease(root: string, version: string): RunningRelease {
  const release = spawn(runnableExecutable(root, version), { stdio: 'inherit' })
  return {
    exit: new Promise((resolve, reject) => {
      release.on('exit', code => resolve(code ?? 1))
      release.on('error', error => {
        // Windows refuses to end a process twice. That one has been started, and its exit is still to come.
        if (!release.pid) reject(error)
      })
    }),
    end() {
      const id = String(release.pid)
      if (process.platform === 'win32') spawnSync('taskkill', ['/f', '/t', '/pid', id], { windowsHide: true })
      else spawnSync('kill', ['-9', ...withDescendants(id)])
      // Where the system lacks these programs, what it has started ends by itself.
      release.kill('SIGKILL')
    },
  }
}

function withDescendants(id: string): string[] {
  const { stdout } = spawnSync('pgrep', ['-P', id], { encoding: 'utf8' })
  return [id, ...(stdout?.match(/\d+/g) ?? []).flatMap(withDescendants)]
}
