import type { SettlementPlace } from '@marlox/climate-selector'
import { readStored, writeStored } from '@marlox/ui'

const STORAGE_KEY = 'marlox.settlement-reference.selection.v1'

const DEFAULT_PLACE: SettlementPlace = {
  code: 162525,
  id: 'osm:n296970004',
  locality: 'Алеканово',
  region: 'Рязанская область',
  district: 'Рязанский муниципальный округ',
  latitude: 54.6264236,
  longitude: 39.9789387,
  available: true,
  datasetVersion: 'ru-20261009-v1',
}

/** The place chosen last, or the first one that a new user sees. */
export function readStoredPlace(): SettlementPlace {
  try {
    const stored: unknown = JSON.parse(readStored(STORAGE_KEY) ?? '')
    return isPlace(stored) ? stored : DEFAULT_PLACE
  } catch {
    return DEFAULT_PLACE
  }
}

export function storePlace(place: SettlementPlace): void {
  writeStored(STORAGE_KEY, JSON.stringify(place))
}

/** Stores the place as the current release knows it, unless another tab has stored a later choice. */
export function refreshStoredPlace(chosen: SettlementPlace, refreshed: SettlementPlace): void {
  const stored = readStoredPlace()
  if (stored !== DEFAULT_PLACE && stored.id === chosen.id) storePlace(refreshed)
}

function isPlace(value: unknown): value is SettlementPlace {
  const place = value as Partial<SettlementPlace> | null
  return (
    typeof place?.id === 'string' &&
    typeof place.locality === 'string' &&
    typeof place.region === 'string' &&
    typeof place.available === 'boolean' &&
    (place.code === undefined || Number.isSafeInteger(place.code))
  )
}
