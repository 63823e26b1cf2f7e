/** What search reads of a settlement or of a normative climate. */
interface SearchablePlace {
  id: string
  spId?: string | null
  locality: string
  aliases?: readonly string[]
  population?: number | null
}

interface SearchedNames {
  locality: string
  aliases?: readonly string[] | null
  region: string
  district?: string | null
}

const SETTLEMENT_TYPE = /(^|\s)(?:г|д|с|п|пос)\.(?=[\s\p{L}])/gu
const PLAIN_WORDS = /^[0-9a-zа-я]+(?: [0-9a-zа-я]+)*$/
const SEPARATORS = /[^\p{L}\p{N}]+/gu
const alphabet = new Intl.Collator('ru')

/** Lower-case words of letters and digits with single blanks between them, without "г.", "пос." and the like. */
export function normalizeSearch(text: string): string {
  const lower = text.toLowerCase()
  // Most names end here, which more than halves the time of a search through all of them.
  if (PLAIN_WORDS.test(lower)) return lower
  return lower.replaceAll('ё', 'е').replace(SETTLEMENT_TYPE, ' ').replace(SEPARATORS, ' ').trim()
}

/** Everything that a place is found by. */
export function placeSearchText(place: SearchedNames): string {
  const { locality, aliases, region, district } = place
  return normalizeSearch([locality, ...(aliases ?? []), region, district ?? ''].join(' '))
}

export function searchWords(query: string): string[] {
  return normalizeSearch(query)
    .split(' ')
    .filter(word => word)
}

/** Rank of a place for a query as typed: the higher, the nearer to the top. */
export function searchScore(place: SearchablePlace, query: string): number {
  const locality = normalizeSearch(place.locality)
  const names = place.aliases?.length
    ? normalizeSearch([place.locality, ...place.aliases].join(' '))
    : locality
  const normative = Boolean(place.spId) || place.id.startsWith('sp131-')
  return nameScore(locality, names, searchWords(query)) + weightScore(normative, place.population ?? 0)
}

/** The part of the score that the query decides, from normalised names. */
export function nameScore(locality: string, names: string, words: readonly string[]): number {
  const first = words[0]
  if (!first) return 0
  if (locality === words.join(' ')) return 100
  if (locality.startsWith(first)) return 50
  return names.includes(first) ? 25 : 0
}

/** The part of the score that a place has whatever the query. */
export function weightScore(normative: boolean, population: number): number {
  return (normative ? 10 : 0) + Math.log10(1 + population)
}

/** Order of places with equal scores. */
export function comparePlaces(a: SearchablePlace, b: SearchablePlace): number {
  return alphabet.compare(a.locality, b.locality) || alphabet.compare(a.id, b.id)
}
