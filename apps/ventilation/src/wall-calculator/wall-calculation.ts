import type { EnvelopeInput } from '@marlox/thermal-core'
import type { EnvelopeCalculation } from '@marlox/ventilation-core'

/** A construction with its result. */
export type Calculated = Pick<EnvelopeCalculation, 'input' | 'result'>

/** What the calculator hands to the walls. */
export type WallCalculation = Omit<EnvelopeCalculation, 'overriddenFields'>

/** The working input, for the parts of the form that edit it. */
export interface InputProps {
  input: EnvelopeInput
  setInput: (change: (previous: EnvelopeInput) => EnvelopeInput) => void
}

export function wallCalculation({ input, result }: Calculated): WallCalculation {
  const { methodVersion, climateCatalogVersion } = result
  return structuredClone({ input, result, methodVersion, climateCatalogVersion })
}
