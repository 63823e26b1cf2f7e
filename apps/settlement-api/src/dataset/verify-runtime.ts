// Holds the assembled dataset and every build that carries it against the one inventory.
import { deepStrictEqual, equal, ok } from 'node:assert/strict'
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { SettlementRepository } from '../repository.ts'
import { type DatasetInventory, isUnchanged } from './dataset-inventory.ts'
import { payloadColumns } from './payload-columns.ts'
import { runtimeRoot } from './runtime-paths.ts'

/**
 * Without arguments only the assembled dataset is checked; otherwise each argument is the root of
 * a dataset or a build.
 */
const roots = process.argv.length > 2 ? process.argv.slice(2) : [runtimeRoot]
const canonical = readInventory(join(runtimeRoot, 'dataset.json'))
const summaries = []
// One root after another: the first failure ends the program, so summaries are printed only when
// all roots pass.
for (const root of roots) summaries.push(await verifyRoot(root))
console.log(JSON.stringify(summaries, null, 2))

async function verifyRoot(root: string) {
  // A build keeps its database and inventory in a database folder, the assembled dataset at its
  // root. The place of the inventory tells which of the two this is.
  const isBuild = existsSync(join(root, 'database/dataset.json'))
  const inventory = readInventory(join(root, isBuild ? 'database/dataset.json' : 'dataset.json'))
  deepStrictEqual(inventory, canonical, `Different dataset inventory: ${root}`)

  const databaseFile = isBuild ? 'database/settlements.sqlite' : 'settlements.sqlite'
  for (const entry of inventory.files) {
    // The inventory names the database without a folder, so in a build only this entry needs
    // another path; reference files lie at the same relative path in both.
    const path = entry.file === 'settlements.sqlite' ? databaseFile : entry.file
    ok(await isUnchanged(root, entry, path), entry.file)
  }

  const repository = new SettlementRepository(join(root, databaseFile))
  try {
    const { db, schema, reference, climate } = repository
    equal(schema, 5)
    equal(reference.version, inventory.referenceVersion)
    equal(climate.version, inventory.climateVersion)
    equal(db.prepare('pragma quick_check').get()?.quick_check, 'ok')
    equal(db.prepare('pragma foreign_key_check').get(), undefined)
    const [payload] = payloadColumns(db)
    // Only the first offending column is named, as table/column.
    ok(!payload, `Serialized/duplicated data: ${payload}`)
    const database = inventory.files.find(({ file }) => file === 'settlements.sqlite')
    return {
      root,
      schema,
      files: inventory.files.length,
      databaseBytes: database?.bytes,
      databaseSha256: inventory.databaseSha256,
    }
  } finally {
    repository.close()
  }
}

function readInventory(file: string): DatasetInventory {
  return JSON.parse(readFileSync(file, 'utf8'))
}
