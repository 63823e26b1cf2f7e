import { appendFileSync, mkdirSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'

/** What the log held each time when the disk had to take it. */
const flushed = vi.hoisted(() => [] as string[])
vi.mock('node:fs/promises', async importOriginal => {
  const files = await importOriginal<typeof import('node:fs/promises')>()
  return {
    ...files,
    async open(path: string, flags: string) {
      const file = await files.open(path, flags)
      const { datasync } = file
      file.datasync = async () => {
        flushed.push(readFileSync(path, 'utf8'))
        await datasync.call(file)
      }
      return file
    },
  }
})

import { flushPageStorage } from './page-storage.ts'

test('the disk takes what pages store soon after each write, and only then', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'marlox-storage-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  void flushPageStorage(folder)
  const storage = join(folder, 'Local Storage/leveldb')
  mkdirSync(storage, { recursive: true })
  const expected: string[] = []
  for (const [log, typed, content] of [
    ['000003.log', 'first', 'first'],
    ['000003.log', ', second', 'first, second'],
    ['000005.log', 'third', 'third'],
  ] as const) {
    appendFileSync(join(storage, log), typed)
    expected.push(content)
    await expect.poll(() => flushed, { timeout: 20_000 }).toEqual(expected)
  }
})
