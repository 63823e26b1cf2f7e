import type { ClimateProfile, NormativeProfile, SettlementPlace, SettlementSearchResult } from './types.ts'

export type SectionId =
  'climate' | 'seismic' | 'snow' | 'wind' | 'ice' | 'moisture' | 'light' | 'freezing' | 'road' | 'geology'

export type SectionStatus = 'available' | 'ambiguous' | 'missing' | 'not-applicable'

export interface ReferenceSource {
  id: string
  title: string
  url: string
  edition: string
  method: 'table' | 'map' | 'calculation' | 'overview' | 'gazetteer'
  page?: number | string
  note?: string
  sha256?: string
}

export interface LegendEntry {
  /** Equals a category of the layer's map. */
  value: number
  label: string
  /** `#` and six hexadecimal digits. */
  color: string
}

export interface MapGuide {
  /** Pairs of longitude and latitude. */
  points: [number, number][]
  label?: string
}

/** A thematic map of the reference. */
export interface MapLayer {
  id: string
  title: string
  /** `<reference version>/maps/<name>.kvz` */
  file: string
  source: string
  legend: LegendEntry[]
  note: string
  guides?: MapGuide[]
}

export interface Capital {
  code: number | null
  name: string
  latitude: number
  longitude: number
}

/** What one release of the reference holds and where it comes from. */
export interface ReferenceManifest {
  version: string
  climateVersion: string
  total: number
  shardSize: number
  sources: ReferenceSource[]
  layers: MapLayer[]
  coverage: Partial<Record<SectionId, Partial<Record<SectionStatus, number>>>>
  capitals: Capital[]
  lightCoefficientRows?: { opening: string; orientation: string }[]
}

export interface SectionValue {
  label: string
  value: number | string | null
  unit?: string
  note?: string
  status?: SectionStatus
}

export interface GeologyProcess {
  id: string
  title: string
  layer: string
  value?: string | null
  status: SectionStatus
  alternatives?: string[]
  source?: string
}

/** One group of construction conditions of a settlement. */
export interface ReferenceSection {
  id: SectionId
  status: SectionStatus
  values: SectionValue[]
  sources: string[]
  notes: string[]
  layers?: string[]
  climate?: ClimateProfile
  moisture?: { conditions: { regime: string; condition?: string | null }[] }
  geology?: { processes: GeologyProcess[] }
  /** One value for each of the manifest's `lightCoefficientRows`. */
  light?: { coefficients: { group: number; values: (number | null)[] }[] }
  road?: { candidates: string[]; subzoneStatus: string }
}

/** Everything that the reference knows of one settlement. */
export interface SettlementRecord {
  code: number
  latitude: number
  longitude: number
  settlement: SettlementPlace
  terrain?: string
  sections: Partial<Record<SectionId, ReferenceSection>>
}

export interface ClimateManifest {
  version: string
  settlements: number
  availableProfiles: number
}

/** What an open settlement database answers, for those who load its module only when they run. */
export interface SettlementSource {
  readonly schema: number
  readonly reference: ReferenceManifest
  readonly climate: ClimateManifest
  readonly indexAttached: boolean
  attachSearchIndex(): void
  search(query: string, recent: readonly string[]): SettlementSearchResult
  row(
    table: 'records' | 'profiles',
    version: string | undefined,
    code: number,
  ): SettlementRecord | ClimateProfile | undefined
  normative(id: string | undefined, revision: string | undefined): NormativeProfile | undefined
  close(): void
}
