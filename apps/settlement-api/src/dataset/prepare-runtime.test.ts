/*
 * Exercises the assembly of the runtime dataset, its copying into builds and its frozen
 * verification, on a small release in a temporary folder. Before each test a fresh root receives
 * an imported database, a reference folder and documents, and tools() then loads the module under
 * test with its paths pointing there. That module remembers its result, so a second tools() call
 * behaves like a new process over the files which the first one left. The frozen test depends on
 * this, while the others keep to one loaded module.
 */
import {
  appendFileSync,
  cpSync,
  linkSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  writeFileSync,
} from 'node:fs'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { referenceVersion, temporaryFolder, writeRelease } from '../testing/small-release.ts'
import { importDataset } from './import.ts'

let root: string

/** The tools as a new process has them, with all that they make under `root`. */
function tools() {
  // The module computes its inventory path and remembers its dataset when loaded, so a cached copy
  // would still point at the root of an earlier test. doMock is not hoisted, which lets its
  // factories read the current root, but the import must then come after both mocks.
  vi.resetModules()
  vi.doMock('./runtime-paths.ts', async load => ({
    ...(await load<object>()),
    sourceDatabase: join(root, 'settlements.sqlite'),
    importReport: join(root, 'settlements.sqlite.json'),
    referenceData: join(root, 'reference'),
    referenceDocuments: join(root, 'documents'),
    runtimeRoot: join(root, 'runtime'),
    runtimeDatabase: join(root, 'runtime/settlements.sqlite'),
    runtimeReference: join(root, 'runtime/reference'),
  }))
  vi.doMock('@marlox/reference-assets', () => ({
    // Writes two files but reports just the map, because assemble adds rendering.json to the list
    // itself.
    optimizeMaps(target: string) {
      mkdirSync(target, { recursive: true })
      for (const file of ['rendering.json', 'map-snow.kvz']) writeFileSync(join(target, file), file)
      return { files: [{ file: 'map-snow.kvz' }], fingerprint: 'maps' }
    },
  }))
  return import('./prepare-runtime.ts')
}

const quietly = () => {}
const manifestFile = () => join(root, 'reference/manifest.json')

beforeEach(async () => {
  root = temporaryFolder()
  const release = writeRelease()
  const manifest = readFileSync(join(release, 'manifest.json'))
  // The import leaves its report beside the database as settlements.sqlite.json, which is where
  // the mocked importReport points.
  await importDataset(release, join(root, 'settlements.sqlite'), quietly)

  const reference = join(root, 'reference')
  cpSync(join(release, referenceVersion), join(reference, referenceVersion), { recursive: true })
  mkdirSync(join(root, 'documents/drafts'), { recursive: true })
  // Both manifests repeat the release's own bytes, so they agree with what the import stored in
  // the database. The text file and the PDF in drafts are there to be left out: one by its
  // extension, the other because only the top level is listed.
  for (const [file, text] of [
    ['reference/manifest.json', manifest],
    ['reference/audit.json', '{}'],
    [`reference/${referenceVersion}/manifest.json`, manifest],
    ['documents/index.json', '{"sp20":"documents/sp20.pdf#page=94"}'],
    ['documents/sp20.pdf', '%PDF-'],
    ['documents/notes.txt', 'notes'],
    ['documents/drafts/sp22.pdf', '%PDF-'],
  ] as const) {
    writeFileSync(join(root, file), text)
  }
})

afterEach(() => {
  // A frozen flag left set would send the next test to an inventory that its new root does not
  // have.
  vi.unstubAllEnvs()
})

