/** Reusable remnants above 0, from the longest down; boards without one count as 0 after the last. */
export class RemnantList {
  readonly lengths: Float64Array
  size = 0

  constructor(capacity: number) {
    this.lengths = new Float64Array(capacity)
  }

  add(remnant: number): void {
    if (remnant === 0) return
    let place = this.size++
    for (; place > 0 && this.lengths[place - 1]! < remnant; place--) {
      this.lengths[place] = this.lengths[place - 1]!
    }
    this.lengths[place] = remnant
  }

  remove(remnant: number): void {
    if (remnant === 0) return
    this.lengths.copyWithin(this.lengths.indexOf(remnant), this.lengths.indexOf(remnant) + 1, this.size)
    this.size--
  }

  at(place: number): number {
    return place < this.size ? this.lengths[place]! : 0
  }
}
