import { randomUUID } from 'node:crypto'
import { beforeEach, describe, expect, test } from 'vitest'
import { type Answer, answerOf, chunked, refusal, startTestSite } from './testing/test-site.ts'

const site = await startTestSite()
const address = `${site.origin}/api/calculators/cutting/usage`
const INVALID_ORIGIN = refusal(403, 'Invalid origin.')
const INVALID_EVENT = refusal(400, 'Invalid event.')
const TOO_LARGE = refusal(413, 'Event too large.')

const event = (kind = 'visit', id: string = randomUUID()) => JSON.stringify({ kind, id })
const totals = (visitors: number, calculations: number) => ({ status: 200, body: { visitors, calculations } })

async function ask(init: RequestInit = {}): Promise<Answer> {
  const response = fetch(address, init)
  expect((await response).headers.get('cache-control')).toBe('no-store')
  return answerOf(response)
}

const post = (init: RequestInit) =>
  ask({
    ...init,
    method: 'POST',
    headers: { 'content-type': 'application/json; charset=utf-8', ...init.headers },
  })

test('the counters of a new site stand at zero', async () => {
  expect(await ask()).toEqual(totals(0, 0))
})

describe('from zero', () => {
  beforeEach(async () => {
    await site.database.prepare('REPLACE INTO cutting_usage_totals VALUES (1, 0, 0)').run()
  })

  test('an event counts once, in either case of letters, and apart from the other kind', async () => {
    const id = randomUUID()
    expect(await post({ body: event('visit', id) })).toEqual(totals(1, 0))
    expect(await post({ body: event('visit', id.toUpperCase()) })).toEqual(totals(1, 0))
    const headers = { origin: site.origin, 'sec-fetch-site': 'same-site' }
    expect(await post({ body: event('calculate', id).padEnd(256), headers })).toEqual(totals(1, 1))
  })

  test('40 parallel posts with 20 ids count 20', async () => {
    const events = Array.from({ length: 20 }, () => event('calculate'))
    const answers = await Promise.all([...events, ...events].map(body => post({ body })))
    // Each new event sees itself counted, so every total was answered.
    expect(new Set(answers.map(({ body }) => body.calculations)).size).toBe(20)
    expect(await ask()).toEqual(totals(0, 20))
  })

  test.each<[string, RequestInit, Answer]>([
    ['another origin', { body: '{', headers: { origin: 'https://example.org' } }, INVALID_ORIGIN],
    ['another site', { body: event(), headers: { 'sec-fetch-site': 'cross-site' } }, INVALID_ORIGIN],
    [
      'plain text',
      { body: event(), headers: { 'content-type': 'text/plain' } },
      refusal(415, 'Expected JSON.'),
    ],
    ['no body', {}, INVALID_EVENT],
    ['no JSON', { body: '{' }, INVALID_EVENT],
    ['null', { body: 'null' }, INVALID_EVENT],
    ['a list', { body: `[${event()}]` }, INVALID_EVENT],
    ['a third kind', { body: event('leave') }, INVALID_EVENT],
    ['a UUID of version 1', { body: event('visit', 'c232ab00-9414-11ec-b3c8-9f6bdeced846') }, INVALID_EVENT],
    ['257 bytes', { body: event().padEnd(257) }, TOO_LARGE],
    ['257 bytes of no told length', chunked(event().padEnd(257)), TOO_LARGE],
  ])('a post with %s counts nothing', async (_, init, answer) => {
    expect(await post(init)).toEqual(answer)
    expect(await ask()).toEqual(totals(0, 0))
  })

  test('without the row of totals the counters are unavailable, and an event is stored all the same', async () => {
    await site.database.prepare('DELETE FROM cutting_usage_totals').run()
    const id = randomUUID()
    const unavailable = refusal(503, 'Counters unavailable.')
    expect([await ask(), await post({ body: event('visit', id) })]).toEqual([unavailable, unavailable])
    const stored = site.database
      .prepare('SELECT kind FROM cutting_usage_events WHERE id = ?')
      .bind(`visit:${id}`)
    expect(await stored.first()).toEqual({ kind: 'visit' })
  })
})
