import type {
  ReferenceManifest,
  SectionId,
  SectionStatus,
  SettlementRecord,
} from '@marlox/climate-selector/reference-types'
import type { ClimateProfile } from '@marlox/climate-selector/types'

type Coverage = ReferenceManifest['coverage']

/** Settlements by section and status, the freezing depth included, which is calculated only when read. */
export function coverage(
  records: readonly SettlementRecord[],
  profiles: ReadonlyMap<number, ClimateProfile>,
): Coverage {
  const counts: Coverage = {}
  const count = (section: SectionId, status: SectionStatus) => {
    counts[section] ??= {}
    counts[section][status] = (counts[section][status] ?? 0) + 1
  }
  for (const { code, sections } of records) {
    for (const { id, status } of Object.values(sections)) count(id, status)
    count('freezing', freezingStatus(profiles.get(code)))
  }
  return counts
}

/** The depth d₀·√Mt holds down to 2.5 m; 0.23 m is the smallest d₀ (SP 22.13330.2016, 5.5.3). */
function freezingStatus(profile?: ClimateProfile): SectionStatus {
  const monthly = profile?.monthlyMeanTemperatureC
  if (!monthly) return 'missing'
  const frost = monthly.reduce((sum, temperature) => sum + Math.max(0, -temperature), 0)
  return 0.23 * Math.sqrt(frost) <= 2.5 ? 'ambiguous' : 'not-applicable'
}
