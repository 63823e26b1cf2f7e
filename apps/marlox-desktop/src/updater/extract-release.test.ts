import { mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { type Zippable, zipSync } from 'fflate'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { sha256 } from '../core.ts'
import { readTree } from '../testing/installation.ts'
import { extractRelease } from './extract-release.ts'
import type { ArchivedRelease } from './release-manifest.ts'

const first = Buffer.from('first')
const second = Buffer.from('second')
const contents = { 'a.txt': first, 'b/c.txt': second }
const manifest = {
  files: Object.fromEntries(
    Object.entries(contents).map(([path, bytes]) => [path, { sha256: sha256(bytes), bytes: bytes.length }]),
  ),
} as ArchivedRelease

let folder: string
beforeAll(() => {
  folder = mkdtempSync(join(tmpdir(), 'marlox-archive-'))
})
afterAll(() => rmSync(folder, { recursive: true }))

const extract = (entries: Zippable, name = 'target') =>
  extractRelease(Buffer.from(zipSync(entries)), join(folder, name), manifest)

test('an archive is unpacked once', async () => {
  const withFolder = { 'b/': Buffer.alloc(0), ...contents }
  await extract(withFolder, 'whole')
  expect(readTree(join(folder, 'whole'))).toEqual({ 'a.txt': 'first', 'b/c.txt': 'second' })
  await expect(extract(contents, 'whole')).rejects.toThrow('Release directory already exists')
})

const link = { os: 3, attrs: 0o120777 << 16 }

test.each<[string, Zippable, string]>([
  ['one entry more', { ...contents, 'd.txt': first }, 'Unexpected archive entry'],
  ['a link', { ...contents, 'a.txt': [first, link] }, 'Unexpected archive entry'],
  ['a file of another size', { ...contents, 'a.txt': second }, 'Unexpected archive entry'],
  ['one entry less', { 'a.txt': first }, 'Incomplete archive'],
  ['another content', { ...contents, 'b/c.txt': Buffer.from('SECOND') }, 'Archive checksum mismatch'],
  ['a way out', { ...contents, '../a.txt': first }, 'invalid relative path'],
])('an archive with %s leaves nothing behind', async (_, entries, message) => {
  await expect(extract(entries)).rejects.toThrow(message)
  expect(readdirSync(folder)).toEqual(['whole'])
})
