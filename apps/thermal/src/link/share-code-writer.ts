/*
 * Turns values into the bytes that `ShareCodeReader` takes back. All output passes through `byte`,
 * which enforces the size limit, and most values are built on `uint`. Records are written as their
 * differences from a base or a codebook row, so a catalogue material without changes costs one
 * small number. The codes 0, 1 and 2 are reserved in `number` for undefined, NaN and a double that
 * follows.
 */
import { damagedLinkError } from './link-errors.ts'
import { type LinkFields, type LinkValueKind, sameLinkValue } from './link-fields.ts'
import { MAXIMUM_TEXTS, SHARE_CODE_LIMIT } from './link-limits.ts'

const DOUBLE_FOLLOWS = 2

/** One code for a number of up to two decimals; any other follows its code in full. */
function numberCode(value: number): number {
  if (Number.isNaN(value)) return 1
  // Has to come before the loop: -0 would pass there as a plain 0 and lose its sign.
  if (Object.is(value, -0)) return DOUBLE_FOLLOWS
  for (const decimals of [0, 1, 2]) {
    const scale = 10 ** decimals
    // Rounding absorbs the error of the product: 0.29 * 100 falls just short of 29. The test by
    // division below then admits only values that the reader's same division restores exactly.
    const scaled = Math.round(value * scale)
    const zigzag = scaled >= 0 ? 2 * scaled : -2 * scaled - 1
    // The bound keeps the largest code below 2 ** 31. The remainder modulo 4 carries the decimals,
    // so 1.5 gives 4 + 4 * 30 + 1, or 125.
    if (zigzag < 536_870_911 && scaled / scale === value) return 4 + 4 * zigzag + decimals
  }
  return DOUBLE_FOLLOWS
}

/** A record of this page, read by the names of a field list. */
type Fields = object

function fieldOf(record: Fields, name: string): unknown {
  return (record as Readonly<Record<string, unknown>>)[name]
}

function listOf(value: unknown, fits: (length: number) => boolean): readonly unknown[] {
  if (!Array.isArray(value) || !fits(value.length)) throw damagedLinkError()
  return value
}

/** Collects the bytes of a share code. */
export class ShareCodeWriter {
  readonly bytes: number[] = []

  byte(value: number): void {
    if (this.bytes.length >= SHARE_CODE_LIMIT) throw new Error('Расчёт слишком большой для ссылки.')
    this.bytes.push(value)
  }

  /** Seven bits a byte, the lowest first. */
  uint(value: number): void {
    if (!Number.isInteger(value) || value < 0 || value > 0xffffffff) throw damagedLinkError()
    let rest = value
    while (rest > 0x7f) {
      this.byte((rest & 0x7f) | 0x80)
      // Division, because `>>` would treat values from 2 ** 31 up as negative.
      rest = Math.floor(rest / 128)
    }
    this.byte(rest)
  }

  number(value: unknown): void {
    if (value === undefined) this.uint(0)
    else if (typeof value !== 'number' || Math.abs(value) === Number.POSITIVE_INFINITY)
      throw damagedLinkError()
    else {
      const code = numberCode(value)
      this.uint(code)
      if (code === DOUBLE_FOLLOWS) this.#double(value)
    }
  }

  text(value: unknown): void {
    if (value === undefined) {
      this.uint(0)
      return
    }
    if (typeof value !== 'string') throw damagedLinkError()
    const encoded = new TextEncoder().encode(value)
    // The length counts UTF-8 bytes, not characters, and is raised by one to leave zero for
    // undefined.
    this.uint(encoded.length + 1)
    for (const byte of encoded) this.byte(byte)
  }

  /** The fields in which a record departs from what the reader starts with. */
  diff(record: Fields, base: Fields, fields: LinkFields): void {
    const changed = fields.map(([name]) => !sameLinkValue(fieldOf(record, name), fieldOf(base, name)))
    // Bit n stands for the field at position n, so both sides need the same list in the same
    // order. A sum of powers stays positive where a shift into bit 31 would not.
    this.uint(changed.reduce((mask, isChanged, bit) => mask + (isChanged ? 2 ** bit : 0), 0))
    fields.forEach(([name, kind], bit) => {
      if (changed[bit]) this.#value(fieldOf(record, name), kind)
    })
  }

  /** A record by its position in the codebook, with its changes; one from outside is written as changes. */
  reference(
    record: ({ id?: string } & Fields) | undefined,
    rows: readonly Fields[],
    codes: ReadonlyMap<string, number>,
    fields: LinkFields,
    base: Fields,
  ): void {
    if (!record) {
      this.uint(0)
      return
    }
    const position = record.id === undefined ? undefined : codes.get(record.id)
    if (position === undefined) {
      this.uint(1)
      this.diff(record, base, fields)
      return
    }
    const row = rows[position]!
    const isChanged = fields.some(([name]) => !sameLinkValue(fieldOf(record, name), fieldOf(row, name)))
    // Position 6 gives 14 unchanged and 15 with changes. Adding one to the position keeps 0 and 1
    // free for the two cases above.
    this.uint(2 * (position + 1) + (isChanged ? 1 : 0))
    if (isChanged) this.diff(record, row, fields)
  }

  #double(value: number): void {
    const double = new DataView(new ArrayBuffer(8))
    double.setFloat64(0, value, true)
    for (let index = 0; index < 8; index++) this.byte(double.getUint8(index))
  }

  #value(value: unknown, kind: LinkValueKind): void {
    if (kind === 'number') this.number(value)
    else if (kind === 'text') this.text(value)
    else if (kind === 'texts') this.#texts(value)
    else if (value === undefined) this.byte(0)
    else if (kind === 'boolean') this.byte(value ? 2 : 1)
    else {
      const length = kind === 'months' ? 12 : 2
      this.byte(1)
      // The length is not written, so a list of another length would shift everything the reader
      // takes after it.
      for (const number of listOf(value, actual => actual === length)) this.number(number)
    }
  }

  #texts(value: unknown): void {
    if (value === undefined) {
      this.uint(0)
      return
    }
    const texts = listOf(value, length => length <= MAXIMUM_TEXTS)
    this.uint(texts.length + 1)
    for (const text of texts) this.text(text)
  }
}
