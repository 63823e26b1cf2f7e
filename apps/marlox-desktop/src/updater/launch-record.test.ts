import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { activate, markHealthy } from './launch-record.ts'

let root: string
beforeAll(() => {
  root = mkdtempSync(join(tmpdir(), 'marlox-record-'))
})
afterAll(() => rmSync(root, { recursive: true }))

const record = () => readFileSync(join(root, 'current.ini'), 'utf8')

test('only the release that the launcher started can say that it works', () => {
  markHealthy(root, '0.2.1')
  activate(root, '0.2.1', '0.1.0')
  const pending = '[release]\ncurrent=0.2.1\nprevious=0.1.0\npending=1\n'
  expect(record()).toBe(pending)
  markHealthy(root, '0.1.0')
  expect(record()).toBe(pending)
  for (const text of [pending, pending.replaceAll('\n', '\r\n')]) {
    writeFileSync(join(root, 'current.ini'), text)
    markHealthy(root, '0.2.1')
    expect(record()).toBe(text.replace('pending=1', 'pending=0'))
  }
  expect(() => activate(root, '0.3', '0.2.1')).toThrow('Invalid version')
})
