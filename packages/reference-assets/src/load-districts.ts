import listed from '../../../data/load-districts.json' with { type: 'json' }

export type Load = 'snow' | 'wind' | 'ice'

/** What published tables read off the norm's map for a place: one district, or several where they differ. */
type DistrictReading = { tableK?: boolean } & (
  | { district: string; copies: number; variants?: undefined }
  | { district?: undefined; variants: string[] }
)

/** A line of data/load-districts.json. */
export interface DistrictPlace extends Partial<Record<Load, DistrictReading>> {
  locality: string
  region: string
  latitude: number
  longitude: number
}

export const DISTRICT_PLACES = listed as readonly DistrictPlace[]

/** The districts of SP 20.13330.2016 in rising order, with their values. */
export const DISTRICT_VALUES: Record<Load, Readonly<Record<string, number>>> = {
  /** Sg, kPa (table 10.1). */
  snow: { I: 0.5, II: 1, III: 1.5, IV: 2, V: 2.5, VI: 3, VII: 3.5, VIII: 4 },
  /** w₀, kPa (table 11.1). */
  wind: { Ia: 0.17, I: 0.23, II: 0.3, III: 0.38, IV: 0.48, V: 0.6, VI: 0.73, VII: 0.85 },
  /** b, mm (table 12.1). */
  ice: { I: 3, II: 5, III: 10, IV: 15, V: 20 },
}

export const LOAD_UNITS: Record<Load, string> = { snow: 'кПа', wind: 'кПа', ice: 'мм' }

/** Table 12.1 gives only a least thickness for its first and last district. */
export function isLeastValue(load: Load, district: string): boolean {
  return load === 'ice' && (district === 'I' || district === 'V')
}

/** The value of a district in words, without its unit. */
export function districtValueText(load: Load, district: string): string {
  const figure = String(DISTRICT_VALUES[load][district]).replace('.', ',')
  return isLeastValue(load, district) ? `не менее ${figure}` : figure
}
