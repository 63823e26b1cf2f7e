import { normalizeSearch } from '@marlox/climate-selector/search-text'

/**
 * Normalised names as one long text with a line for each: a word is found in a hundred thousand names
 * in about a millisecond, many times faster than name by name.
 */
export class NameTexts {
  /** Ids of names that read differently before another one: only there is "п." at the end an abbreviation. */
  readonly changedByNext = new Set<number>()
  #text: string
  #starts: Uint32Array
  #lineOfId: Uint32Array

  constructor(texts: readonly (string | undefined)[], columns: Uint32Array[]) {
    const lineOfId = new Uint32Array(texts.length)
    for (const column of columns) for (const id of column) lineOfId[id] = 1
    // Line 0 stays empty, for places without such a name.
    const lines = ['']
    const starts = [0, 1]
    for (let id = 1; id < lineOfId.length; id++) {
      if (!lineOfId[id]) continue
      const text = texts[id] ?? ''
      const line = normalizeSearch(text)
      if (text.endsWith('.') && normalizeSearch(`${text} `) !== line) this.changedByNext.add(id)
      lineOfId[id] = lines.length
      lines.push(line)
      starts.push((starts.at(-1) as number) + line.length + 1)
    }
    lineOfId[0] = 0
    this.#text = lines.join('\n')
    this.#starts = new Uint32Array(starts)
    this.#lineOfId = lineOfId
  }

  get lineCount(): number {
    return this.#starts.length - 1
  }

  /** Lines of the names with the given text ids. */
  linesOf(ids: Uint32Array): Uint32Array {
    return ids.map(id => this.#lineOfId[id] as number)
  }

  /** Marks every line that contains the word, by where the word stands. */
  mark(word: string, marks: Uint16Array, anywhere: number, atStart = 0, asWhole = 0): void {
    const starts = this.#starts
    let line = 0
    let found = this.#text.indexOf(word)
    while (found >= 0) {
      while ((starts[line + 1] as number) <= found) line++
      const next = starts[line + 1] as number
      let mark = anywhere
      if (starts[line] === found) mark |= found + word.length + 1 === next ? atStart | asWhole : atStart
      marks[line] = (marks[line] as number) | mark
      found = this.#text.indexOf(word, next)
    }
  }
}
