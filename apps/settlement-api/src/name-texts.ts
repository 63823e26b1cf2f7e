import { normalizeSearch } from '@marlox/climate-selector/search-text'

/**
 * Normalised names as one long text with a line for each: a word is found in a hundred thousand names
 * in about a millisecond, many times faster than name by name.
 */
export class NameTexts {
  /** Names that would read differently at the end of a text: there "п." is no abbreviation. */
  readonly changedByEnding = new Set<number>()
  #ids: Uint32Array
  #starts: Uint32Array
  #lines: string

  /** `ending` is what follows the names in the texts that they are parts of. */
  constructor(texts: readonly (string | undefined)[], columns: Iterable<number>[], ending: '' | ' ') {
    const used = new Uint8Array(texts.length)
    for (const column of columns) for (const id of column) used[id] = 1
    const lines: string[] = []
    const ids: number[] = []
    const starts = [0]
    let end = 0
    for (let id = 1; id < used.length; id++) {
      if (!used[id]) continue
      const text = texts[id] as string
      let line = normalizeSearch(text)
      if (ending && text.endsWith('.')) {
        const alone = line
        line = normalizeSearch(text + ending)
        if (line !== alone) this.changedByEnding.add(id)
      }
      end += line.length + 1
      lines.push(line)
      ids.push(id)
      starts.push(end)
    }
    this.#lines = lines.join('\n')
    this.#ids = new Uint32Array(ids)
    this.#starts = new Uint32Array(starts)
  }

  /** Marks the id of every name that contains the word, by where the word stands. */
  mark(word: string, marks: Uint16Array, anywhere: number, atStart = 0, asWhole = 0): void {
    let line = 0
    let found = this.#lines.indexOf(word)
    while (found >= 0) {
      while ((this.#starts[line + 1] as number) <= found) line++
      const next = this.#starts[line + 1] as number
      let mark = anywhere
      if (this.#starts[line] === found) mark |= found + word.length + 1 === next ? atStart | asWhole : atStart
      const id = this.#ids[line] as number
      marks[id] = (marks[id] as number) | mark
      found = this.#lines.indexOf(word, next)
    }
  }
}
