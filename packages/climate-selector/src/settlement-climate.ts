import { validClimateProfile } from './climate-profile.ts'
import { validDatasetVersion, validSettlementCode } from './dataset-version.ts'
import { fetchSettlementApi } from './fetch-settlement-api.ts'
import { missingClimateReason } from './missing-climate.ts'
import { NORMATIVE_PROFILES } from './normative-profiles.ts'
import type { ClimateProfile, NormativeProfile, SettlementPlace } from './types.ts'

function isWithin(value: number | undefined, bound: number): boolean {
  return value !== undefined && Math.abs(value) <= bound
}

/** The computed climate of one settlement in one release of the climate data. */
export async function fetchSettlementProfile(code: number, version: string): Promise<ClimateProfile> {
  if (!validSettlementCode(code) || !validDatasetVersion(version))
    throw new Error('Некорректный код населённого пункта.')
  return fetchSettlementApi(
    `profile?version=${encodeURIComponent(version)}&code=${code}`,
    (answer): answer is ClimateProfile =>
      validClimateProfile(answer) &&
      answer.settlementCode === code &&
      answer.datasetVersion === version &&
      isWithin(answer.latitude, 90) &&
      isWithin(answer.longitude, 180),
  )
}

function isNormativeProfile(answer: unknown, id: string): answer is NormativeProfile {
  const profile = { ...(answer as NormativeProfile | null), sourceKind: 'sp' }
  return profile.id === id && validClimateProfile(profile)
}

/** The climate of a place that the user chose: that of its station in the norm, else the computed one. */
export async function fetchOptionClimate(
  option: SettlementPlace,
): Promise<ClimateProfile | NormativeProfile> {
  const { code, datasetVersion } = option
  const stationId = option.spId ?? option.id
  if (NORMATIVE_PROFILES.some(profile => profile.id === stationId)) {
    const profile = await fetchSettlementApi(
      `normative?id=${encodeURIComponent(stationId)}`,
      answer => isNormativeProfile(answer, stationId),
      false,
    )
    if (!code || !datasetVersion) return profile
    const { latitude, longitude, district } = option
    return {
      ...profile,
      sourceKind: 'sp',
      settlementCode: code,
      datasetVersion,
      latitude,
      longitude,
      district,
    }
  }
  if (!option.available || !code || !datasetVersion) throw new Error(await missingClimateReason(option))
  return fetchSettlementProfile(code, datasetVersion)
}
