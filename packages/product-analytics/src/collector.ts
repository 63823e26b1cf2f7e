/*
 * Sends events to the statistics collector and reads its public counters. Both requests go through
 * answerOf, which throws on a bad status or a late answer. The parsed answer is unchecked there,
 * so each caller tests its shape before using it.
 */
import type {
  PublicCounters,
  StatisticsBatch,
  StatisticsEvent,
  StatisticsProduct,
  StatisticsResults,
} from './wire.ts'

const ANSWER_MS = 5_000
const SETTLED_STATUSES = ['accepted', 'duplicate', 'expired', 'invalid']

/**
 * Sends one batch, even while the page goes away, and gives the ids that need not be sent again.
 * `forget` receives the events that came too late to count.
 */
export async function sendStatistics(
  endpoint: string,
  events: StatisticsEvent[],
  forget?: (expired: StatisticsEvent[]) => Promise<void>,
): Promise<string[]> {
  const { results } = (await answerOf(`${endpoint}/api/v1/collect`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ events } satisfies StatisticsBatch),
    keepalive: true,
  })) as Partial<StatisticsResults>
  if (!Array.isArray(results)) throw new Error('Invalid statistics response')
  const statuses = new Map(results.map(result => [result?.id, result?.status]))
  const expired = events.filter(({ id }) => statuses.get(id) === 'expired')
  // Awaited before any id is returned: if forgetting fails, the caller gets an error and no ids.
  if (expired.length) await forget?.(expired)
  // Starts from the events sent, so foreign ids in the answer have no effect. An event without a
  // result, or with an unlisted status, is left out and remains to be sent.
  return events.map(({ id }) => id).filter(id => SETTLED_STATUSES.includes(statuses.get(id)!))
}

export async function publicCounters(endpoint: string, product: StatisticsProduct): Promise<PublicCounters> {
  const answer = await answerOf(`${endpoint}/api/v1/public/counters?product=${product}`)
  const counters = answer as PublicCounters | null
  // Zero is a valid count; a null answer, a fraction, a negative number or a numeric string is
  // refused.
  if (!isCount(counters?.visits) || !isCount(counters.actions)) throw new Error('Invalid statistics response')
  return counters
}

async function answerOf(address: string, request?: RequestInit): Promise<unknown> {
  // Credentials and time limit come after the spread, so a request cannot override them.
  const response = await fetch(address, {
    ...request,
    credentials: 'omit',
    signal: AbortSignal.timeout(ANSWER_MS),
  })
  if (!response.ok) throw new Error('Statistics unavailable')
  return response.json()
}

function isCount(value: unknown): value is number {
  return Number.isSafeInteger(value) && (value as number) >= 0
}
