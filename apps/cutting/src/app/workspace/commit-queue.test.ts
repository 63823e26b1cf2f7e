import { expect, test } from 'vitest'
import { CommitQueue } from './commit-queue.ts'

test('jobs run in order, past a failure; only a waiting edit of the same field gives way to the next', async () => {
  const queue = new CommitQueue()
  const ran: string[] = []
  const add = (name: string, field?: string) => queue.add(async () => void ran.push(name), field)
  const started = Promise.withResolvers<void>()
  const disk = Promise.withResolvers<void>()
  const first = queue.add(() => {
    started.resolve()
    return disk.promise
  }, 'buffer')
  await started.promise
  const replaced = add('10', 'buffer')
  void add('100', 'buffer')
  void add('add the rows')
  void add('add the rows')
  void add('1000', 'buffer')
  disk.reject(new Error('The disk is full.'))

  await expect(first).rejects.toThrow('The disk is full.')
  await replaced
  expect(ran[0]).toBe('100')
  await queue.settled()
  expect([ran, queue.pending]).toEqual([['100', 'add the rows', 'add the rows', '1000'], 0])
})
