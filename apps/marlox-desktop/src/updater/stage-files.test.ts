import { mkdirSync, readFileSync, rmSync, symlinkSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

vi.hoisted(() => {
  process.env.MARLOX_PORTAL_HOST = 'portal.test'
})

import { Installation, readTree, releaseTree, writeTree } from '../testing/installation.ts'
import type { ObjectRelease } from './release-manifest.ts'
import { stageFiles } from './stage-files.ts'

let program: Installation
let manifest: ObjectRelease
beforeEach(async () => {
  program = new Installation()
  manifest = (await program.publish('0.3.0')) as ObjectRelease
})
afterEach(() => program.remove())

const place = (path: string) => join(program.root, path)
const stage = (progress?: (files: number) => void) =>
  stageFiles({
    root: program.root,
    version: '0.2.0',
    manifest,
    gateway: async url => program.answer(url),
    permitted: () => true,
    progress,
  })

test('what lies about in the staging folder is replaced or removed', async () => {
  const staging = place('versions/0.3.0.staging')
  writeTree(staging, {
    'Marlox.exe': 'Window system',
    'resources/app/main.js': 'host 0.3.0',
    'old/stray.js': '',
  })
  const steps: number[] = []
  expect(await stage(files => steps.push(files))).toBe(place('versions/0.3.0'))
  expect(readTree(place('versions/0.3.0'))).toEqual(releaseTree('0.3.0'))
  expect(readFileSync(place('versions/0.2.0/Marlox.exe'), 'utf8')).toBe('window system')
  expect(steps).toEqual([1, 2, 3, 4, 5, 6, 7, 8])
})

test.each([
  ['versions/0.3.0.staging', 'Unsafe staging directory'],
  ['versions/0.3.0.staging/resources', 'Unsafe staging link'],
  ['user-data/updates/objects', 'Unsafe update directory'],
  ['versions', 'Unsafe update directory'],
])('a link at %s is not followed', async (path, message) => {
  const elsewhere = join(program.folder, 'elsewhere')
  mkdirSync(elsewhere)
  mkdirSync(join(place(path), '..'), { recursive: true })
  rmSync(place(path), { recursive: true, force: true })
  symlinkSync(elsewhere, place(path))
  await expect(stage()).rejects.toThrow(message)
  expect(readTree(elsewhere)).toEqual({})
})

test('links among the cached objects are not written through', async () => {
  const { compressedSha256, sha256 } = manifest.files['resources/app/main.js']!
  const cache = place('user-data/updates/objects')
  writeTree(program.folder, { victim: 'mine' })
  for (const [name, message] of [
    [`${compressedSha256}.gz.partial`, 'Unsafe partial object'],
    [`${sha256}.expanded.partial`, 'Unsafe expanded temporary'],
  ] as const) {
    mkdirSync(cache, { recursive: true })
    symlinkSync(join(program.folder, 'victim'), join(cache, name))
    await expect(stage()).rejects.toThrow(message)
    rmSync(join(cache, name))
  }
  expect(readFileSync(join(program.folder, 'victim'), 'utf8')).toBe('mine')
})

test('a folder in the place of a file stays', async () => {
  mkdirSync(place('versions/0.3.0.staging/Marlox.exe'), { recursive: true })
  await expect(stage()).rejects.toThrow('Unexpected staging directory')
})
