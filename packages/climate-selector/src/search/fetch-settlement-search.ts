import { fetchSettlementApi } from '../fetch-settlement-api.ts'
import type { SettlementSearchResult } from '../types.ts'

/** The service's places for a query, and for the ids of places chosen before. */
export function fetchSettlementSearch(
  query: string,
  recent: readonly string[],
  signal?: AbortSignal,
): Promise<SettlementSearchResult> {
  const ids = JSON.stringify(recent.slice(0, 12))
  const route = `search?q=${encodeURIComponent(query)}&recent=${encodeURIComponent(ids)}`
  return fetchSettlementApi(route, isSearchResult, false, signal)
}

function isSearchResult(answer: unknown): answer is SettlementSearchResult {
  const options = (answer as SettlementSearchResult | null)?.options
  return (
    Array.isArray(options) &&
    options.every(
      option =>
        typeof option?.id === 'string' &&
        typeof option.locality === 'string' &&
        typeof option.region === 'string' &&
        typeof option.available === 'boolean',
    )
  )
}
