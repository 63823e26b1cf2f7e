/*
 * Runs verify.ts as a separate process on a generated dataset and checks its exit status and
 * output. The database is imported once, and each run gets a fresh copy, so one damaging statement
 * cannot affect the next case. The unchanged copy must pass against both the release and the
 * reference folder. Each damaged copy must fail with a telling text: a listed code that is no
 * longer found, an altered normative value, or a number of records that disagrees with the import
 * report, which must lie beside the database under the name that verify.ts reads.
 */
import { spawnSync } from 'node:child_process'
import { copyFileSync, renameSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { beforeAll, expect, test } from 'vitest'
import { temporaryFolder } from '../testing/small-release.ts'
import { importDataset } from './import.ts'
import { makeDataset } from './lists/make-dataset.ts'

const folders = { release: temporaryFolder(), reference: temporaryFolder() }
const folder = temporaryFolder()
const imported = join(folder, 'imported.sqlite')

beforeAll(async () => {
  makeDataset(folders.release, folders.reference)
  await importDataset(folders.release, imported, () => {})
  renameSync(`${imported}.json`, join(folder, 'import-verification.json'))
})

/** Runs the tool on the dataset as the statement leaves it. */
function verify(data: string, sql = '') {
  const database = join(folder, 'changed.sqlite')
  copyFileSync(imported, database)
  const db = new DatabaseSync(database)
  db.exec(sql)
  db.close()
  const tool = join(import.meta.dirname, 'verify.ts')
  return spawnSync(process.execPath, [tool, database, data], { encoding: 'utf8' })
}

test.each(['release', 'reference'] as const)('the dataset passes against its %s folder', name => {
  expect(verify(folders[name])).toMatchObject({ status: 0, stdout: expect.stringContaining('verified.') })
})

test.each([
  ['update records set code = 1 where code = 162525', '162525'],
  ['update profiles set code = 1 where code = 1001802', '1001802'],
  ["update normative set json = json_set(json, '$.coldFiveDayC', 0) where rowid = 551", 'coldFiveDayC'],
  ['delete from records where code = 1000002', '4914'],
])('it fails after "%s"', (sql, told) => {
  expect(verify(folders.reference, sql)).toMatchObject({ status: 1, stderr: expect.stringContaining(told) })
})
