import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { AccessStore, atomicWrite, inside, newer, readJson } from './core.ts'

const renameSync = vi.hoisted(() => vi.fn())
vi.mock('node:fs', async importOriginal => {
  const fs = await importOriginal<typeof import('node:fs')>()
  return { ...fs, renameSync: renameSync.mockImplementation(fs.renameSync) }
})

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'marlox-core-'))
})
afterEach(() => rmSync(folder, { recursive: true }))

test('a relative path stays under its root', () => {
  expect(inside(folder, 'assets/index.html')).toBe(join(folder, 'assets', 'index.html'))
  expect(inside(folder, 'a/..data')).toBe(join(folder, 'a', '..data'))
  for (const path of ['', '/a', 'a\\b', 'c:x', 'a\0', 'a//b', 'a/', '.', './a', '..', 'a/../b', undefined]) {
    expect(() => inside(folder, path), String(path)).toThrow('Invalid relative path')
  }
  expect(() => inside(folder, '..data')).toThrow('Path escapes application')
})

test.each([
  ['1.2.3', '1.2.3', false],
  ['1.10.0', '1.9.9', true],
  ['0.10.0', '0.9.9', true],
  ['2.0.0', '10.0.0', false],
  ['1.2.4', '1.2.3', true],
  ['1.2.9', '1.3.0', false],
])('version %s is newer than %s: %s', (candidate, current, expected) => {
  expect(newer(candidate, current)).toBe(expected)
})

test('a written file replaces the old one and belongs to its owner alone', () => {
  const path = join(folder, 'state.json')
  atomicWrite(path, '{"at":1}')
  atomicWrite(path, '{"at":2}')
  expect(readJson(path, null)).toEqual({ at: 2 })
  expect(existsSync(`${path}.new`)).toBe(false)
  if (process.platform !== 'win32') expect(statSync(path).mode & 0o777).toBe(0o600)
})

test('a file that another program has open is replaced once that is over', () => {
  const path = join(folder, 'state.json')
  for (const code of ['EPERM', 'EACCES', 'EBUSY']) {
    renameSync.mockImplementationOnce(() => {
      throw Object.assign(new Error(code), { code })
    })
  }
  atomicWrite(path, '{"at":3}')
  expect(readJson(path, null)).toEqual({ at: 3 })
  mkdirSync(join(folder, 'folder'))
  expect(() => atomicWrite(join(folder, 'folder'), '')).toThrow('EISDIR')
})

describe('internet permissions', () => {
  const both = { ai: true, updatesStatistics: true }
  const none = { ai: false, updatesStatistics: false }

  test('are on in a new installation and stored at once', () => {
    const store = new AccessStore(join(folder, 'user-data'))
    expect(store.value).toEqual(both)
    expect(readFileSync(store.path, 'utf8')).toBe('{"ai":true,"updatesStatistics":true}')
  })

  test.each([
    ['not json', none],
    ['null', none],
    ['[]', none],
    ['{"ai":"true","updatesStatistics":true}', none],
    ['{"updatesStatistics":true}', none],
    ['{"ai":false,"updatesStatistics":true,"more":1}', { ai: false, updatesStatistics: true }],
  ])('are read from %s', (text, expected) => {
    const path = join(folder, 'access.json')
    writeFileSync(path, text)
    expect(new AccessStore(folder).value).toEqual(expected)
    expect(readFileSync(path, 'utf8')).toBe(text)
  })

  test('change only to a valid value that could be written', () => {
    const store = new AccessStore(folder)
    const heard: unknown[] = []
    store.listeners.add(value => heard.push(value))
    expect(() => store.set({ ai: true, updatesStatistics: 'true' })).toThrow('Invalid access settings')
    expect(() => store.set(undefined)).toThrow('Invalid access settings')
    expect(heard).toEqual([])

    expect(store.set({ ...none, more: 1 })).toEqual(none)
    store.set(none)
    expect(heard).toEqual([none, none])
    expect(new AccessStore(folder).value).toEqual(none)

    rmSync(folder, { recursive: true })
    expect(() => store.set(both)).toThrow('ENOENT')
    expect(store.value).toEqual(none)
    writeFileSync(folder, '')
  })
})
