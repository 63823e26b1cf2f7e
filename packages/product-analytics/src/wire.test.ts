/*
 * Feeds JSON text to `statisticsBody` and checks both outcomes: a valid batch comes back as
 * compact JSON, while a wrong one throws. The two error messages tell a malformed batch from a
 * malformed event inside a sound one.
 */
import { expect, test } from 'vitest'
import { type StatisticsEvent, statisticsBody } from './wire.ts'

/**
 * Sits at the edge of the rules: the sequence is the highest allowed, identities may mix upper and
 * lower case, and a period needs two whole numbers in no particular order.
 */
const event: StatisticsEvent = {
  id: '0f8fad5b-d9cb-469f-a165-70867728950e',
  session: '0F8FAD5B-d9cb-469f-a165-70867728950e',
  tab: '------------------------------------',
  sequence: 2_000_000_000,
  product: 'settlement-reference',
  kind: 'parameter',
  at: 1_760_000_000_000,
  startedAt: 0,
  activityAt: 1_760_000_000_000,
  language: 'zh-Hans-CN',
  visible: [[5, 3]],
}
/**
 * `JSON.stringify` leaves out a key whose value is undefined, so the field is really missing from
 * the text.
 */
const without = (key: keyof StatisticsEvent) => ({ ...event, [key]: undefined })

test('a full batch is written anew without white space', () => {
  const events = Array.from({ length: 16 }, (_, i) =>
    i % 2 ? event : { ...event, visibilityComplete: true },
  )
  expect(statisticsBody(JSON.stringify({ events }, null, 2))).toBe(JSON.stringify({ events }))
  expect(statisticsBody(' {"events": []} ')).toBe('{"events":[]}')
})

test.each([
  ['null', null],
  ['a list', []],
  ['no events', {}],
  ['a field beside the events', { events: [], source: 'page' }],
  ['17 events', { events: Array(17).fill(event) }],
])('a batch is refused: %s', (_, batch) => {
  expect(() => statisticsBody(JSON.stringify(batch))).toThrow('Invalid statistics batch')
})

// The long language is 2 + 6 × 9 + 8 = 64 characters, one more than allowed.
test.each([
  ['a further field', { ...event, address: 'x' }],
  ['a missing field', without('activityAt')],
  ['a short identity', { ...event, id: 'abc' }],
  ['an identity with a line end', { ...event, id: `${event.id}\n` }],
  ['a sequence over its limit', { ...event, sequence: 2_000_000_001 }],
  ['a negative time', { ...event, at: -1 }],
  ['a fractional time', { ...event, at: 1.5 }],
  ['an unknown product', { ...event, product: 'reference' }],
  ['an unknown kind', { ...event, kind: 'toString' }],
  ['a language of 64 characters', { ...event, language: `ru${'-abcdefgh'.repeat(6)}-abcdefg` }],
  ['a Cyrillic language', { ...event, language: 'рус' }],
  ['three numbers in a period', { ...event, visible: [[1, 2, 3]] }],
  ['65 periods', { ...event, visible: Array(65).fill([1, 2]) }],
  ['a text for a yes', { ...event, visibilityComplete: 'true' }],
  ['a text', 'visit'],
])('an event is refused: %s', (_, wrong) => {
  // The wrong event follows a valid one, so a single bad event must refuse the whole batch.
  expect(() => statisticsBody(JSON.stringify({ events: [event, wrong] }))).toThrow('Invalid statistics event')
})
