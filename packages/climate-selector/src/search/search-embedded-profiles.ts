import type { SettlementPlace } from '../types.ts'
import { comparePlaces, normalizeSearch, searchScore, searchWords } from './search-text.ts'

/** Finds places in a list held in memory, by the rules of the settlement service. */
export function searchEmbeddedProfiles<Place extends Omit<SettlementPlace, 'available'>>(
  list: readonly Place[],
  query: string,
  recent: readonly string[],
  limit = 12,
): Place[] {
  const words = searchWords(query)
  if (!words.length) {
    return recent
      .map(id => list.find(place => place.id === id || place.spId === id))
      .filter(place => place !== undefined)
      .slice(0, limit)
  }
  return list
    .filter(place => {
      const text = searchedText(place)
      return words.every(word => text.includes(word))
    })
    .map(place => ({ place, score: searchScore(place, query) }))
    .sort((a, b) => b.score - a.score || comparePlaces(a.place, b.place))
    .slice(0, limit)
    .map(({ place }) => place)
}

function searchedText(place: Omit<SettlementPlace, 'available'>): string {
  const names = normalizeSearch([place.locality, ...(place.aliases ?? [])].join(' '))
  return `${names} ${normalizeSearch(`${place.region} ${place.district ?? ''}`)}`
}
