import { generateKeyPairSync, sign } from 'node:crypto'
import { expect, test } from 'vitest'
import { verifyEnvelope } from './release-manifest.ts'

const { privateKey, publicKey } = generateKeyPairSync('ed25519', {
  privateKeyEncoding: { type: 'pkcs8', format: 'pem' },
  publicKeyEncoding: { type: 'spki', format: 'pem' },
})

const envelopeOf = (payload: string) => ({
  payload,
  signature: sign(null, Buffer.from(payload), privateKey).toString('base64'),
})
const verify = (manifest: unknown) => verifyEnvelope(envelopeOf(JSON.stringify(manifest)), publicKey)

const digest = (digit: string) => digit.repeat(64)
const plain = { sha256: digest('a'), bytes: 5 }
const object = { ...plain, group: 'runtime', compressedBytes: 25, compressedSha256: digest('b') }
const required = { 'Marlox.exe': object, 'resources/app/main.js': object }
const release = {
  format: 2,
  version: '0.3.0',
  platform: 'win32',
  arch: 'x64',
  launcher: 1,
  sourceRelease: '20261012T230413Z',
  files: required,
}
const archived = {
  ...release,
  format: 1,
  sourceRelease: 7,
  archive: { url: '', sha256: digest('c'), bytes: 1 },
}
const withFiles = (files: object) => ({ ...release, files: { ...required, ...files } })
const manyFiles = (count: number) =>
  withFiles(Object.fromEntries(Array.from({ length: count - 2 }, (_, index) => [`f${index}`, object])))

test.each<[string, object]>([
  ['of format 2', release],
  ['of format 1', archived],
  ['with keys of its own', { ...release, notes: 'new' }],
  ['with an empty file', withFiles({ empty: { ...object, sha256: digest('d'), bytes: 0 } })],
  [
    'with names that only look reserved',
    withFiles({ 'console/com10/auxiliary.json': object, 'a/..b/.c': object }),
  ],
  ['with 20,000 files', manyFiles(20_000)],
])('a release %s is taken whole', (_, manifest) => {
  expect(verify(manifest)).toEqual(manifest)
})

test.each<[string, unknown]>([
  ['Incompatible release', null],
  ['Incompatible release', { ...release, format: '2' }],
  ['Incompatible release', { ...release, version: '0.3' }],
  ['Incompatible release', { ...release, version: '0.3.0.1' }],
  ['Incompatible release', { ...release, version: '0.3.0\n' }],
  ['Incompatible release', { ...release, platform: 'linux' }],
  ['Incompatible release', { ...release, arch: 'arm64' }],
  ['Incompatible release', { ...release, launcher: 2 }],
  ['Incompatible release', { ...release, files: [object] }],
  ['Incompatible release', manyFiles(20_001)],
  ['Invalid archive', { ...archived, archive: undefined }],
  ['Invalid archive', { ...archived, archive: { sha256: digest('c'), bytes: 1_500_000_001 } }],
  ['Missing source release', { ...release, sourceRelease: 'a b' }],
  ['Missing source release', { ...release, sourceRelease: 'a'.repeat(101) }],
  ...['', '/a', 'a//b', './a', 'a/../b', 'a\\b', 'c:a', 'a/'].map((path): [string, unknown] => [
    'Invalid relative path',
    withFiles({ [path]: object }),
  ]),
  ['Path escapes application', withFiles({ '..a': object })],
  ...['a?', 'a*b', 'a|b', 'a<', 'a./b', 'a ', 'nul', 'a/Com1.log', 'LPT9/a', 'marlox.EXE'].map(
    (path): [string, unknown] => ['Unsafe release path', withFiles({ [path]: object })],
  ),
  ['Invalid file hash', withFiles({ a: null })],
  ['Invalid file hash', withFiles({ a: { ...object, sha256: digest('A') } })],
  ['Invalid file hash', withFiles({ a: { ...object, bytes: 1.5 } })],
  ['Invalid file hash', { ...release, files: { a: null } }],
  [
    'Release too large',
    withFiles(
      Object.fromEntries(
        [1, 2, 3, 4, 5, 6].map(n => [n, { ...object, sha256: digest(`${n}`), bytes: 1.5e9 }]),
      ),
    ),
  ],
  ['Invalid release object', withFiles({ a: plain })],
  ['Invalid release object', withFiles({ a: { ...object, group: 'other' } })],
  ['Invalid release object', withFiles({ a: { ...object, compressedBytes: 0 } })],
  ['Conflicting object identity', withFiles({ a: { ...object, compressedSha256: digest('c') } })],
  ['File directory collision', withFiles({ A: object, 'a/b/c': object })],
  ['File directory collision', withFiles({ 'a/B/c': object, 'a/b': object })],
  ['Incomplete release', { ...release, files: { 'marlox.exe': object, 'resources/app/main.js': object } }],
])('"%s"', (message, manifest) => {
  expect(() => verify(manifest)).toThrow(message)
})

test('only what the maker signed is read', () => {
  const { payload, signature } = envelopeOf(JSON.stringify(release))
  const other = generateKeyPairSync('ed25519').publicKey.export({ type: 'spki', format: 'pem' })
  for (const envelope of [
    null,
    'text',
    { payload },
    { payload: `${payload} `, signature },
    { payload, signature: '' },
  ]) {
    expect(() => verifyEnvelope(envelope, publicKey)).toThrow('Invalid release signature')
  }
  expect(() => verifyEnvelope({ payload, signature }, other.toString())).toThrow('Invalid release signature')
  // Cyrillic letters take two bytes each.
  const sized = (bytes: number) => envelopeOf(JSON.stringify({ ...release, notes: 'ж' }).padEnd(bytes - 1))
  expect(verifyEnvelope(sized(8_000_000), publicKey).version).toBe('0.3.0')
  expect(() => verifyEnvelope(sized(8_000_001), publicKey)).toThrow('Invalid release signature')
})
