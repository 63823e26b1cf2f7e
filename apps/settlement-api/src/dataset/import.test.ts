/*
 * Checks the importer against small releases written to temporary folders. One test follows a good
 * release through the report, the row order and the short search terms; the others damage a
 * release and expect a particular refusal. Together they fix the rule that an output path serves
 * for one import attempt once its database has been started.
 */
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { expect, test } from 'vitest'
import {
  climateVersion,
  places,
  referenceVersion,
  temporaryFolder,
  writeRelease,
} from '../testing/small-release.ts'
import { importDataset } from './import.ts'

const quietly = () => {}

test('settlements get their search identities in the order of the shards’ names, then of their codes', async () => {
  const output = join(temporaryFolder(), 'candidate.sqlite')
  const report = await importDataset(writeRelease(), output, quietly)
  expect(report).toMatchObject({ records: 6, profiles: 3, normative: 551, referenceVersion, climateVersion })
  // Shards are read in string order of their names, records before profiles, and the keys keep
  // that insertion order.
  expect(Object.keys(report.sourceHashes)).toEqual([
    'records/0.json',
    'records/1.json',
    'records/2001.json',
    'records/4194303.json',
    'profiles/0.json',
    'profiles/1.json',
    'profiles/2001.json',
  ])
  expect(JSON.parse(readFileSync(`${output}.json`, 'utf8'))).toEqual(report)
  const db = new DatabaseSync(output, { readOnly: true })
  const codes = db.prepare('select rowid, code from settlements order by rowid').all()
  // Row ids start at 1 and have no gaps, so the place at index 0 must be row 1.
  expect(codes.map(row => [row.rowid, row.code])).toEqual(places.map(({ code }, at) => [at + 1, code]))
  const terms = db.prepare("select row_id from short_terms where term = 'мо' order by row_id").all()
  expect(terms.map(row => row.row_id)).toEqual([3, 4, 5])
  db.close()
  await expect(importDataset(writeRelease(), output, quietly)).rejects.toThrow(
    'Output exists; choose a new candidate path.',
  )
})

const records = `${referenceVersion}/records/0.json`
const profiles = `climate/${climateVersion}/profiles/0.json`

// Each row makes one replacement. Changing the code to 18 leaves the shard key at 17, hence the
// message; cutting from key 18 onwards keeps valid JSON but makes the record count too small.
test.each([
  [records, '"code":17', '"code":18', 'Identity mismatch 17'],
  [records, '"latitude":50', '"latitude":51', 'Identity mismatch 17'],
  [profiles, climateVersion, 'ru-other', 'Profile identity 17'],
  [records, /,"18":.*/, '}', 'Incomplete import'],
  ['climate/manifest.json', climateVersion, 'ru-other', 'Release mismatch'],
])('a release whose %s has another %s is refused', async (file, found, other, message) => {
  const release = writeRelease()
  const path = join(release, file)
  // If the pattern matched nothing, the release would stay good and the expected rejection would
  // fail the test.
  writeFileSync(path, readFileSync(path, 'utf8').replace(found, other))
  const output = join(temporaryFolder(), 'candidate.sqlite')
  await expect(importDataset(release, output, quietly)).rejects.toThrow(message)
  expect(existsSync(output)).toBe(false)
})

test('a release without all climates of the norm is refused, and its path is used up', async () => {
  const output = join(temporaryFolder(), 'candidate.sqlite')
  await expect(importDataset(writeRelease(places, 550), output, quietly)).rejects.toThrow('Incomplete import')
  // The second release is complete, but the failed import left its .tmp file, which blocks the
  // path.
  await expect(importDataset(writeRelease(), output, quietly)).rejects.toThrow('Output exists')
})
