const FIRST_SLOTS = 256

/**
 * Remembers with what score a search has been in which state. A state is the pieces left of each size and
 * the boards left of each limited row, packed bit by bit and compared exactly. The entry inserted first
 * goes first when the memo is full.
 */
export class StateMemo {
  readonly #widths: Uint8Array
  readonly #keyWords: number
  readonly #valueLength: number
  readonly #limit: number
  #slots = 0
  #inserted = 0
  #keys = new Uint32Array(0)
  #values = new Float64Array(0)
  #next = new Int32Array(0)
  #hashes = new Uint32Array(0)
  #buckets = new Int32Array(0)
  readonly #key: Uint32Array

  /** `largest` gives the largest value of each field of a state. */
  constructor(largest: ArrayLike<number>, valueLength: number, limit: number) {
    this.#widths = Uint8Array.from(largest, value => 32 - Math.clz32(value))
    this.#keyWords = Math.ceil(this.#widths.reduce((bits, width) => bits + width, 0) / 32) || 1
    this.#valueLength = valueLength
    this.#limit = limit
    this.#key = new Uint32Array(this.#keyWords)
  }

  /** Packs a state into the current key and gives its hash. */
  #pack(fields: Int32Array): number {
    const key = this.#key
    const widths = this.#widths
    key.fill(0)
    let word = 0
    let bit = 0
    for (let index = 0; index < widths.length; index++) {
      const width = widths[index]!
      if (width === 0) continue
      const value = fields[index]!
      key[word]! |= value << bit
      bit += width
      if (bit >= 32) {
        word++
        bit -= 32
        if (bit > 0) key[word]! |= value >>> (width - bit)
      }
    }
    let hash = 0x811c9dc5
    for (let index = 0; index < key.length; index++) {
      hash = Math.imul(hash ^ key[index]!, 0x9e3779b1)
      hash ^= hash >>> 15
    }
    return hash >>> 0
  }

  #find(hash: number): number {
    if (this.#slots === 0) return -1
    const key = this.#key
    const keys = this.#keys
    const keyWords = this.#keyWords
    const next = this.#next
    const hashes = this.#hashes
    for (let slot = this.#buckets[hash & (this.#slots - 1)]!; slot >= 0; slot = next[slot]!) {
      if (hashes[slot] !== hash) continue
      let word = 0
      while (word < keyWords && keys[slot * keyWords + word] === key[word]) word++
      if (word === keyWords) return slot
    }
    return -1
  }

  /**
   * True when the state was entered before with a score that is no greater; otherwise remembers this one.
   * An entry keeps its place when its score is replaced.
   */
  covers(fields: Int32Array, value: Float64Array): boolean {
    const hash = this.#pack(fields)
    const known = this.#find(hash)
    if (known >= 0) {
      if (this.#compareStored(known, value) <= 0) return true
      this.#store(known, value)
      return false
    }
    if (this.#inserted === this.#slots && this.#slots < this.#limit) this.#grow()
    const room = Math.min(this.#slots, this.#limit)
    const slot = this.#inserted % room
    if (this.#inserted >= room) this.#unlink(slot)
    this.#inserted++
    this.#keys.set(this.#key, slot * this.#keyWords)
    this.#hashes[slot] = hash
    this.#store(slot, value)
    this.#link(slot)
    return false
  }

  #compareStored(slot: number, value: Float64Array): number {
    const start = slot * this.#valueLength
    for (let index = 0; index < this.#valueLength; index++) {
      const difference = this.#values[start + index]! - value[index]!
      if (difference !== 0) return difference
    }
    return 0
  }

  #store(slot: number, value: Float64Array): void {
    const start = slot * this.#valueLength
    for (let index = 0; index < this.#valueLength; index++) this.#values[start + index] = value[index]!
  }

  #link(slot: number): void {
    const bucket = this.#hashes[slot]! & (this.#slots - 1)
    this.#next[slot] = this.#buckets[bucket]!
    this.#buckets[bucket] = slot
  }

  #unlink(slot: number): void {
    const bucket = this.#hashes[slot]! & (this.#slots - 1)
    let before = this.#buckets[bucket]!
    if (before === slot) {
      this.#buckets[bucket] = this.#next[slot]!
      return
    }
    while (this.#next[before] !== slot) before = this.#next[before]!
    this.#next[before] = this.#next[slot]!
  }

  #grow(): void {
    const used = this.#slots
    this.#slots = used * 2 || FIRST_SLOTS
    const extend = <Words extends Uint32Array | Float64Array | Int32Array>(old: Words, fresh: Words) => {
      fresh.set(old)
      return fresh
    }
    this.#keys = extend(this.#keys, new Uint32Array(this.#slots * this.#keyWords))
    this.#values = extend(this.#values, new Float64Array(this.#slots * this.#valueLength))
    this.#hashes = extend(this.#hashes, new Uint32Array(this.#slots))
    this.#next = new Int32Array(this.#slots)
    this.#buckets = new Int32Array(this.#slots).fill(-1)
    for (let slot = 0; slot < used; slot++) this.#link(slot)
  }
}
