/*
 * Checks the binary map format in both directions: a small map must survive writing and reading,
 * plain or gzipped, and damaged copies of it must be refused with the right message.
 */
import { gzipSync } from 'node:zlib'
import { expect, test } from 'vitest'
import { formatPreparedMap, type PreparedMap, parsePreparedMap, readPreparedMap } from './prepared-map.ts'

/**
 * Two triangles of nine numbers and one boundary of four make 22 floats, so the file takes 16 + 4
 * × 22 = 104 bytes.
 */
const map: PreparedMap = {
  fill: new Float32Array([0, 0, 1, 1, 0, 1, 0, 1, 1, 5, 5, 7, 6, 5, 7, 5, 6, 7]),
  zones: new Float32Array([0, 0, 1, 1]),
  regions: new Float32Array(),
  sharedRegions: true,
}

/**
 * Each call gives a fresh copy, cut short or padded with zeros to `length`, so one case's damage
 * can't reach another.
 */
function file(change: (header: DataView) => void = () => {}, length = 104): ArrayBuffer {
  const bytes = new Uint8Array(length)
  bytes.set(formatPreparedMap(map).subarray(0, length))
  change(new DataView(bytes.buffer))
  return bytes.buffer
}

test('a file begins with its magic, least byte first, and reads as it was written, compressed or not', async () => {
  const bytes = formatPreparedMap(map)
  expect(bytes.length).toBe(104)
  expect(String.fromCharCode(...bytes.subarray(0, 4))).toBe('2ZVK')
  const compressed = new Uint8Array(gzipSync(bytes)).buffer
  for (const content of [bytes.buffer as ArrayBuffer, compressed]) {
    expect(await readPreparedMap(content)).toEqual({ ...map, values: new Set([1, 7]) })
  }
})

test.each([
  ['15 bytes', file(undefined, 15), 'Invalid prepared map'],
  ['18 bytes', file(undefined, 18), 'Invalid prepared map'],
  ['4 bytes too many', file(undefined, 108), 'Invalid prepared map format'],
  ['another magic', file(header => header.setUint32(0, 0x4b565a33, true)), 'Invalid prepared map format'],
  ['a broken triangle', file(header => header.setUint32(4, 17, true)), 'Invalid prepared map format'],
  [
    'regions beside the shared ones',
    file(header => {
      // Moving the count of four from zones to regions keeps the total length right, so the
      // refusal comes from the shared flag alone.
      header.setUint32(8, 0, true)
      header.setUint32(12, 4, true)
    }),
    'Invalid prepared map format',
  ],
  [
    'a coordinate that is no number',
    file(header => header.setFloat32(20, Number.NaN, true)),
    'Invalid map coordinates',
  ],
])('a file with %s is refused', (_, bytes, message) => {
  expect(() => parsePreparedMap(bytes)).toThrow(new Error(message))
})