test('the dataset is assembled once, and builds get the listed files and nothing else', async () => {
  const { prepareRuntime, copyRuntimeDatabase, copyRuntimeReference } = await tools()
  // A map from a supposed earlier assembly, lying in the very folder that the maps are written to.
  // It is absent from the inventory, so it must not reach a build.
  const stale = join(root, 'runtime/reference/data', referenceVersion, 'maps-v2')
  mkdirSync(stale, { recursive: true })
  writeFileSync(join(stale, 'map-old.kvz'), 'old')
  // The second call starts before the first has settled, so the same object in both results shows
  // that they shared one assembly.
  const [first, second] = await Promise.all([prepareRuntime(quietly), prepareRuntime(quietly)])
  expect(second).toBe(first)
  const data = `reference/data/${referenceVersion}`
  expect(first.dataset.files.map(({ file }) => file)).toEqual([
    'settlements.sqlite',
    'reference/data/manifest.json',
    'reference/data/audit.json',
    `${data}/manifest.json`,
    `${data}/normative-profiles.json`,
    `${data}/maps-v2/rendering.json`,
    `${data}/maps-v2/map-snow.kvz`,
    'reference/documents/index.json',
    'reference/documents/sp20.pdf',
  ])

  const site = temporaryFolder()
  expect(await copyRuntimeDatabase(join(site, 'database'))).toEqual(first.dataset)
  await copyRuntimeReference(join(site, 'reference'))
  const copied = readdirSync(site, { recursive: true, withFileTypes: true }).filter(entry => entry.isFile())
  // Names come without their folders, hence manifest.json twice: once for the reference as a whole
  // and once for its version. The three reports that travel with the database appear here although
  // the inventory does not list them.
  expect(copied.map(({ name }) => name).sort()).toEqual([
    'audit.json',
    'dataset.json',
    'import-verification.json',
    'index.json',
    'manifest.json',
    'manifest.json',
    'map-snow.kvz',
    'normative-profiles.json',
    'rendering.json',
    'settlements.sqlite',
    'settlements.sqlite.json',
    'sp20.pdf',
  ])
})

test('a new database in a build leaves alone the installations that link to the old one', async () => {
  const { copyRuntimeDatabase } = await tools()
  const site = temporaryFolder()
  await copyRuntimeDatabase(site, quietly)
  const installed = join(site, 'installed.sqlite')
  // A hard link shares its content with the build's file, so writing over that file in place would
  // change the installed one too.
  linkSync(join(site, 'settlements.sqlite'), installed)
  const before = readFileSync(installed)

  // The second copy reuses the remembered dataset, so no new assembly replaces the lengthened file
  // before it is copied.
  appendFileSync(join(root, 'runtime/settlements.sqlite'), 'newer')
  await copyRuntimeDatabase(site)
  expect(readFileSync(join(site, 'settlements.sqlite')).equals(before)).toBe(false)
  expect(readFileSync(installed).equals(before)).toBe(true)
})

test('a frozen dataset is used only as it was assembled', async () => {
  const { dataset } = await (await tools()).prepareRuntime(quietly)
  vi.stubEnv('MARLOX_FROZEN_RUNTIME', '1')
  // A newly loaded module has nothing remembered, so the files really are measured again. The
  // inventory is read back from JSON, hence equality and not identity.
  expect((await (await tools()).prepareRuntime()).dataset).toEqual(dataset)

  appendFileSync(join(root, 'runtime/settlements.sqlite'), 'x')
  await expect((await tools()).prepareRuntime()).rejects.toThrow('Frozen dataset changed: settlements.sqlite')

  const inventory = join(root, 'runtime/dataset.json')
  // Names that lead out of the runtime root: by a parent step, by an absolute path, and by a drive
  // prefix on Windows. Each entry keeps the size and hash of the database and must still be
  // reported as changed.
  for (const file of ['../settlements.sqlite', join(root, 'settlements.sqlite'), 'C:settlements.sqlite']) {
    const [database] = dataset.files
    writeFileSync(inventory, JSON.stringify({ ...dataset, files: [{ ...database, file }] }))
    await expect((await tools()).prepareRuntime()).rejects.toThrow(`Frozen dataset changed: ${file}`)
  }
})

test('a link to a document that is not there fails the assembly', async () => {
  writeFileSync(join(root, 'documents/index.json'), '{"sp20":"documents/sp20-complete.pdf"}')
  await expect((await tools()).prepareRuntime(quietly)).rejects.toThrow('does not pass check-documents')
})

test('a manifest that the database does not carry is refused, until it is mended', async () => {
  const { prepareRuntime } = await tools()
  const manifest = readFileSync(manifestFile(), 'utf8')
  // Moves version to the end without changing any value. The revisions are compared as JSON text,
  // so the order of keys alone is enough for a refusal.
  const { version, ...rest } = JSON.parse(manifest)
  writeFileSync(manifestFile(), JSON.stringify({ ...rest, version }))
  await expect(prepareRuntime(quietly)).rejects.toThrow('Reference assets and SQL revisions differ')
  writeFileSync(manifestFile(), manifest)
  // Same loaded module as before: a failed assembly is forgotten, so this call starts another one.
  expect((await prepareRuntime(quietly)).dataset.referenceVersion).toBe(referenceVersion)
})
