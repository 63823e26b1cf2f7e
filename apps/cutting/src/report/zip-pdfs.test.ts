/*
 * Checks the hand-written ZIP records from two sides. Small archives go through an independent
 * reader, while sizes and offsets near 4 GiB are passed straight to the header functions and read
 * back byte by byte, so no huge file is ever built.
 */
import { crc32 } from 'node:zlib'
import { expect, test } from 'vitest'
import { unzip } from './testing/unzip.ts'
import { zipDirectoryEnd, zipEntryHeaders, zipPdfs } from './zip-pdfs.ts'

const MAX32 = 0xffffffff

test('another reader finds the files under their names, with their checksums and the fixed date', async () => {
  const files = [
    {
      name: 'Дом-раскрой-001.pdf',
      bytes: Buffer.from(Array.from({ length: 200_000 }, (_, index) => index ** 2 % 251)),
    },
    { name: 'empty.pdf', bytes: Buffer.alloc(0) },
  ]
  const archive = await zipPdfs(files.map(({ name, bytes }) => ({ name, blob: new Blob([bytes]) })))
  expect(archive.type).toBe('application/zip')
  const entries = await unzip(await archive.bytes())
  expect(entries).toHaveLength(2)
  for (const [index, { name, bytes }] of files.entries()) {
    expect(entries[index]).toMatchObject({ name, crc32: crc32(bytes), date: new Date(1980, 0, 1) })
    expect(entries[index]!.bytes.equals(bytes)).toBe(true)
  }
  // An empty archive is nothing but the end record of 22 bytes.
  expect((await zipPdfs([])).size).toBe(22)
})

// The limit itself already needs ZIP64, because all ones in a 32-bit field is the mark that sends
// a reader there. The local header has no offset, so a large offset widens the central one alone.
test.each([
  [MAX32 - 1, MAX32 - 1, [], []],
  [MAX32, 0, [MAX32, MAX32], [MAX32, MAX32]],
  [5, MAX32, [], [MAX32]],
  [2 ** 33, 2 ** 34, [2 ** 33, 2 ** 33], [2 ** 33, 2 ** 33, 2 ** 34]],
])(
  'an entry of %i bytes at %i has ZIP64 fields only where it needs them',
  (size, offset, localValues, centralValues) => {
    const headers = zipEntryHeaders('a', size, 0, offset)
    const [local, central] = [Buffer.from(headers.local), Buffer.from(headers.central)]
    const expectExtra = (version: number, extra: Buffer, values: number[]) => {
      const wide = Buffer.from(BigUint64Array.from(values, BigInt).buffer)
      expect(version).toBe(values.length > 0 ? 45 : 20)
      expect([...extra]).toEqual(values.length > 0 ? [1, 0, wide.length, 0, ...wide] : [])
    }
    // The extra field follows the fixed part and the one-byte name: 30 + 1 in the local header, 46
    // + 1 in the central one.
    expectExtra(local.readUInt16LE(4), local.subarray(31), localValues)
    expectExtra(central.readUInt16LE(6), central.subarray(47), centralValues)
    expect([local.readUInt32LE(22), central.readUInt32LE(42)]).toEqual([
      Math.min(size, MAX32),
      Math.min(offset, MAX32),
    ])
  },
)

test('a directory beyond 4 GiB is found through the ZIP64 records', async () => {
  expect(zipDirectoryEnd(65_534, 10, MAX32 - 1)).toHaveLength(1)
  expect(zipDirectoryEnd(65_535, 10, 20)).toHaveLength(3)
  const [record, locator, end] = zipDirectoryEnd(3, 200, 2 ** 33).map(bytes => Buffer.from(bytes))
  expect([record!.length, locator!.length, end!.length]).toEqual([56, 20, 22])
  expect([32, 40, 48].map(at => Number(record!.readBigUInt64LE(at)))).toEqual([3, 200, 2 ** 33])
  // The ZIP64 record stands right after the directory, at its offset plus its size.
  expect([Number(locator!.readBigUInt64LE(8)), end!.readUInt32LE(16)]).toEqual([2 ** 33 + 200, MAX32])
})
