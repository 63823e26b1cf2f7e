import { createHash } from 'node:crypto'
import { gunzipSync } from 'node:zlib'
import { expect, test } from 'vitest'
import {
  type Answer,
  answerOf,
  chunked,
  conflictWith,
  INTERNAL_ERROR,
  member,
  NO_PROJECT,
  NO_RIGHT,
  NO_VERSION,
  project,
  refusal,
  startTestSite,
} from './testing/test-site.ts'

const site = await startTestSite()
const NO_DOCUMENT = refusal(422, 'Файл проекта не соответствует схеме ProjectFile v1.')
const OTHER_ID = refusal(422, 'Идентификатор проекта не совпадает.')
const TOO_LARGE = refusal(413, 'Размер схемы проекта превышает 12 МБ. Подложки сохраняются отдельно.')

function projectOfBytes(size: number) {
  const document = project({ note: '' })
  return { ...document, note: 'x'.repeat(size - Buffer.byteLength(JSON.stringify(document))) }
}

test('a saved project is listed, stored compressed and loaded as it came', async () => {
  const user = await member(site)
  const document = project({ unknownToTheLibrary: { kept: [1, null] } })
  const { id } = document
  const json = JSON.stringify(document)
  const contentHash = createHash('sha256').update(json).digest('hex')

  const { status, body } = await user.save(document)
  const time = new Date(body.updatedAt).toISOString()
  expect([status, body]).toEqual([201, { projectId: id, version: 1, contentHash, updatedAt: time }])
  expect(await user.ask('GET', `/${id}`)).toEqual({
    status: 200,
    body: { project: document, version: 1, contentHash },
  })
  expect((await user.ask('GET')).body.projects).toEqual([
    {
      id,
      ownerId: user.id,
      name: 'Офис',
      currentVersion: 1,
      schemaVersion: '1.0',
      sizeBytes: Buffer.byteLength(json),
      createdAt: time,
      updatedAt: time,
      deletedAt: null,
    },
  ])

  const object = (await site.bucket.get(`${user.id}/${id}/v0001.json.gz`))!
  expect(gunzipSync(await object.arrayBuffer()).toString()).toBe(json)
  expect(object.httpMetadata).toEqual({ contentType: 'application/gzip' })
  expect(object.customMetadata).toEqual({
    ownerId: user.id,
    projectId: id,
    version: '1',
    sha256: contentHash,
  })
})

test('a save goes on top of the version that it names, or of any when it names none', async () => {
  const user = await member(site)
  const document = project()
  expect((await user.save(document, null)).body.version).toBe(1)
  expect((await user.save(document)).body.version).toBe(2)
  for (const stale of [1, 3, '2', null]) expect(await user.save(document, stale)).toEqual(conflictWith(2))
  expect(await user.ask('PUT', `/${document.id}`, { project: document, baseVersion: 2 })).toMatchObject({
    status: 200,
    body: { version: 3 },
  })
  expect((await user.ask('GET', `/${document.id}?version=`)).body.version).toBe(3)
  expect((await user.ask('GET', `/${document.id}?version=2`)).body.version).toBe(2)
})

const owner = await member(site)
const house = project({ id: 'house' })
await owner.save(house)

test.each<[string, string, unknown, Answer]>([
  ['POST', '', '{', INTERNAL_ERROR],
  ['POST', '', {}, NO_DOCUMENT],
  ['POST', '', { project: { ...house, schemaVersion: 1 } }, NO_DOCUMENT],
  ['POST', '', { project: { ...house, id: 7 } }, NO_DOCUMENT],
  ['POST', '', { project: { ...house, name: null } }, NO_DOCUMENT],
  ['POST', '', { project: { ...house, nodes: {} }, baseVersion: 9 }, NO_DOCUMENT],
  ['PUT', '/house', { project: { ...house, segments: undefined } }, NO_DOCUMENT],
  ['PUT', '/house', {}, INTERNAL_ERROR],
  ['PUT', '/barn', { project: house }, OTHER_ID],
  ['PATCH', '/house', '{', INTERNAL_ERROR],
  ['PATCH', '/house', { deleted: 'yes' }, INTERNAL_ERROR],
  ['PATCH', '/house', { restoreVersion: 2 }, NO_VERSION],
  ['PATCH', '/barn', {}, NO_PROJECT],
  ['DELETE', '/barn', undefined, NO_PROJECT],
  ['GET', '/barn', undefined, NO_PROJECT],
  ['GET', '/house?version=0', undefined, NO_VERSION],
  ['GET', '/house?version=last', undefined, NO_VERSION],
])('%s "%s" with %j is refused', async (method, path, body, answer) => {
  expect(await owner.ask(method, path, body)).toEqual(answer)
  expect(await owner.objectKeys()).toEqual(['house/v0001.json.gz'])
})

test('a version whose object is gone or damaged is not loaded', async () => {
  const user = await member(site)
  const { projectId } = (await user.save(project())).body
  const key = `${user.id}/${projectId}/v0001.json.gz`
  await site.bucket.put(key, 'no gzip')
  expect(await user.ask('GET', `/${projectId}`)).toEqual(INTERNAL_ERROR)
  await site.bucket.delete(key)
  const gone = refusal(410, 'Файл версии недоступен.')
  expect(await user.ask('GET', `/${projectId}`)).toEqual(gone)
  expect(await user.ask('PATCH', `/${projectId}`, { restoreVersion: 1 })).toEqual(gone)
})

