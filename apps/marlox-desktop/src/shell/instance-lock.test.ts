import { randomUUID } from 'node:crypto'
import { expect, test } from 'vitest'
import { lockInstance } from './instance-lock.ts'

test('of two starts at the same moment one runs, hears of the next, and makes way for its successor', async () => {
  const folder = randomUUID()
  const { promise: heard, resolve: hear } = Promise.withResolvers<void>()
  const locks = await Promise.all([lockInstance(folder, hear), lockInstance(folder, hear)])
  const [lock, ...others] = locks.filter(Boolean)
  expect(others).toEqual([])

  expect(await lockInstance(folder, () => {})).toBeUndefined()
  await heard

  lock!.close()
  const successor = await lockInstance(folder, () => {})
  expect(successor).toBeDefined()
  successor!.close()
})
