import { copyFileSync, rmSync } from 'node:fs'
import { resolve } from 'node:path'
import { makeDataset } from './dataset/make-dataset.ts'
import { importDataset } from './import.ts'
import { copyRuntimeDatabase } from './prepare-runtime.ts'
import { candidateDatabase, importReport, preparedRelease, sourceDatabase } from './runtime-paths.ts'

/** Makes the settlement database and its reports from the lists in the data folder; gives its SHA-256. */
export async function buildDataset(outputFolder: string): Promise<string> {
  makeDataset()
  for (const file of [candidateDatabase, `${candidateDatabase}.tmp`]) rmSync(file, { force: true })
  await importDataset(preparedRelease, candidateDatabase, () => {})
  copyFileSync(candidateDatabase, sourceDatabase)
  copyFileSync(`${candidateDatabase}.json`, importReport)
  const { databaseSha256 } = await copyRuntimeDatabase(outputFolder, () => {})
  return databaseSha256
}

if (import.meta.main) {
  const [output = 'dist/app/site/database'] = process.argv.slice(2)
  console.log(await buildDataset(resolve(output)))
}
