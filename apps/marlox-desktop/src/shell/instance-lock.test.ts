import { randomUUID } from 'node:crypto'
import { expect, test } from 'vitest'
import { callHolder, lockInstance } from './instance-lock.ts'

test('of two starts at the same moment one runs, hears the next and what it is told, and makes way for its successor', async () => {
  const folder = randomUUID()
  const heard: string[] = []
  const hear = (word: string) => void heard.push(word)
  const locks = await Promise.all([lockInstance(folder, hear), lockInstance(folder, hear)])
  const [lock, ...others] = locks.filter(Boolean)
  expect(others).toEqual([])

  expect(await lockInstance(folder, () => {})).toBeUndefined()
  expect(await callHolder(folder, 'word')).toBe(true)
  expect(heard.filter(Boolean)).toEqual(['word'])
  expect(heard.length).toBeGreaterThan(1)

  lock!.close()
  expect(await callHolder(folder, 'word')).toBe(false)
  const successor = await lockInstance(folder, () => {})
  expect(successor).toBeDefined()
  successor!.close()
})
