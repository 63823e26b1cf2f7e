/*
 * Answers requests for the usage totals and requests that report an event. An event is checked for
 * origin, content type, size and shape in that order, so only a valid one reaches the database.
 * Both paths end in the same helper, which sends the totals or a 503.
 */
import { type CloudBindings, cloudDatabase } from '../bindings.ts'
import { isCrossSite } from '../http/cross-site.ts'
import { errorAnswer, jsonAnswer } from '../http/json-answer.ts'
import { bodyWithin, parseJson } from '../http/request-body.ts'
import {
  type CuttingUsageTotals,
  parseUsageEvent,
  readUsageTotals,
  recordUsageEvent,
} from './usage-counters.ts'

const MAX_EVENT_BYTES = 256

export function answerUsageTotals(bindings: CloudBindings): Promise<Response> {
  return totalsAnswer(() => readUsageTotals(cloudDatabase(bindings)))
}

export async function answerUsageEvent(request: Request, bindings: CloudBindings): Promise<Response> {
  if (isCrossSite(request)) return errorAnswer(403, 'Invalid origin.')
  if (!request.headers.get('content-type')?.startsWith('application/json'))
    return errorAnswer(415, 'Expected JSON.')
  // A body that breaks off is no event, like one that is missing.
  const pieces = await bodyWithin(request, MAX_EVENT_BYTES).catch(() => [])
  // An empty list is truthy, so a body that broke off goes on to the parser instead of being
  // called too large.
  if (!pieces) {
    await request.body?.cancel()
    return errorAnswer(413, 'Event too large.')
  }
  const event = await parseJson(pieces).then(parseUsageEvent, () => undefined)
  if (!event) return errorAnswer(400, 'Invalid event.')
  return totalsAnswer(() => recordUsageEvent(cloudDatabase(bindings), event))
}

/**
 * Takes a function, not a promise, so that an exception thrown while the database is being looked
 * up is also caught here.
 */
async function totalsAnswer(read: () => Promise<CuttingUsageTotals | null>): Promise<Response> {
  try {
    const totals = await read()
    if (totals) return jsonAnswer(totals)
  } catch (error) {
    console.error(error)
  }
  return errorAnswer(503, 'Counters unavailable.')
}
