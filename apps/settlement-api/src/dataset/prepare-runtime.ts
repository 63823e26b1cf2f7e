/*
 * Assembles a normalised database, reference data, optimised maps and documents under the runtime
 * root, and records the size and hash of the files in an inventory. In frozen mode it assembles
 * nothing and measures the existing files against that inventory instead. Both copy functions
 * first await prepareRuntime, whose promise is shared by the whole process, so a build starts from
 * a dataset that was assembled or verified in the same run. Run as a program, it prepares the
 * dataset and prints a summary.
 */
import {
  copyFileSync,
  cpSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  writeFileSync,
} from 'node:fs'
import { dirname, join } from 'node:path'
import type { ReferenceManifest } from '@marlox/climate-selector/reference-types'
import { optimizeMaps } from '@marlox/reference-assets'
import { SettlementRepository } from '../repository.ts'
import { type DatasetInventory, isUnchanged, measureFile } from './dataset-inventory.ts'
import { normalizeDatabase } from './normalize.ts'
import { runTool } from './run-tool.ts'
import {
  importReport,
  referenceData,
  referenceDocuments,
  runtimeDatabase,
  runtimeReference,
  runtimeRoot,
  sourceDatabase,
} from './runtime-paths.ts'

type Say = (...words: unknown[]) => void

export interface RuntimeDataset {
  root: string
  database: string
  reference: string
  dataset: DatasetInventory
}

const inventoryFile = join(runtimeRoot, 'dataset.json')

/**
 * Holds the promise and not its result, so that calls made during an assembly join it instead of
 * writing the same files at once.
 */
let prepared: Promise<RuntimeDataset> | undefined

/** Whether the dataset of an earlier assembly is to be used as it is. */
export function isFrozen(): boolean {
  return process.env.MARLOX_FROZEN_RUNTIME === '1'
}

/** Assembles the runtime dataset, once in a process; in frozen mode the existing one is only verified. */
export function prepareRuntime(say: Say = console.log): Promise<RuntimeDataset> {
  // The frozen flag and the say function count only for the call that starts the work; later
  // callers get the same promise and their say is ignored.
  prepared ??= (isFrozen() ? verifyFrozen() : assemble(say))
    .then(dataset => ({ root: runtimeRoot, database: runtimeDatabase, reference: runtimeReference, dataset }))
    .catch(error => {
      // Forgets the failure so that a later call can try again once the data is mended. Callers
      // already waiting on this promise still get the error.
      prepared = undefined
      throw error
    })
  return prepared
}

/** Copies the database and its reports into a build. */
export async function copyRuntimeDatabase(output: string, say?: Say): Promise<DatasetInventory> {
  const { dataset } = await prepareRuntime(say)
  mkdirSync(output, { recursive: true })
  // Installations hold links to the file of an earlier build, which must keep its content.
  const database = join(output, 'settlements.sqlite')
  // The new file is written under another name in the same folder and then renamed over the old
  // one. The rename replaces the name and leaves the old content to the links that share it; a
  // direct copy would overwrite that content.
  copyFileSync(runtimeDatabase, `${database}.new`)
  renameSync(`${database}.new`, database)
  for (const file of ['settlements.sqlite.json', 'dataset.json']) {
    copyFileSync(join(runtimeRoot, file), join(output, file))
  }
  copyFileSync(importReport, join(output, 'import-verification.json'))
  return dataset
}

/** Copies the reference's listed data and documents into a build, and nothing else. */
export async function copyRuntimeReference(output: string): Promise<void> {
  const { dataset } = await prepareRuntime()
  // Goes by the inventory and not by the folder, so leftovers of earlier assemblies stay behind.
  // The prefix is dropped: reference/data/audit.json becomes data/audit.json under the output.
  for (const { file } of dataset.files) {
    if (!file.startsWith('reference/')) continue
    const target = join(output, file.slice('reference/'.length))
    mkdirSync(dirname(target), { recursive: true })
    copyFileSync(join(runtimeRoot, file), target)
  }
}

/**
 * Stops at the first file that differs. Files that the inventory does not name go unnoticed here,
 * and a missing inventory fails on reading.
 */
