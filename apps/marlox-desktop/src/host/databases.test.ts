import { linkSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { sha256 } from '../core.ts'
import { placeDatabases } from './databases.ts'

let folder: string
let shipped: string
let references: string
const digest = sha256('settlements')
const name = `${digest}.sqlite`
const damaged = 'Локальная база справочника повреждена.'

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'marlox-databases-'))
  shipped = join(folder, 'settlements.sqlite')
  references = join(folder, 'references')
  writeFileSync(shipped, 'settlements')
})
afterEach(() => rmSync(folder, { recursive: true }))

test('serves the shipped database first, then the intact ones of earlier releases', () => {
  mkdirSync(references)
  const earlier = `${sha256('earlier')}.sqlite`
  writeFileSync(join(references, earlier), 'earlier')
  writeFileSync(join(references, `${sha256('cut')}.sqlite`), 'c')
  writeFileSync(join(references, `${sha256('upper').toUpperCase()}.sqlite`), 'upper')
  mkdirSync(join(references, `${sha256('folder')}.sqlite`))

  expect(placeDatabases(shipped, references, digest)).toEqual([
    join(references, name),
    join(references, earlier),
  ])
})

test.each([undefined, '', digest.toUpperCase(), digest.slice(1)])(
  'refuses the release identity %s',
  wrong => {
    expect(() => placeDatabases(shipped, references, wrong)).toThrow('Missing database release identity')
    expect(readdirSync(references)).toEqual([])
  },
)

test('replaces a damaged copy by the intact shipped file', () => {
  mkdirSync(references)
  writeFileSync(join(references, name), 'settl')
  placeDatabases(shipped, references, digest)
  expect(readFileSync(join(references, name), 'utf8')).toBe('settlements')
  expect(readdirSync(references)).toEqual([name])
})

test('refuses to start on a damaged copy when the shipped file is damaged or gone', () => {
  mkdirSync(references)
  writeFileSync(shipped, 'settl')
  linkSync(shipped, join(references, name))
  expect(() => placeDatabases(shipped, references, digest)).toThrow(damaged)
  rmSync(shipped)
  expect(() => placeDatabases(shipped, references, digest)).toThrow(damaged)
})
