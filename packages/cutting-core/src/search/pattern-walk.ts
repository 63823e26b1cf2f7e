/** What the patterns are made of: pieces from the longest down, and rows of boards; lengths in tenths. */
interface WalkNumbers {
  sizes: Float64Array
  capacities: Float64Array
  kerfs: Float64Array
  /** Left out when there is only one material. */
  groupMaterials?: Int32Array
  rowMaterials?: Int32Array
}

/**
 * The cutting patterns of single boards, one board a level of a search. A pattern holds at least one piece
 * of its first group; the next one is always the next smaller in lexicographic order of the counts, so the
 * greedy fill comes first. All levels share one stack of (group, pieces) entries.
 */
export class PatternWalk {
  readonly #numbers: WalkNumbers
  /** Pieces left of each group; the search that owns them sees what is taken. */
  readonly #counts: Int32Array
  readonly #groups: Int32Array
  readonly #pieces: Int32Array
  readonly #starts: Int32Array
  readonly #ends: Int32Array
  readonly #rooms: Float64Array
  readonly #rows: Int32Array

  constructor(numbers: WalkNumbers, counts: Int32Array, levels: number) {
    this.#numbers = numbers
    this.#counts = counts
    // Every entry takes at least one piece.
    const entries = counts.reduce((sum, count) => sum + count, 1)
    this.#groups = new Int32Array(entries)
    this.#pieces = new Int32Array(entries)
    this.#starts = new Int32Array(levels)
    this.#ends = new Int32Array(levels)
    this.#rooms = new Float64Array(levels)
    this.#rows = new Int32Array(levels)
  }

  /** The level's first pattern on a board of the row, which must hold a piece of the group. */
  start(level: number, row: number, firstGroup: number): void {
    const start = level > 0 ? this.#ends[level - 1]! : 0
    this.#starts[level] = start
    this.#ends[level] = start
    this.#rows[level] = row
    this.#rooms[level] = this.#numbers.capacities[row]! + this.#numbers.kerfs[row]!
    this.#fill(level, firstGroup)
  }

  /** Leaves the level without a board. */
  skip(level: number): void {
    this.#starts[level] = level > 0 ? this.#ends[level - 1]! : 0
    this.#ends[level] = this.#starts[level]!
  }

  /** The level's next pattern; false after the last. */
  advance(level: number): boolean {
    const last = this.#ends[level]! - 1
    const group = this.#groups[last]!
    this.#rooms[level]! += this.#numbers.sizes[group]! + this.#numbers.kerfs[this.#rows[level]!]!
    if (--this.#pieces[last]! === 0) {
      if (last === this.#starts[level]) return false
      this.#ends[level] = last
    }
    this.#fill(level, group + 1)
    return true
  }

  /** Takes as many as fit of each group in turn. */
  #fill(level: number, from: number): void {
    const { sizes, kerfs, groupMaterials, rowMaterials } = this.#numbers
    const counts = this.#counts
    const row = this.#rows[level]!
    const kerf = kerfs[row]!
    let room = this.#rooms[level]!
    let end = this.#ends[level]!
    for (let group = from; group < sizes.length; group++) {
      const weight = sizes[group]! + kerf
      if (weight > room || counts[group] === 0) continue
      if (groupMaterials && groupMaterials[group] !== rowMaterials![row]) continue
      const pieces = Math.min(counts[group]!, Math.floor(room / weight))
      this.#groups[end] = group
      this.#pieces[end] = pieces
      end++
      room -= pieces * weight
    }
    this.#ends[level] = end
    this.#rooms[level] = room
  }

  /** What the pattern leaves of usable length and one kerf. */
  roomLeft(level: number): number {
    return this.#rooms[level]!
  }

  pieceCount(level: number): number {
    let count = 0
    for (let entry = this.#starts[level]!; entry < this.#ends[level]!; entry++) count += this.#pieces[entry]!
    return count
  }

  /** Takes the pattern's pieces for so many boards. */
  take(level: number, copies = 1): void {
    for (let entry = this.#starts[level]!; entry < this.#ends[level]!; entry++) {
      this.#counts[this.#groups[entry]!]! -= copies * this.#pieces[entry]!
    }
  }

  putBack(level: number, copies = 1): void {
    for (let entry = this.#starts[level]!; entry < this.#ends[level]!; entry++) {
      this.#counts[this.#groups[entry]!]! += copies * this.#pieces[entry]!
    }
  }

  /**
   * Whether a taken pattern could hold one more of the pieces left, or a longer one in place of a shorter:
   * swapping the two pieces in any plan that goes on from here costs neither a piece nor a board.
   */
  isDominated(level: number): boolean {
    const { sizes, kerfs, groupMaterials, rowMaterials } = this.#numbers
    const counts = this.#counts
    const room = this.#rooms[level]!
    const row = this.#rows[level]!
    const isLeft = (group: number) =>
      counts[group]! > 0 && (!groupMaterials || groupMaterials[group] === rowMaterials![row])
    for (let group = sizes.length - 1; group >= 0 && sizes[group]! + kerfs[row]! <= room; group--) {
      if (isLeft(group)) return true
    }
    for (let entry = this.#starts[level]!; entry < this.#ends[level]!; entry++) {
      const size = sizes[this.#groups[entry]!]!
      for (let group = this.#groups[entry]! - 1; group >= 0 && sizes[group]! - size <= room; group--) {
        if (isLeft(group)) return true
      }
    }
    return false
  }

  /** The most boards that the pieces left can be cut into this pattern. */
  mostCopies(level: number): number {
    let copies = Number.POSITIVE_INFINITY
    for (let entry = this.#starts[level]!; entry < this.#ends[level]!; entry++) {
      copies = Math.min(copies, Math.floor(this.#counts[this.#groups[entry]!]! / this.#pieces[entry]!))
    }
    return copies
  }

  /** The level's pattern, the largest size first. */
  entries(level: number): [group: number, pieces: number][] {
    const entries: [number, number][] = []
    for (let entry = this.#starts[level]!; entry < this.#ends[level]!; entry++) {
      entries.push([this.#groups[entry]!, this.#pieces[entry]!])
    }
    return entries
  }
}