async function verifyFrozen(): Promise<DatasetInventory> {
  const dataset: DatasetInventory = JSON.parse(readFileSync(inventoryFile, 'utf8'))
  for (const entry of dataset.files) {
    if (!(await isUnchanged(runtimeRoot, entry))) throw new Error(`Frozen dataset changed: ${entry.file}`)
  }
  return dataset
}

/**
 * The order matters: the documents are checked before the work on the database starts, the
 * revisions can be compared only once the normalised database exists, and the inventory is written
 * after everything it measures.
 */
async function assemble(say: Say): Promise<DatasetInventory> {
  mkdirSync(runtimeRoot, { recursive: true })
  runTool('check-documents', [referenceDocuments])
  const report = await normalizeDatabase(sourceDatabase, runtimeDatabase, say)
  copyFileSync(importReport, join(runtimeRoot, 'import-verification.json'))

  const manifest: ReferenceManifest = JSON.parse(readFileSync(join(referenceData, 'manifest.json'), 'utf8'))
  const { version, climateVersion } = manifest
  checkRevisions(manifest)
  const data = [
    'manifest.json',
    'audit.json',
    `${version}/manifest.json`,
    `${version}/normative-profiles.json`,
  ]
  for (const file of data) {
    const target = join(runtimeReference, 'data', file)
    mkdirSync(dirname(target), { recursive: true })
    copyFileSync(join(referenceData, file), target)
  }
  const maps = optimizeMaps(join(runtimeReference, 'data', version, 'maps-v2'))
  // The list from optimizeMaps is joined by rendering.json, since a file that is not named here
  // would be neither measured nor copied into builds.
  const mapFiles = ['rendering.json', ...maps.files.map(({ file }) => file)]

  // The normalisation has already reported the size and hash of the database, so it is not
  // measured again.
  const files = [{ file: 'settlements.sqlite', bytes: report.bytes, sha256: report.sha256 }]
  const referenceFiles = [
    ...data.map(file => `data/${file}`),
    ...mapFiles.map(file => `data/${version}/maps-v2/${file}`),
    ...copyDocuments().map(file => `documents/${file}`),
  ]
  // Measured one after another, which keeps the inventory in the order of the list. The documents
  // are in place by now, because copyDocuments ran while the list was built.
  for (const file of referenceFiles) files.push(await measureFile(runtimeRoot, `reference/${file}`))
  const dataset: DatasetInventory = {
    format: 1,
    schema: report.schema,
    referenceVersion: version,
    climateVersion,
    databaseSha256: report.sha256,
    mapFingerprint: maps.fingerprint,
    files,
  }
  writeFileSync(inventoryFile, `${JSON.stringify(dataset, null, 2)}\n`)
  return dataset
}

/**
 * Compares JSON text, so a different order of keys counts as a difference but the layout of the
 * manifest file does not. The climate version is held against the manifest separately, as the
 * database gives it in a value of its own.
 */
function checkRevisions(manifest: ReferenceManifest): void {
  const repository = new SettlementRepository(runtimeDatabase)
  const { reference, climate } = repository
  repository.close()
  if (JSON.stringify(reference) !== JSON.stringify(manifest) || climate.version !== manifest.climateVersion) {
    throw new Error('Reference assets and SQL revisions differ')
  }
}

/** Gives the names of the documents that belong to the dataset. */
function copyDocuments(): string[] {
  // The whole folder is copied, subfolders included, but only PDF and JSON files of its top level
  // are named. A file such as drafts/sp22.pdf therefore reaches the runtime folder and neither the
  // inventory nor a build. Sorting keeps the inventory independent of the order in which the
  // folder is read.
  const target = join(runtimeReference, 'documents')
  mkdirSync(target, { recursive: true })
  cpSync(referenceDocuments, target, { recursive: true })
  return readdirSync(referenceDocuments, { withFileTypes: true })
    .filter(entry => entry.isFile() && /\.(?:pdf|json)$/.test(entry.name))
    .map(entry => entry.name)
    .sort()
}

if (import.meta.main) {
  const { root, dataset } = await prepareRuntime()
  const { schema, databaseSha256, files } = dataset
  console.log(JSON.stringify({ root, schema, databaseSha256, files: files.length }))
}
