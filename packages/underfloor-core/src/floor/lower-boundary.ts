import { isFiniteNumber } from '../numbers.ts'
import type { FloorSection } from './floor-section.ts'

/** The first zone of a floor on ground, m²·K/W (SP 50.13330.2024, table Г.3). */
export const GROUND_RESISTANCE = 2.1

/** What lies under the last layer: a temperature behind a series resistance. */
interface LowerBoundary {
  /** NaN when there is an issue. */
  temperatureC: number
  resistance: number
  issue?: string
}

export function lowerBoundaryOf(input: FloorSection & { outdoorC?: number }): LowerBoundary {
  if (input.lowerBoundary !== 'ground') return { temperatureC: input.airBelowC, resistance: 0 }
  if (isFiniteNumber(input.outdoorC)) return { temperatureC: input.outdoorC, resistance: GROUND_RESISTANCE }
  return {
    temperatureC: Number.NaN,
    resistance: GROUND_RESISTANCE,
    issue: 'Для грунта нужна расчётная внешняя температура',
  }
}
