const USAGE_ROUTE = '/api/calculators/cutting/usage'
const TIMEOUT_MS = 5000
const VISITOR_KEY = 'quenvar-cutting-visitor'
const UUID_V4 = /^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/i

export interface CuttingUsageEvent {
  kind: 'visit' | 'calculate'
  id: string
}

export interface CuttingUsageTotals {
  visitors: number
  calculations: number
}

/** Stands in for the stored id, for as long as this page lives. */
let pageVisitorId: string | undefined

export function cuttingVisitorId(storage?: Pick<Storage, 'getItem' | 'setItem'>): string {
  pageVisitorId ??= crypto.randomUUID()
  try {
    const kept = storage ?? localStorage
    const stored = kept.getItem(VISITOR_KEY)
    if (stored && UUID_V4.test(stored)) return stored
    kept.setItem(VISITOR_KEY, pageVisitorId)
  } catch {
    // Without storage every load of the page counts as a new visitor.
  }
  return pageVisitorId
}

const isCount = (value: unknown): value is number => Number.isSafeInteger(value) && (value as number) >= 0

/** Tries twice; the route counts an event once however often it arrives. */
export function postCuttingUsage(event: CuttingUsageEvent, send = fetch): Promise<CuttingUsageTotals> {
  async function attempt() {
    const answer = await send(USAGE_ROUTE, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(event),
      signal: AbortSignal.timeout(TIMEOUT_MS),
      keepalive: true,
    })
    if (!answer.ok) throw new Error('Counters unavailable')
    const { visitors, calculations } = (await answer.json()) ?? {}
    if (!isCount(visitors) || !isCount(calculations)) throw new Error('Invalid counters')
    return { visitors, calculations }
  }
  return attempt().catch(attempt)
}
