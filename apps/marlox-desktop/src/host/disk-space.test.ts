import { expect, test, vi } from 'vitest'

const disk = vi.hoisted(() => ({ freeMb: [] as number[] }))
vi.mock('node:fs', () => ({
  statfsSync: () => ({ blocks: 1, bavail: disk.freeMb.shift() ?? 0, bsize: 1_000_000 }),
}))
vi.mock('node:timers/promises', () => ({
  // The watch ends with the readings.
  setTimeout: async () => disk.freeMb.length || (await new Promise(() => {})),
}))

import type { Shell } from '../shell/shell.ts'
import { watchDiskSpace } from './disk-space.ts'

test('tells once each time the disk fills up', async () => {
  const told: number[] = []
  const shell: Partial<Shell> = { ask: async () => told.push(disk.freeMb.length) }
  disk.freeMb = [500, 19, 0, 19, 21, 19, 500, 10, 10]
  void watchDiskSpace(shell as Shell, '')
  await vi.waitUntil(() => disk.freeMb.length === 0)
  expect(told).toEqual([7, 1])
})
