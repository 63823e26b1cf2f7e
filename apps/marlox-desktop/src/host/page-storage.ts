import { open, readdir, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'

const CHECKS = 1_000

/** Where the web engine notes what pages store: that of the installed program, and that of its stand-in. */
const FOLDERS = ['Local Storage/leveldb', 'Default/Local Storage/leveldb']

/**
 * Has the disk take at once what pages store. The engine leaves that to the system, which may put it off for half a
 * minute, and a power cut would take all that was typed meanwhile.
 */
export async function flushPageStorage(sessionData: string): Promise<never> {
  const sizes = new Map<string, number>()
  for (;;) {
    await sleep(CHECKS, undefined, { ref: false })
    for (const folder of FOLDERS.map(name => join(sessionData, name))) {
      const files = await readdir(folder).catch(() => [])
      // Its other files the engine flushes itself.
      for (const name of files.filter(name => name.endsWith('.log'))) {
        // The engine may have removed it meanwhile, for all of it is in another file.
        await flushGrown(join(folder, name), sizes).catch(() => {})
      }
    }
  }
}

async function flushGrown(path: string, sizes: Map<string, number>): Promise<void> {
  const { size } = await stat(path)
  if (size === sizes.get(path)) return
  const file = await open(path, 'r+')
  try {
    await file.datasync()
    sizes.set(path, size)
  } finally {
    await file.close()
  }
}
