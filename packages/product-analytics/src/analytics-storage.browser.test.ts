/*
 * Runs AnalyticsStorage in a served browser page, against the browser's own IndexedDB. Events are
 * built on the test's side and passed as data into callbacks that run in the page, where the
 * storage is created. All tests share one page and database, so the store is cleared and the event
 * counter restarted before each test. Both belong together, as ids come from the counter and a
 * repeated id would be refused by the queue.
 */
import { openServedPage, type ServedPage } from '@marlox/testing'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type * as Storage from './analytics-storage.ts'
import type { LooseEvent } from './analytics-storage.ts'
import type { StatisticsEvent, StatisticsKind } from './wire.ts'

/**
 * A type for a global of the page; the name has a value only inside callbacks given to
 * page.evaluate.
 */
declare const AnalyticsStorage: typeof Storage.AnalyticsStorage

const minute = 60_000
const day = 24 * 60 * minute

let served: ServedPage
let events: number

beforeAll(async () => {
  served = await openServedPage('packages/product-analytics', { path: 'src/testing/page.html' })
})
afterAll(() => served?.close())
beforeEach(async () => {
  events = 0
  await served.page.evaluate(() => new AnalyticsStorage().clear())
})

/**
 * Counts up even when `change` replaces the sequence, so the id stays unique. The padding to 12
 * digits gives it the shape of a UUID.
 */
function event(kind: StatisticsKind, at: number, change: Partial<LooseEvent> = {}): LooseEvent {
  const sequence = ++events
  return {
    id: `00000000-0000-4000-8000-${String(sequence).padStart(12, '0')}`,
    tab: 'tab',
    sequence,
    product: 'cutting',
    kind,
    at,
    language: 'ru',
    visible: [],
    ...change,
  }
}

/** Queues events one after another; gives for each its session and last activity, or null. */
async function enqueue(...queued: LooseEvent[]): Promise<([session: number, lastActivity: number] | null)[]> {
  const answers = await served.page.evaluate(async queued => {
    const storage = new AnalyticsStorage()
    const answers: (StatisticsEvent | undefined)[] = []
    // One at a time, because the session of an event depends on what the events before it have
    // stored.
    for (const event of queued) answers.push((await storage.enqueue(event))?.event)
    await storage.close()
    return answers
  }, queued)
  // Session ids are random, so they are replaced by their order of appearance, from 0 in each
  // call. Refused events are filtered out first, or they would take a number of their own.
  const sessions = [...new Set(answers.map(answer => answer?.session).filter(Boolean))]
  return answers.map(answer => (answer ? [sessions.indexOf(answer.session), answer.activityAt] : null))
}

/** Writes past the rules and in one go: hundreds of transactions take long on a busy machine. */
function fillQueue(queued: LooseEvent[]): Promise<void> {
  return served.page.evaluate(async queued => {
    // Opens the database at whatever version it has. Its stores must exist already; the clearing
    // before each test has created them.
    const opening = indexedDB.open('quenvar-analytics-v1')
    await new Promise(resolve => opening.addEventListener('success', resolve))
    const transaction = opening.result.transaction('queue', 'readwrite')
    for (const event of queued) transaction.objectStore('queue').add(event)
    await new Promise(resolve => transaction.addEventListener('complete', resolve))
    opening.result.close()
  }, queued)
}

test('a session lasts while the user is active, at most 30 minutes idle and 24 hours in all', async () => {
  const idle = 30 * minute
  // Progress cannot begin a session and does not prolong one. The activity at 2 * idle - 1
  // therefore comes exactly 30 minutes after the last one and begins session 1. The last visit
  // lies a millisecond before the start of session 1, so it begins another.
  expect(
    await enqueue(
      event('progress', 0),
      event('visit', 0),
      event('activity', idle - 1),
      event('progress', 2 * idle),
      event('activity', 2 * idle - 1),
      event('visit', 2 * idle - 2),
    ),
  ).toEqual([null, [0, 0], [0, idle - 1], [0, idle - 1], [1, 2 * idle - 1], [2, 2 * idle - 2]])

  // Steps of 20 minutes keep one session going for 23 hours and 40 minutes. At 24 hours it is too
  // old even for progress, although it has been idle for just 20 minutes, and the activity begins
  // a new one.
  const busy = Array.from({ length: 72 }, (_, i) => event('activity', day + i * 20 * minute))
  await enqueue(...busy)
  expect(await enqueue(event('progress', 2 * day), event('activity', 2 * day))).toEqual([null, [0, 2 * day]])
})

