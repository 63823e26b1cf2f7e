/** Every two adjacent letters of the words of a search text: what finds a query too short for trigrams. */
export function shortTerms(searchText: string): Set<string> {
  const terms = new Set<string>()
  for (const word of searchText.split(' ')) {
    for (let at = 0; at + 1 < word.length; at++) terms.add(word.slice(at, at + 2))
  }
  return terms
}
