import { type NormativeProfile, normalizeClimateQuery } from '@marlox/climate-selector'
import { SettlementSearchBox, useRecentPlaces } from '@marlox/climate-selector/views'
import { RECENT_CLIMATES_KEY } from '@marlox/thermal-core'
import { WALL_CLIMATES } from '../reference/climates.ts'
import { useSearchBox } from '../use-search-box.ts'
import type { InputProps } from '../wall-calculation.ts'

const ENTRY_LIMIT = 8

export function WallClimateSearch({ input: { climate }, setInput }: InputProps) {
  const { typed, close, box } = useSearchBox(`${climate.locality}, ${climate.region}`)
  const [recentIds, remember] = useRecentPlaces(RECENT_CLIMATES_KEY)
  const wanted = normalizeClimateQuery(typed ?? '')
  // Before the first choice the place in use stands in for the recent ones.
  const offeredIds = typed === undefined && profilesById(recentIds).length === 0 ? [climate.id] : recentIds
  const entries = wanted === '' ? profilesById(offeredIds) : profilesMatching(wanted)

  function choose(profile: NormativeProfile) {
    setInput(previous => ({
      ...previous,
      outsideTemperatureC: profile.coldFiveDayC,
      outsideHumidityPct: profile.coldMonthHumidityPct,
      climate: structuredClone(profile),
    }))
    remember(profile.id)
    close()
  }

  return (
    <SettlementSearchBox
      {...box}
      options={entries.map(({ id, locality, region }) => ({ id, locality, detail: region }))}
      onChoose={index => choose(entries[index]!)}
      foot={entries.length === 0 && 'Пункт не найден. Используйте ручные параметры.'}
    />
  )
}

/** The thermal calculator also remembers places that the norm does not have. */
function profilesById(ids: readonly (string | undefined)[]): NormativeProfile[] {
  return ids.flatMap(id => WALL_CLIMATES.find(profile => profile.id === id) ?? [])
}

function profilesMatching(wanted: string): NormativeProfile[] {
  return WALL_CLIMATES.filter(({ locality, region }) =>
    normalizeClimateQuery(`${locality} ${region}`).includes(wanted),
  ).slice(0, ENTRY_LIMIT)
}
