import { isPositiveWhole } from '@marlox/ventilation-core'
import type { TypedMeasurement } from '../../shell/command-bus.ts'

/** A length is a whole number of millimetres above 0. */
export function typedLengthM({ valueMm }: TypedMeasurement): number | undefined {
  return isPositiveWhole(valueMm) ? valueMm / 1000 : undefined
}
