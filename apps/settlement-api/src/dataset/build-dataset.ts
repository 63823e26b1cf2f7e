/*
 * Builds or prepares the settlement dataset, regenerating its source only while isFrozen() is
 * false. The full build prepares the runtime dataset, runs the verification tools and copies the
 * database out last, so a tool failure that throws leaves nothing copied. The lighter path stops
 * after preparation.
 */
import { existsSync, renameSync, rmSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { writeNormDocuments } from '@marlox/reference-assets'
import { importDataset } from './import.ts'
import { makeDataset } from './lists/make-dataset.ts'
import { copyRuntimeDatabase, isFrozen, prepareRuntime, type RuntimeDataset } from './prepare-runtime.ts'
import { runTool } from './run-tool.ts'
import {
  candidateDatabase,
  importReport,
  preparedRelease,
  referenceDocuments,
  sourceDatabase,
} from './runtime-paths.ts'

const quietly = () => {}

/** Makes the settlement database and its reports from the lists in the data folder; gives its SHA-256. */
export async function buildDataset(outputFolder: string): Promise<string> {
  // Unless frozen, a full build regenerates the source even if one exists, unlike prepareDataset.
  if (!isFrozen()) await makeSourceDatabase()
  const { database, reference } = await prepareRuntime(quietly)
  runTool('verify', [database, join(reference, 'data')], 'ignore')
  runTool('verify-runtime', [], 'ignore')
  return (await copyRuntimeDatabase(outputFolder)).databaseSha256
}

/** The runtime dataset, with its source made first where there is none. */
export async function prepareDataset(): Promise<RuntimeDataset> {
  if (!isFrozen() && !existsSync(sourceDatabase)) await makeSourceDatabase()
  return prepareRuntime(quietly)
}

async function makeSourceDatabase(): Promise<void> {
  makeDataset()
  await writeNormDocuments(referenceDocuments)
  for (const file of [candidateDatabase, `${candidateDatabase}.tmp`]) rmSync(file, { force: true })
  await importDataset(preparedRelease, candidateDatabase, quietly)
  // The report moves first: prepareDataset takes an existing source database as a finished one, so
  // the database must appear last. The renames also leave the candidate path free.
  renameSync(`${candidateDatabase}.json`, importReport)
  renameSync(candidateDatabase, sourceDatabase)
}

if (import.meta.main) {
  // A relative folder is resolved against the working directory.
  const [output = 'dist/app/site/database'] = process.argv.slice(2)
  console.log(await buildDataset(resolve(output)))
}
