import type { MaterialModel } from './material-model.ts'

/**
 * The cutting patterns of single boards, one board a level of a search. A pattern holds at least one piece
 * of its first group; the next one is always the next smaller in lexicographic order of the counts, so the
 * greedy fill comes first. All levels share one stack of (group, pieces) entries.
 */
export class PatternWalk {
  private readonly model: MaterialModel
  /** Pieces left of each group; the search that owns them sees what is taken. */
  private readonly counts: Int32Array
  private readonly groups: Int32Array
  private readonly pieces: Int32Array
  private readonly starts: Int32Array
  private readonly ends: Int32Array
  private readonly rooms: Float64Array
  private readonly rows: Int32Array

  constructor(model: MaterialModel, counts: Int32Array) {
    this.model = model
    this.counts = counts
    const levels = model.total + model.sizes.length + 2
    this.groups = new Int32Array(model.total + 1)
    this.pieces = new Int32Array(model.total + 1)
    this.starts = new Int32Array(levels)
    this.ends = new Int32Array(levels)
    this.rooms = new Float64Array(levels)
    this.rows = new Int32Array(levels)
  }

  /** The level's first pattern on a board of the row, which must hold a piece of the group. */
  start(level: number, row: number, firstGroup: number): void {
    const start = level > 0 ? this.ends[level - 1]! : 0
    this.starts[level] = start
    this.ends[level] = start
    this.rows[level] = row
    this.rooms[level] = this.model.capacities[row]! + this.model.kerfs[row]!
    this.fill(level, firstGroup)
  }

  /** Leaves the level without a board. */
  skip(level: number): void {
    this.starts[level] = level > 0 ? this.ends[level - 1]! : 0
    this.ends[level] = this.starts[level]!
  }

  /** The level's next pattern; false after the last. */
  advance(level: number): boolean {
    const last = this.ends[level]! - 1
    const group = this.groups[last]!
    this.rooms[level]! += this.model.sizes[group]! + this.model.kerfs[this.rows[level]!]!
    if (--this.pieces[last]! === 0) {
      if (last === this.starts[level]) return false
      this.ends[level] = last
    }
    this.fill(level, group + 1)
    return true
  }

  /** Takes as many as fit of each group in turn. */
  private fill(level: number, from: number): void {
    const { sizes, kerfs } = this.model
    const { counts } = this
    const kerf = kerfs[this.rows[level]!]!
    let room = this.rooms[level]!
    let end = this.ends[level]!
    for (let group = from; group < sizes.length; group++) {
      const weight = sizes[group]! + kerf
      if (weight > room || counts[group] === 0) continue
      const pieces = Math.min(counts[group]!, Math.floor(room / weight))
      this.groups[end] = group
      this.pieces[end] = pieces
      end++
      room -= pieces * weight
    }
    this.ends[level] = end
    this.rooms[level] = room
  }

  /** What the pattern leaves of usable length and one kerf. */
  roomLeft(level: number): number {
    return this.rooms[level]!
  }

  pieceCount(level: number): number {
    let count = 0
    for (let entry = this.starts[level]!; entry < this.ends[level]!; entry++) count += this.pieces[entry]!
    return count
  }

  take(level: number): void {
    for (let entry = this.starts[level]!; entry < this.ends[level]!; entry++) {
      this.counts[this.groups[entry]!]! -= this.pieces[entry]!
    }
  }

  putBack(level: number): void {
    for (let entry = this.starts[level]!; entry < this.ends[level]!; entry++) {
      this.counts[this.groups[entry]!]! += this.pieces[entry]!
    }
  }

  /**
   * Whether a taken pattern could hold one more of the pieces left, or a longer one in place of a shorter:
   * swapping the two pieces in any plan that goes on from here costs neither a piece nor a board.
   */
  isDominated(level: number): boolean {
    const { sizes, kerfs } = this.model
    const { counts } = this
    const room = this.rooms[level]!
    const kerf = kerfs[this.rows[level]!]!
    for (let group = sizes.length - 1; group >= 0 && sizes[group]! + kerf <= room; group--) {
      if (counts[group]! > 0) return true
    }
    for (let entry = this.starts[level]!; entry < this.ends[level]!; entry++) {
      const size = sizes[this.groups[entry]!]!
      for (let group = this.groups[entry]! - 1; group >= 0 && sizes[group]! - size <= room; group--) {
        if (counts[group]! > 0) return true
      }
    }
    return false
  }

  /** Calls back with each (group, pieces) of the level's pattern, the largest size first. */
  forEachEntry(level: number, use: (group: number, pieces: number) => void): void {
    for (let entry = this.starts[level]!; entry < this.ends[level]!; entry++) {
      use(this.groups[entry]!, this.pieces[entry]!)
    }
  }
}
