/*
 * Saves projects on one test site shared by all the tests, then compares the answers with the
 * project list, the stored versions and the object keys that remain. Most steps go through a
 * member's own requests. The last two tests also reach into the site's database or bucket, to
 * force a failure or plant a leftover object.
 */
import { createHash } from 'node:crypto'
import { answerSave, type CloudBindings } from '@marlox/cloud-library'
import { expect, onTestFinished, test, vi } from 'vitest'
import {
  conflictWith,
  INTERNAL_ERROR,
  member,
  NO_PROJECT,
  NO_VERSION,
  project,
  startTestSite,
} from './testing/test-site.ts'

const site = await startTestSite()

test.each([
  ['a new project', 0],
  ['a saved project', 1],
])('20 racing saves of %s leave one winner, whose content matches its hash', async (_, baseVersion) => {
  const user = await member(site)
  const document = project()
  if (baseVersion > 0) await user.save(document)
  // The rivals differ only in name, so the stored content shows which one won.
  const rivals = Array.from({ length: 20 }, (_, index) => ({ ...document, name: `Вариант ${index}` }))
  const answers = await Promise.all(rivals.map(rival => user.save(rival, baseVersion)))

  // Losers are told the version that beat them: 1 when they started from 0, 2 when they started
  // from 1.
  expect(answers.filter(({ status }) => status !== 201)).toEqual(
    Array(19).fill(conflictWith(baseVersion + 1)),
  )
  // Promise.all keeps the order of its input, so the index of the 201 answer is also that of its
  // rival.
  const winner = rivals[answers.findIndex(({ status }) => status === 201)]!
  // The hash covers the exact JSON text before compression, so the order of keys matters.
  expect((await user.ask('GET', `/${document.id}`)).body).toEqual({
    project: winner,
    version: baseVersion + 1,
    contentHash: createHash('sha256').update(JSON.stringify(winner)).digest('hex'),
  })
  expect((await user.ask('GET')).body.projects).toMatchObject([{ name: winner.name }])
})

test('of users who race for one new id, one gets it and the others keep nothing', async () => {
  const users = await Promise.all(Array.from({ length: 8 }, () => member(site)))
  const document = project()
  const answers = await Promise.all(users.map(user => user.save({ ...document, name: user.id })))

  expect(answers.filter(({ status }) => status !== 201)).toEqual(Array(7).fill(NO_PROJECT))
  const winner = users[answers.findIndex(({ status }) => status === 201)]!
  expect((await winner.ask('GET')).body.projects).toMatchObject([{ name: winner.id, currentVersion: 1 }])
  // Counting objects across all users shows that the seven losers left none in the bucket.
  expect((await Promise.all(users.map(user => user.objectKeys()))).flat()).toHaveLength(1)
})

test('the 101st save prunes the first version, and its number is not given again', async () => {
  const user = await member(site)
  const document = project()
  const version = (number: number) => user.ask('GET', `/${document.id}?version=${number}`)
  // Each save is awaited before the next, so the versions run from 1 to 100 without conflicts.
  for (let count = 0; count < 100; count++) await user.save(document)
  expect((await version(1)).status).toBe(200)

  await user.save(document)
  expect(await version(1)).toEqual(NO_VERSION)
  expect((await version(2)).status).toBe(200)
  const keys = await user.objectKeys()
  // Versions 2 to 101 remain, which makes 100 objects.
  expect([keys.length, keys[0]]).toEqual([100, `${document.id}/v0002.json.gz`])

  // Even a limit of 0 keeps the version just saved; the 100 older ones go.
  await user.changeRight('max_versions = 0')
  expect((await user.save(document)).body.version).toBe(102)
  expect((await version(102)).status).toBe(200)
  expect(await user.objectKeys()).toEqual([`${document.id}/v0102.json.gz`])
})

test('a transaction that fails while pruning loses no version and does not block the next save', async () => {
  const user = await member(site)
  await user.changeRight('max_versions = 1')
  const document = project()
  await user.save(document)
  const before = await user.ask('GET')
  const mend = () => site.database.prepare('DROP TRIGGER IF EXISTS failure').run()
  // The site is shared, so a trigger left behind by a failed expectation would break pruning in
  // later tests. IF EXISTS lets this second run pass.
  onTestFinished(async () => void (await mend()))
  await site.database
    .prepare(
      `CREATE TRIGGER failure BEFORE DELETE ON project_versions BEGIN SELECT RAISE(ABORT, 'On purpose'); END`,
    )
    .run()

  expect(await user.save({ ...document, name: 'Цех' })).toEqual(INTERNAL_ERROR)
  expect(await user.ask('GET')).toEqual(before)
  expect((await user.ask('GET', `/${document.id}`)).body.project).toEqual(document)
  await mend()
  // Base version 1 is still accepted and yields 2, so the failed save used up no number.
  expect((await user.save(document, 1)).body.version).toBe(2)
})

test('an object without a row is left to its save for a minute, and then no longer blocks the project', async () => {
  const user = await member(site)
  const document = project()
  const key = `${user.id}/${document.id}/v0001.json.gz`
  await site.bucket.put(key, 'under way')
  expect(await user.save(document)).toEqual(conflictWith(1))
  expect(await (await site.bucket.get(key))!.text()).toBe('under way')

  // The worker's clock can't be set: this one save runs here, on the host's own database and bucket.
  const now = Date.now
  // The real clock is captured first, as calling Date.now inside the mock would recurse. The extra
  // 61 seconds put the planted object just past its minute.
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => now() + 61_000)
  onTestFinished(() => clock.mockRestore())
  await answerSave({
    request: new Request(site.origin, { method: 'POST', body: JSON.stringify({ project: document }) }),
    user: { userId: user.id, email: `${user.id}@example.org` },
    bindings: { DB: site.database, FILES: site.bucket } as CloudBindings,
    path: {},
  })
  expect((await user.ask('GET', `/${document.id}`)).body).toMatchObject({ project: document, version: 1 })
})
