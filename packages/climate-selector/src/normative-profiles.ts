import climates from '../../../data/sp131-climate.json' with { type: 'json' }
import type { NormativeProfile } from './types.ts'

/** The climate table of SP 131.13330.2025, in the order of the norm. Large: import it where it is needed. */
export const NORMATIVE_PROFILES: readonly NormativeProfile[] = climates.map(
  ({ edition: _, ...profile }) => profile,
)
