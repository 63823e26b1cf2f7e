import { validDatasetVersion } from './dataset-version.ts'
import { fetchSettlementApi } from './fetch-settlement-api.ts'
import type { ReferenceManifest, SettlementRecord } from './reference-types.ts'
import type { SettlementPlace } from './types.ts'

const NO_ROW = 'У пункта нет своей строки в таблицах СП 131.13330.2025.'

/** Why a place has no climate, in the words of the reference, which also name the nearest places that have one. */
export async function missingClimateReason({ code }: SettlementPlace): Promise<string> {
  if (!code) return NO_ROW
  try {
    const { version } = await fetchSettlementApi(
      'manifest',
      (answer): answer is ReferenceManifest =>
        validDatasetVersion((answer as ReferenceManifest | null)?.version),
      false,
    )
    const { sections } = await fetchSettlementApi(
      `record?version=${encodeURIComponent(version)}&code=${code}`,
      (answer): answer is SettlementRecord => (answer as SettlementRecord | null)?.code === code,
    )
    return sections.climate?.notes.join(' ') || NO_ROW
  } catch {
    // The reason holds without its neighbours.
    return NO_ROW
  }
}
