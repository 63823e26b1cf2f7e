/*
 * Tallies how many settlements have each status in each section. Stored sections are counted as
 * they stand; the freezing status is worked out from the settlement's climate profile.
 */
import { freezingSection } from '@marlox/climate-selector'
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
    // Entries arise on first use, so a status that never occurs is absent, not zero.
    counts[section] ??= {}
    counts[section][status] = (counts[section][status] ?? 0) + 1
  }
  for (const { code, sections } of records) {
    for (const { id, status } of Object.values(sections)) count(id, status)
    // A settlement without a profile passes undefined here and is still counted.
    count('freezing', freezingSection(profiles.get(code)).status)
  }
  return counts
}
