import { greatestCommonDivisor } from '../order/lengths.ts'
import type { MaterialModel } from './material-model.ts'

const largestBitSet = 100_000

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
 * The largest sum of (size + kerf) over pieces of the material that fits the room: a bounded subset sum
 * over a bit set scaled by the common divisor. Too fine a scale gives the room itself.
 */
export function largestFill({ sizes, initialCounts }: MaterialModel, room: number, kerf: number): number {
  const unit = sizes.reduce((divisor, size) => greatestCommonDivisor(divisor, size + kerf), 0)
  if (unit === 0) return 0
  const cells = Math.floor(room / unit)
  if (cells > largestBitSet) return room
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
  for (let cell = cells; cell > 0; cell--) {
    if ((reachable[cell >>> 5]! >>> (cell & 31)) & 1) return cell * unit
  }
  return 0
}
