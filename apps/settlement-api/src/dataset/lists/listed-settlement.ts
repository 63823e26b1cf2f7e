import type { NormativeProfile } from '@marlox/climate-selector/types'

/** A line of data/settlements.json. */
export interface ListedSettlement {
  code: number
  id: string
  locality: string
  region: string
  capital?: boolean
  aliases?: string[]
  district?: string
  latitude: number
  longitude: number
  population?: number
  spId?: string
  snow?: { sg: number; norm: string }
  /** Points on the maps А, В and С; null is the list's dash. */
  seismic?: { a: number | null; b: number | null; c: number | null; norm: string }
  light?: { group: number; norm: string }
  road?: { zone: string; norm: string }
}

/** A line of data/sp131-climate.json. */
export type ListedClimate = NormativeProfile & { edition?: string }

/** A line of data/road-zones.json. */
export interface ListedRoadZone {
  region: string
  zone: string
  /** The norm's own name for the area that the region is taken to be. */
  named: string
  norm: string
}
