/*
 * Runs the log on a real temporary folder to check the form of its entries, the change to a new
 * file and its silence on failure.
 */
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { openLog } from './log.ts'

test('the log takes cut entries with their time, and starts anew when it is full', () => {
  const folder = mkdtempSync(join(tmpdir(), 'marlox-log-'))
  const path = join(folder, 'desktop.log')
  const log = openLog(folder)
  log(Buffer.from('Готово'))
  log('a'.repeat(5_000))
  const [first, second, rest] = readFileSync(path, 'utf8').split('\n')
  expect(first).toMatch(/^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}Z Готово$/)
  // The time takes 24 characters and the space after it one.
  expect(second).toHaveLength(25 + 2_000)
  expect(rest).toBe('')

  // Exactly 1,000,000 bytes is not yet over the limit, so one more entry goes into this file.
  writeFileSync(path, 'b'.repeat(1_000_000))
  log('fits')
  expect(existsSync(`${path}.previous`)).toBe(false)
  log('does not')
  expect(readFileSync(`${path}.previous`, 'utf8')).toMatch(/^b+.* fits\n$/)
  expect(readFileSync(path, 'utf8')).toMatch(/^\S+ does not\n$/)

  rmSync(folder, { recursive: true })
  expect(() => log('nowhere to write')).not.toThrow()
})
