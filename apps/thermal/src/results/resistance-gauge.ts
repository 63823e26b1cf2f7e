import { type ResistanceTone, resistanceTone } from '@marlox/thermal-core'
import { nonNegativeOrNone } from './non-negative.ts'

/** Where the resistance and its requirements stand on one scale that starts at 0; all in m²·K/W. */
export interface ResistanceGauge {
  /** The right end of the scale. */
  maximum?: number
  /** Places on the scale, from 0 to 1. */
  actualRatio?: number
  sanitaryRatio?: number
  conditionalRatio?: number
  requiredRatio?: number
  meetsRequirement: boolean
  tone: ResistanceTone
}

export function resistanceGauge(
  actual: number | undefined,
  sanitary: number | undefined,
  required: number | undefined,
  conditional: number | undefined,
  certain?: number,
): ResistanceGauge {
  const resistance = nonNegativeOrNone(actual)
  const requirement = nonNegativeOrNone(required)
  if (resistance === undefined || !requirement) return { meetsRequirement: false, tone: 'muted' }

  // The mark of the requirement never stands at the very end.
  const maximum = Math.max(resistance, 1.2 * requirement)
  const ratio = (value: number | undefined) => {
    const known = nonNegativeOrNone(value)
    return known === undefined ? undefined : Math.min(1, known / maximum)
  }
  return {
    maximum,
    actualRatio: ratio(resistance),
    sanitaryRatio: ratio(sanitary),
    conditionalRatio: ratio(conditional),
    requiredRatio: ratio(requirement),
    meetsRequirement: resistance >= requirement,
    tone: resistanceTone(resistance, sanitary ?? Number.NaN, requirement, certain),
  }
}
