import { appendFileSync, renameSync, statSync } from 'node:fs'
import { join } from 'node:path'

const FULL = 1_000_000

/** Writes the host's log in a folder. No failure of it ever reaches the work that called it. */
export function openLog(folder: string): (message: unknown) => void {
  const path = join(folder, 'desktop.log')
  return message => {
    try {
      const size = statSync(path, { throwIfNoEntry: false })?.size ?? 0
      if (size > FULL) renameSync(path, `${path}.previous`)
      appendFileSync(path, `${new Date().toISOString()} ${String(message).slice(0, 2000)}\n`)
    } catch {}
  }
}
