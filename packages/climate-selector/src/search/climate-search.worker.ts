import { mergeDuplicates, preferNormativeIdentity } from '../normative-identity.ts'
import { NORMATIVE_PROFILES } from '../normative-profiles.ts'
import type { ClimateSearchReply, ClimateSearchRequest } from '../types.ts'
import { fetchSettlementSearch } from './fetch-settlement-search.ts'
import { searchEmbeddedProfiles } from './search-embedded-profiles.ts'

const offlineList = NORMATIVE_PROFILES.map(profile => ({ ...profile, available: true }))

let current: AbortController | undefined

globalThis.onmessage = ({ data }: MessageEvent<ClimateSearchRequest>) => handleClimateSearch(data)

/** Answers a search unless a newer one replaces it first. */
async function handleClimateSearch({ id, query, recent }: ClimateSearchRequest): Promise<void> {
  current?.abort()
  current = new AbortController()
  const { signal } = current
  let reply: ClimateSearchReply
  try {
    const answer = await fetchSettlementSearch(query, recent, signal)
    reply = { ...answer, id, options: mergeDuplicates(answer.options.map(preferNormativeIdentity)) }
  } catch {
    if (signal.aborted) return
    reply = {
      id,
      options: searchEmbeddedProfiles(offlineList, query, recent),
      note: 'Общий справочник недоступен. Показаны сохранённые пункты СП.',
    }
  }
  if (!signal.aborted) globalThis.postMessage(reply)
}
