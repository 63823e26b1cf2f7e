import type { SettlementSearchResult } from '../types.ts'

export function isSearchResult(answer: unknown): answer is SettlementSearchResult {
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
