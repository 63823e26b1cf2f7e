/*
 * Guards the data that share codes refer to by position. The tests hash the two JSON tables, check
 * that the second codebook keeps the positions of the first and appends after them, and expand
 * rows to see which values come from the row and which from the catalogue. The last test sends a
 * layer through encoding and opening, to show that a current material comes back with its own
 * values although the row behind it holds older ones.
 */
import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { catalogueMaterial } from '@marlox/thermal-core'
import { expect, test } from 'vitest'
import { startingWall } from '../testing/report-walls.ts'
import { expandCodebook, SHARE_CODEBOOK_V1, SHARE_CODEBOOK_V2 } from './codebook.ts'
import { encodeShareCode } from './encode-share-code.ts'
import { openShareCode } from './open-share-code.ts'

test.each([
  ['codebook-v1.json', 'abe2f651cbd14fc2a3859737846c0bc78e54c0aec644efcf0fb7c8c245aa12c7'],
  ['codebook-v2-extension.json', 'bb8f9ad1947c095836103f6e7907562dd15abe7f70ad7bf44b4db5a370147095'],
])('%s is frozen: every link made with it is read by its rows', (file, digest) => {
  // Parsing and serialising again before hashing ties the digest to the values and their order,
  // not to whitespace, so a reformatted file passes while a changed, moved or added row fails.
  const table = JSON.parse(readFileSync(new URL(file, import.meta.url), 'utf8'))
  expect(createHash('sha256').update(JSON.stringify(table)).digest('hex')).toBe(digest)
})

test('the second codebook goes on where the first ends', () => {
  expect(SHARE_CODEBOOK_V1.materials).toHaveLength(277)
  expect(SHARE_CODEBOOK_V1.climates).toHaveLength(551)
  expect(SHARE_CODEBOOK_V2.materials.slice(0, 277)).toEqual(SHARE_CODEBOOK_V1.materials)
  const codesOf = (id: string) =>
    [SHARE_CODEBOOK_V1, SHARE_CODEBOOK_V2].map(book => book.materialCodes.get(id))
  expect(codesOf('brick-solid')).toEqual([0, 0])
  expect(codesOf('sp50-m-254')).toEqual([276, 276])
  // The pair is the code in the first book, then in the second. Positions 0 to 276 are taken by
  // the 277 older rows, so the first appended row gets 277.
  expect(codesOf('brick-unit-ceramic-solid-2100')).toEqual([undefined, 277])
  expect(codesOf('brick-unit-ceramic-facing-1150')).toEqual([undefined, 285])
})

test('rows bring their numbers, the catalogue its texts', () => {
  const { materials } = expandCodebook({
    materials: [
      ['osb', 1, null, 3, 4, 5, 6, 7, 8, null],
      ['gone', null, null, 2, 2, null, null, null, null, null],
    ],
    climates: [],
  })
  // Cells after the id follow MATERIAL_NUMBER_FIELDS: 1 is the density, the null beside it the
  // heat capacity, 8 the surface mass. A null must remove the catalogue's value, not let it show
  // through.
  expect(materials[0]).toMatchObject({ name: 'Плита OSB', densityKgM3: 1, surfaceMassKgM2: 8 })
  expect(materials[0]).not.toHaveProperty('heatCapacityKjKgC')
  expect(materials[1]).toEqual({
    id: 'gone',
    name: 'gone',
    category: 'Материал',
    source: '',
    conductivityA: 2,
    conductivityB: 2,
  })
})

test('climates take the name and the region that the norm gives them now', () => {
  const { climates } = SHARE_CODEBOOK_V1
  expect(climates[86]).toMatchObject({ locality: 'Дебальцево', region: 'Донецкая Народная Республика' })
  expect(climates[92]).toEqual({
    id: 'sp131-0093-zavod',
    locality: 'Александровский Завод',
    region: 'Забайкальский край',
    source: 'СП 131.13330.2025, таблицы 5.1, 7.1 и 11.1',
    country: 'Россия',
    coldFiveDayC: -36,
    heatingPeriodDays: 243,
    heatingPeriodMeanC: -11.7,
    coldMonthHumidityPct: 75,
  })
})

test('glass wool of an older link keeps its values and their edition; that of a new link has today’s', async () => {
  const { materials, materialCodes } = SHARE_CODEBOOK_V2
  expect(materials[materialCodes.get('sp50-m-036')!]).toMatchObject({
    conductivityB: 0.055,
    source: expect.stringContaining('СП 50.13330.2012'),
  })
  const material = catalogueMaterial('sp50-m-036')!
  const code = encodeShareCode({ ...startingWall, layers: [{ ...startingWall.layers[0]!, material }] })
  // The whole material must match, source included, so neither the row's 0.055 nor its note on the
  // edition may leak into a new link.
  expect((await openShareCode(code)).layers[0]!.material).toEqual({ ...material, conductivityB: 0.05 })
})
