import { generateKeyPair, SignJWT, UnsecuredJWT } from 'jose'
import { expect, test } from 'vitest'
import {
  answerOf,
  libraryClient,
  member,
  NO_RIGHT,
  project,
  refusal,
  sessionClaims,
  signedToken,
  signInKey,
  startTestSite,
} from './testing/test-site.ts'

const site = await startTestSite()
const NOT_SIGNED_IN = refusal(401, 'Требуется вход.')
const WRITING_ROUTES = [
  ['POST', ''],
  ['PUT', '/house'],
  ['PATCH', '/house'],
  ['DELETE', '/house'],
  ['POST', '/house/underlays/plan'],
] as const

const claims = sessionClaims('anna')
const clientWith = async (changes: object) =>
  libraryClient(site.origin, await signedToken({ ...claims, ...changes }))

test('without a session every route answers 401, whatever the body and the identity headers', async () => {
  const { ask, send } = libraryClient(site.origin)
  for (const [method, path] of WRITING_ROUTES) expect(await ask(method, path, '{')).toEqual(NOT_SIGNED_IN)
  const headers = { 'x-user-id': 'anna', 'cf-access-authenticated-user-email': 'anna@example.org' }
  for (const path of ['', '/house', '/house/underlays/plan']) {
    expect(await answerOf(send('GET', path, { headers }))).toEqual(NOT_SIGNED_IN)
  }
})

test.each<[string, () => Promise<string> | string]>([
  ['signed with another key', async () => signedToken(claims, (await generateKeyPair('EdDSA')).privateKey)],
  ['not signed', () => new UnsecuredJWT(claims).encode()],
  [
    'signed with the public key as a shared secret',
    () => new SignJWT(claims).setProtectedHeader({ alg: 'HS256' }).sign(Buffer.from(signInKey)),
  ],
  ['expired', () => signedToken({ ...claims, exp: Date.now() / 1000 - 5 })],
  ['without an end', () => signedToken({ ...claims, exp: undefined })],
  ['for another site', () => signedToken({ ...claims, aud: 'elsewhere' })],
  ['without a user', () => signedToken({ ...claims, sub: '' })],
  ['without an email', () => signedToken({ ...claims, email: undefined })],
  ['that is none', () => 'anna'],
])('a token %s signs nobody in', async (_, token) => {
  expect(await libraryClient(site.origin, await token()).ask('GET')).toEqual(NOT_SIGNED_IN)
})

test('a user is registered as last described, and may look but not save without a right', async () => {
  const first = await clientWith({})
  expect(await first.ask('GET')).toEqual({ status: 200, body: { projects: [] } })
  const renamed = await clientWith({ email: 'petrova@example.org', name: 'Анна Петрова' })
  expect(await renamed.save(project())).toEqual(NO_RIGHT)
  const { results } = await site.database
    .prepare(`SELECT email, display_name FROM users WHERE id = 'anna'`)
    .all()
  expect(results).toEqual([{ email: 'petrova@example.org', display_name: 'Анна Петрова' }])
})

test('an email that another account has is refused in clear words, and opens nothing of that account', async () => {
  const [holder, other] = [await member(site), await member(site)]
  await holder.save(project())
  for (const sub of ['newcomer', other.id]) {
    const client = await clientWith({ sub, email: `${holder.id}@example.org` })
    expect(await client.ask('GET')).toEqual(
      refusal(409, expect.stringContaining('связан с другой учётной записью')),
    )
  }
  expect((await holder.ask('GET')).body.projects).toHaveLength(1)
})

test.each<Record<string, string>>([
  { origin: 'https://example.org' },
  { origin: 'null' },
  { 'sec-fetch-site': 'cross-site' },
])('a page of another site writes nothing with the session: %j', async headers => {
  const user = await member(site)
  const init = {
    headers: { ...headers, 'content-type': 'image/png' },
    body: JSON.stringify({ project: project({ id: 'house' }) }),
  }
  for (const [method, path] of WRITING_ROUTES) {
    expect(await answerOf(user.send(method, path, init))).toEqual(
      refusal(403, 'Запрос с другого сайта отклонён.'),
    )
  }
  expect(await user.objectKeys()).toEqual([])
})
