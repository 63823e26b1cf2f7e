import { fetchSettlementProfile } from '@marlox/climate-selector/settlement-climate'
import type { EnvelopeInput } from '@marlox/thermal-core'
import { encodeShareCode } from './encode-share-code.ts'
import { isLinkKey } from './read-link.ts'

/** The share code of a construction; the climate of a settlement is referred to, not spelled out. */
export async function shareCodeOf(input: EnvelopeInput): Promise<string> {
  const { settlementCode, datasetVersion } = input.climate
  const profile =
    settlementCode !== undefined && datasetVersion !== undefined
      ? await fetchSettlementProfile(settlementCode, datasetVersion)
      : undefined
  return encodeShareCode(input, profile)
}

/** The page's address with a link to the construction in place of any it had. */
export async function buildShareUrl(input: EnvelopeInput, address: string): Promise<string> {
  const url = new URL(address)
  // Not deleted one by one: each deletion writes the whole address anew, and an older link has thousands.
  const query = new URLSearchParams([...url.searchParams].filter(([key]) => !isLinkKey(key)))
  if (query.get('lang') === 'ru') query.delete('lang')
  query.set('c', await shareCodeOf(input))
  url.search = query.toString()
  if (url.hash.startsWith('#calc=')) url.hash = ''
  return url.href
}