test('12,582,912 bytes of JSON are saved, and one more is not', async () => {
  const user = await member(site)
  const largest = projectOfBytes(12_582_912)
  expect((await user.save(largest)).status).toBe(201)
  expect((await user.ask('GET', `/${largest.id}`)).body.project.note.length).toBe(largest.note.length)
  expect(await user.save(projectOfBytes(12_582_913))).toEqual(TOO_LARGE)

  // No JSON at all: a reader that took it whole would fail on parsing it.
  const flood = () => answerOf(user.send('POST', '', chunked(Buffer.alloc(20_000_000))))
  expect(await flood()).toEqual(TOO_LARGE)
  await user.changeRight(`status = 'expired'`)
  expect(await flood()).toEqual(NO_RIGHT)
  expect(await user.objectKeys()).toHaveLength(1)
})

test('a project is renamed, trashed and taken out of the trash by a patch or a save', async () => {
  const user = await member(site)
  const [older, newer] = [project(), project({ name: 'Склад' })]
  await user.save(older)
  await user.save(newer)
  const patch = async (changes: object) => (await user.ask('PATCH', `/${older.id}`, changes)).body
  const names = async (query = '') =>
    (await user.ask('GET', query)).body.projects.map(({ name }: { name: string }) => name)
  const state = (name: string, deleted: boolean) => ({ projectId: older.id, name, deleted })

  expect(await names()).toEqual(['Склад', 'Офис'])
  expect(await patch({})).toEqual(state('Офис', false))
  expect(await names()).toEqual(['Офис', 'Склад'])
  expect(await user.ask('DELETE', `/${older.id}`)).toEqual({ status: 200, body: state('Офис', true) })
  expect(await patch({ name: '' })).toEqual(state('', true))
  expect([await names(), await names('?trash=true'), await names('?trash=1')]).toEqual([
    ['Склад'],
    ['Склад'],
    ['', 'Склад'],
  ])
  expect(await patch({ deleted: false })).toEqual(state('', false))
  expect(await patch({ deleted: true, name: 'Цех' })).toEqual(state('Цех', true))
  await user.save(older)
  expect(await names()).toEqual(['Офис', 'Склад'])
})

test('a restored version becomes the newest, with its name and out of the trash', async () => {
  const user = await member(site)
  const first = project()
  const path = `/${first.id}`
  const { contentHash } = (await user.save(first)).body
  await user.save({ ...first, name: 'Цех', nodes: [1] })
  await user.ask('DELETE', path)
  expect(await user.ask('PATCH', path, { restoreVersion: 1, name: 'Склад', deleted: true })).toMatchObject({
    status: 200,
    body: { version: 3, contentHash },
  })
  expect((await user.ask('GET')).body.projects).toMatchObject([{ name: 'Офис', currentVersion: 3 }])
  expect((await user.ask('PATCH', path, { restoreVersion: null })).body).toMatchObject({
    version: 4,
    contentHash,
  })
})

test.each([`status = 'expired'`, `status = 'read-only', read_only_until = 9e12`, 'cloud_library = 0'])(
  'with %s a user still lists, loads and trashes, and does nothing else',
  async ending => {
    const user = await member(site)
    const document = project()
    const path = `/${document.id}`
    await user.save(document)
    await user.changeRight(ending)
    for (const patch of [{ name: '' }, { deleted: false }, { restoreVersion: 1 }]) {
      expect(await user.ask('PATCH', path, patch)).toEqual(NO_RIGHT)
    }
    expect(await user.save(undefined)).toEqual(NO_RIGHT)
    expect(await user.ask('PUT', path, { project: document })).toEqual(NO_RIGHT)
    expect(await user.ask('PUT', '/barn', { project: document })).toEqual(OTHER_ID)
    expect(await user.ask('PATCH', '/barn', { name: 'Цех' })).toEqual(NO_PROJECT)
    for (const [method, body] of [['GET'], ['PATCH', {}], ['DELETE']] as const) {
      expect((await user.ask(method, path, body)).status).toBe(200)
    }
    expect((await user.ask('GET', '?trash=1')).body.projects).toMatchObject([
      { deletedAt: expect.any(String) },
    ])
  },
)

test("one user reaches nothing of another's", async () => {
  const stranger = await member(site)
  const before = await owner.ask('GET')
  const taken = { project: { ...house, name: 'Чужой' }, baseVersion: 7 }
  for (const [method, path, body] of [
    ['POST', '', taken],
    ['PUT', '/house', taken],
    ['GET', '/house?version=1'],
    ['PATCH', '/house', { name: 'Чужой' }],
    ['PATCH', '/house', { restoreVersion: 1 }],
    ['DELETE', '/house'],
  ] as const) {
    expect(await stranger.ask(method, path, body)).toEqual(NO_PROJECT)
  }
  expect((await stranger.ask('GET', '?trash=1')).body.projects).toEqual([])
  expect(await stranger.objectKeys()).toEqual([])
  expect(await owner.ask('GET')).toEqual(before)
})

test('ids that differ only in how a slash is written are projects apart', async () => {
  const user = await member(site)
  const ids = ['a/../b', 'a%2F..%2Fb', 'Дом 100%']
  for (const id of ids) expect((await user.save(project({ id }))).status).toBe(201)
  for (const id of ids) expect((await user.ask('GET', `/${encodeURIComponent(id)}`)).body.project.id).toBe(id)
})
