/*
 * Turns the bytes of a share code back into values, moving one position forward through them.
 * `byte` and `#take` are the two places that advance, and both refuse to run past the end.
 * Everything else is built on them, so calls must follow the order in which the writer made its
 * own. Input that breaks a rule ends in the damaged link error.
 */
import { damagedLinkError } from './link-errors.ts'
import type { LinkFields, LinkValueKind } from './link-fields.ts'
import { MAXIMUM_TEXTS } from './link-limits.ts'

/** Reads the bytes of a share code; whatever a writer cannot have written is refused. */
export class ShareCodeReader {
  #position = 0
  readonly #bytes: Uint8Array

  constructor(bytes: Uint8Array) {
    this.#bytes = bytes
  }

  get remaining(): number {
    return this.#bytes.length - this.#position
  }

  byte(): number {
    const byte = this.#bytes[this.#position++]
    if (byte === undefined) throw damagedLinkError()
    return byte
  }

  uint(): number {
    let value = 0
    for (let group = 0; group < 5; group++) {
      const byte = this.byte()
      // Multiplied, not shifted, since a shift would turn values from 2 ** 31 up negative.
      value += (byte & 0x7f) * 128 ** group
      if (byte & 0x80) continue
      // A last group of zero is padding; refusing it leaves one form for each value.
      if (value > 0xffffffff || (group > 0 && byte === 0)) break
      return value
    }
    throw damagedLinkError()
  }

  number(): number | undefined {
    const code = this.uint()
    if (code === 0) return undefined
    if (code === 1) return Number.NaN
    if (code === 2) return this.#double()
    const decimals = code % 4
    if (decimals === 3) throw damagedLinkError()
    // Code 710 has remainder 2 and zigzag 176, so it reads as 88 / 100, or 0.88. Code 120 has
    // zigzag 29, which is odd, and reads as -15.
    const zigzag = Math.floor(code / 4) - 1
    return (zigzag % 2 === 0 ? zigzag / 2 : -(zigzag + 1) / 2) / 10 ** decimals
  }

  text(): string | undefined {
    // Zero stands for no text, and one for an empty text.
    const length = this.uint() - 1
    if (length < 0) return undefined
    try {
      return new TextDecoder('utf-8', { fatal: true, ignoreBOM: true }).decode(this.#take(length))
    } catch {
      throw damagedLinkError()
    }
  }

  /** A copy of the base with the changes that the writer found. */
  diff(base: object, fields: LinkFields): Record<string, unknown> {
    const mask = this.uint()
    if (mask >= 2 ** fields.length) throw damagedLinkError()
    // A deep clone, so that later edits cannot reach the shared codebook rows.
    const record = structuredClone(base) as Record<string, unknown>
    fields.forEach(([name, kind], bit) => {
      if (!(mask & (1 << bit))) return
      const value = this.#value(kind)
      if (value === undefined) delete record[name]
      else record[name] = value
    })
    return record
  }

  reference(rows: readonly object[], fields: LinkFields, base: object): Record<string, unknown> | undefined {
    const code = this.uint()
    if (code === 0) return undefined
    if (code === 1) return this.diff(base, fields)
    // Codes 14 and 15 both mean row 6; the odd one is followed by changes.
    const row = rows[Math.floor(code / 2) - 1]
    if (!row) throw damagedLinkError()
    return code % 2 === 1 ? this.diff(row, fields) : (structuredClone(row) as Record<string, unknown>)
  }

  #take(length: number): Uint8Array {
    if (length > this.remaining) throw damagedLinkError()
    this.#position += length
    return this.#bytes.subarray(this.#position - length, this.#position)
  }

  #double(): number {
    const bytes = this.#take(8)
    // The bytes are a view into a larger buffer, hence the offset.
    const value = new DataView(bytes.buffer, bytes.byteOffset, 8).getFloat64(0, true)
    if (!Number.isFinite(value)) throw damagedLinkError()
    return value
  }

  /** A byte that says what follows. */
  #mark(most: number): number {
    const mark = this.byte()
    if (mark > most) throw damagedLinkError()
    return mark
  }

  #value(kind: LinkValueKind): unknown {
    if (kind === 'number') return this.number()
    if (kind === 'text') return this.text()
    if (kind === 'texts') {
      const count = this.uint() - 1
      // Checked before the list is built.
      if (count > MAXIMUM_TEXTS) throw damagedLinkError()
      return count < 0 ? undefined : Array.from({ length: count }, () => this.text())
    }
    if (kind === 'boolean') return [undefined, false, true][this.#mark(2)]
    const length = kind === 'months' ? 12 : 2
    return this.#mark(1) === 0 ? undefined : Array.from({ length }, () => this.number())
  }
}
