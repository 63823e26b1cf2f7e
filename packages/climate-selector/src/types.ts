/** A settlement's identity, as the search offers it and as pages remember it. */
export interface SettlementPlace {
  id: string
  /** Absent, or 0, for a row of the climate table that is bound to no settlement. */
  code?: number
  /** Row of the normative climate table, when the settlement is itself a station of it. */
  spId?: string
  locality: string
  aliases?: string[]
  region: string
  district?: string
  latitude?: number
  longitude?: number
  population?: number
  /** Climate version that the place belongs to. */
  datasetVersion?: string
  /** Whether a climate of the place can be had. */
  available: boolean
}

/** Design values of one station of SP 131.13330.2025. */
export interface NormativeProfile {
  id: string
  locality: string
  region: string
  country: string
  /** Coldest five days, probability 0.92. */
  coldFiveDayC: number
  /** Days with a daily mean at or below 8 °C. */
  heatingPeriodDays: number
  heatingPeriodMeanC: number
  coldMonthHumidityPct: number
  source: string
  /** January first; some stations have no monthly values. */
  monthlyMeanTemperatureC?: number[]
  monthlyVaporPressureHpa?: number[]
}

type ClimateSourceKind = 'sp' | 'era5' | 'era5-corrected'

/** A settlement's climate, ready to calculate with. */
export interface ClimateProfile extends NormativeProfile {
  sourceKind: ClimateSourceKind
  settlementCode?: number
  datasetVersion?: string
  latitude?: number
  longitude?: number
  district?: string
  qualityFlags?: string[]
  /** First and last year of the averaging period. */
  period?: [number, number]
}

/** A climate as a calculator keeps it. */
export interface GivenClimate
  extends Omit<
    NormativeProfile,
    'id' | 'region' | 'country' | 'monthlyMeanTemperatureC' | 'monthlyVaporPressureHpa'
  > {
  /** One's own has none. */
  id?: string
  region?: string
  country?: string
  /** The user changed values, or entered all of them. */
  manual?: boolean
  sourceKind?: ClimateSourceKind
  monthlyMeanTemperatureC?: readonly number[]
  monthlyVaporPressureHpa?: readonly number[]
}

export interface SettlementSearchResult {
  options: SettlementPlace[]
  note?: string
}

export interface ClimateSearchRequest {
  id: number
  query: string
  /** Ids of the places chosen lately, newest first. */
  recent: string[]
}

/** Carries every further field of the service's answer. */
export interface ClimateSearchReply extends SettlementSearchResult {
  id: number
  error?: string
}
