import { foldRussianCase } from './delta-w.ts'

/** Words of two letters on and whole numbers, which a density class such as "D500" is, too. */
const WORDS = /\d+|[a-zа-я]{2,}/g

/** Whether a text has every word of a query, in any order and with any ending. */
export function hasAllWords(text: string, query: string): boolean {
  const words = stemsOf(text)
  const sought = stemsOf(query)
  return sought.length > 0 && sought.every(stem => words.some(word => fits(word, stem)))
}

/** Of "силикатный", "силикатного" and "силикатная" the same. */
function stemsOf(text: string): string[] {
  const words = foldRussianCase(text).match(WORDS) ?? []
  return words.map(word => word.replace(/(?<=.{3})[аеиоуыэюя]*(?:[аеиоуыэюяьйхмв]|го|му|ми)$/, ''))
}

/** Whether the sought word is that of a text, or its beginning, or an adjective of it: "силикатн" of "силикат". */
function fits(word: string, sought: string): boolean {
  if (/\d/.test(sought)) return word === sought
  return (
    word.startsWith(sought) || (word.length > 3 && sought.startsWith(word) && sought.length < word.length + 4)
  )
}
