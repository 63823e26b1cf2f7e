import type { SettlementPlace } from '@marlox/climate-selector'
import { fetchOptionClimate } from '@marlox/climate-selector/settlement-climate'
import { readStored, removeStored, writeStored } from '@marlox/ui'
import { storedRecord } from '../state/state-storage.ts'
import type { Climate } from './strip-status.ts'

const SELECTION_KEY = 'marlox.underfloor-climate-selection.v1'

/** This page's settlement. In the storage another tab may have replaced it. */
let chosen: SettlementPlace | undefined

/** Beyond its id, a damaged record shows when its climate is asked for. */
export function readChosenSettlement(): SettlementPlace | undefined {
  const stored = storedRecord(readStored(SELECTION_KEY))
  chosen = typeof stored.id === 'string' ? (stored as unknown as SettlementPlace) : undefined
  return chosen
}

/** A choice that the storage refuses still holds until the page is closed. */
export function writeChosenSettlement(option = chosen): void {
  chosen = option
  if (option) writeStored(SELECTION_KEY, JSON.stringify(option))
  else removeStored(SELECTION_KEY)
}

/** The climate of a place, chosen just now or restored; it fails unless a floor can be calculated with it. */
export async function loadClimate(option: SettlementPlace): Promise<Climate> {
  const climate = await fetchOptionClimate(option)
  if (!climate.id || !Number.isFinite(climate.coldFiveDayC)) {
    throw new Error('Нет расчётной температуры выбранного населённого пункта')
  }
  return climate
}
