import { greatestCommonDivisor } from '../order/lengths.ts'
import type { MaterialModel } from './material-model.ts'

const LARGEST_BIT_SET = 100_000

/** set |= set << shift */
function orShifted(bits: Uint32Array, shift: number): void {
  const words = shift >>> 5
  const rest = shift & 31
  for (let index = bits.length - 1; index >= words; index--) {
    const high = bits[index - words]!
    const low = rest > 0 && index > words ? bits[index - words - 1]! >>> (32 - rest) : 0
    bits[index]! |= (high << rest) | low
  }
}

/**
 * The largest sum of (size + kerf) over pieces of the material that fits each of the rooms: a bounded subset
 * sum over a bit set scaled by the common divisor. A room too large for that scale gives itself.
 */
export function largestFills(
  { sizes, initialCounts }: MaterialModel,
  rooms: Float64Array,
  kerf: number,
): Float64Array {
  const unit = sizes.reduce((divisor, size) => greatestCommonDivisor(divisor, size + kerf), 0)
  if (unit === 0) return new Float64Array(rooms.length)
  const cellsOf = (room: number) => Math.floor(room / unit)
  const cells = rooms.reduce((most, room) => {
    const own = cellsOf(room)
    return own > LARGEST_BIT_SET ? most : Math.max(most, own)
  }, 0)
  const reachable = new Uint32Array((cells >>> 5) + 1)
  reachable[0] = 1
  for (let group = 0; group < sizes.length; group++) {
    const weight = (sizes[group]! + kerf) / unit
    let left = Math.min(initialCounts[group]!, Math.floor(cells / weight))
    for (let chunk = 1; left > 0; chunk *= 2) {
      const pieces = Math.min(chunk, left)
      orShifted(reachable, pieces * weight)
      left -= pieces
    }
  }
  return rooms.map(room => {
    let cell = cellsOf(room)
    if (cell > LARGEST_BIT_SET) return room
    while (cell > 0 && !((reachable[cell >>> 5]! >>> (cell & 31)) & 1)) cell--
    return cell * unit
  })
}
