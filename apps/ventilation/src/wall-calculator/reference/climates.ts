import type { NormativeProfile } from '@marlox/climate-selector'
import { NORMATIVE_PROFILES } from '@marlox/climate-selector/normative-profiles'

export const WALL_CLIMATES: readonly NormativeProfile[] = NORMATIVE_PROFILES.toSorted((first, second) =>
  first.id < second.id ? -1 : 1,
)

export const STARTING_PLACE = WALL_CLIMATES.find(({ locality }) => locality === 'Москва')!

/** Of the outside air of a new calculation, %. Its place has another. */
export const STARTING_HUMIDITY_PCT = 84