test('a session records one choice, and a second one does not prolong it', async () => {
  // The refused choices are not stored as activity, so at 30 minutes the session has been idle
  // since 0 and a new one takes the last choice.
  expect(
    await enqueue(
      event('layer', 0),
      event('parameter', 20 * minute),
      event('layer', 29 * minute),
      event('parameter', 30 * minute),
    ),
  ).toEqual([[0, 0], null, null, [1, 30 * minute]])
})

test('an event tells only of its own session', async () => {
  // The session begins with this visit at 100: the first stretch ends before that and is dropped,
  // the second is cut to begin there.
  const queued = event('visit', 100, {
    visible: [
      [10, 50],
      [60, 120],
    ],
  })
  const stored = await served.page.evaluate(
    async queued => (await new AnalyticsStorage().enqueue(queued))?.event.visible,
    queued,
  )
  expect(stored).toEqual([[100, 120]])
})

test('the queue keeps the newest 500 events of a day and gives out the 16 oldest', async () => {
  // The first visit is a millisecond too old and goes when an event at `now` is queued. The second
  // is just young enough, but the last event would be the 501st and pushes it out.
  const now = 10 * day
  await enqueue(event('visit', now - day - 1), event('visit', now - day), event('activity', now - 1))
  await fillQueue(Array.from({ length: 497 }, () => event('activity', now)))
  await enqueue(event('activity', now), event('activity', now, { sequence: 0 }))
  const pending = (at: number) =>
    served.page.evaluate(async at => {
      const storage = new AnalyticsStorage()
      const batch = (await storage.pending(at)).map(({ at, sequence }) => [at, sequence])
      let all = 0
      let taken: string[]
      // Reading does not remove events, so the queue is drained by acknowledging batch after batch
      // until one comes back empty.
      do {
        taken = (await storage.pending(at)).map(({ id }) => id)
        await storage.acknowledge(taken)
        all += taken.length
      } while (taken.length)
      return { batch, all }
    }, at)
  const { batch, all } = await pending(now)
  expect(all).toBe(500)
  expect(batch.slice(0, 3)).toEqual([
    [now - 1, 3],
    [now, 0],
    [now, 4],
  ])
  expect(batch).toHaveLength(16)
  // The queue is empty by now, so this visit is the one event that the later reading finds, a
  // millisecond past its day.
  await enqueue(event('visit', now))
  expect((await pending(now + day + 1)).all).toBe(0)
})

test('an expired event ends its own session only', async () => {
  const outcome = await served.page.evaluate(
    async ([first, second, third]) => {
      const storage = new AnalyticsStorage()
      const old = (await storage.enqueue(first!))!.event
      const current = (await storage.enqueue(second!))!.event
      // The second visit has replaced the session of the first, so forgetting the old event finds
      // another id and deletes nothing. Forgetting the current one does delete it, and progress
      // then has no session to join.
      await storage.forgetExpired([old])
      const kept = await storage.enqueue(third!)
      await storage.forgetExpired([current])
      return [kept?.session.id === current.session, await storage.enqueue({ ...third!, id: 'x' })]
    },
    [event('visit', 0), event('visit', day), event('progress', day + 1)],
  )
  expect(outcome).toEqual([true, null])
})

test('an operation that fails leaves nothing behind', async () => {
  const twice = event('visit', 0)
  const outcome = await served.page.evaluate(async twice => {
    const storage = new AnalyticsStorage()
    await storage.enqueue(twice)
    // The session of `home` is put before the repeated id makes the queue refuse the event. That
    // the progress after it gets null shows that the session was rolled back too.
    const failure = await storage.enqueue({ ...twice, product: 'home' }).catch(error => error.name)
    const progress = await storage.enqueue({ ...twice, id: 'x', product: 'home', kind: 'progress' })
    // Null rather than undefined, which would bring in the default factory.
    const without = await new AnalyticsStorage('none', null as never).clear().catch(error => error.message)
    return [failure, progress, without]
  }, twice)
  expect(outcome).toEqual(['ConstraintError', null, 'Analytics storage unavailable'])
})

test('a storage that could not be opened is closed all the same, and then tries anew', async () => {
  const outcome = await served.page.evaluate(async () => {
    // Leaves a database of version 2 behind, which the storage cannot open as version 1.
    const newer = indexedDB.open('newer', 2)
    await new Promise(resolve => newer.addEventListener('success', resolve))
    newer.result.close()
    const storage = new AnalyticsStorage('newer')
    const failure = await storage.clear().catch(error => error.name)
    indexedDB.deleteDatabase('newer')
    // Closing drops the remembered failed opening; without it, `pending` would meet the same
    // rejection again.
    await storage.close()
    return [failure, await storage.pending()]
  })
  expect(outcome).toEqual(['VersionError', []])
})
