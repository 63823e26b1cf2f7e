/*
 * Drives the dataset build from generated lists to a copied runtime database. A full build always
 * regenerates the source database, copies the result out and then runs two verification tools. The
 * lighter path generates only if needed and hands over to prepareRuntime. Both rely on
 * makeSourceDatabase, which imports into a candidate path before the source path is touched.
 */
import { copyFileSync, existsSync, rmSync } from 'node:fs'
import { resolve } from 'node:path'
import { writeNormDocuments } from '@marlox/reference-assets'
import { makeDataset } from './dataset/make-dataset.ts'
import { importDataset } from './import.ts'
import { copyRuntimeDatabase, prepareRuntime, type RuntimeDataset } from './prepare-runtime.ts'
import { runTool } from './run-tool.ts'
import {
  candidateDatabase,
  importReport,
  preparedRelease,
  referenceDocuments,
  runtimeDatabase,
  sourceDatabase,
} from './runtime-paths.ts'

const quietly = () => {}

/** Makes the settlement database and its reports from the lists in the data folder; gives its SHA-256. */
export async function buildDataset(outputFolder: string): Promise<string> {
  await makeSourceDatabase()
  const { databaseSha256 } = await copyRuntimeDatabase(outputFolder, quietly)
  runTool('verify', [runtimeDatabase], 'ignore')
  runTool('verify-runtime', [], 'ignore')
  return databaseSha256
}

/** The runtime dataset, made first where there is none. */
export async function prepareDataset(): Promise<RuntimeDataset> {
  // Either database is enough to skip the generation; it runs only when both are absent.
  if (!existsSync(sourceDatabase) && !existsSync(runtimeDatabase)) await makeSourceDatabase()
  return prepareRuntime(quietly)
}

async function makeSourceDatabase(): Promise<void> {
  makeDataset()
  await writeNormDocuments(referenceDocuments)
  // importDataset refuses a path whose database or .tmp file exists, so leftovers of an earlier
  // run must go first.
  for (const file of [candidateDatabase, `${candidateDatabase}.tmp`]) rmSync(file, { force: true })
  await importDataset(preparedRelease, candidateDatabase, quietly)
  copyFileSync(candidateDatabase, sourceDatabase)
  copyFileSync(`${candidateDatabase}.json`, importReport)
}

// Importing this module for prepareDataset therefore starts no build.
if (import.meta.main) {
  const [output = 'dist/app/site/database'] = process.argv.slice(2)
  console.log(await buildDataset(resolve(output)))
}
