import { useSearchBox } from '@marlox/ui'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { missingClimateReason } from '../missing-climate.ts'
import { placeLabel } from '../place-label.ts'
import { ClimateSearchClient } from '../search/climate-search-client.ts'
import { searchEmbeddedProfiles } from '../search/search-embedded-profiles.ts'
import type { SettlementPlace } from '../types.ts'
import { SettlementSearchBox } from './settlement-search-box.tsx'
import { useRecentPlaces } from './use-recent-places.ts'

const SEARCH_DELAY_MS = 120

interface ClimateSearchProps<Climate> {
  /** The place whose climate is in use; another one replaces what was typed. */
  place: { id?: string; locality: string }
  load: (option: SettlementPlace) => Promise<Climate>
  onChoose: (climate: Climate, option: SettlementPlace) => void
  /** Where the ids of the last choices are kept. */
  recentKey: string
  /** The places offered when the search itself fails. */
  offline: readonly Omit<SettlementPlace, 'available'>[]
  /** What to do instead, said when a place without a climate is pressed. */
  withoutClimateAdvice: string
  emptyText: string
  /** Told when one begins to look for another place. */
  onOpen?: () => void
  /** Told about a choice that starts, fails or is given up by typing. */
  onStatus?: (kind: 'loading' | 'error' | 'cancelled', message?: string) => void
  /** Told whether another place may yet be taken from what was typed or chosen. */
  onBusy?: (busy: boolean) => void
}

/** The settlement box of a calculator: finds a place and fetches its climate. */
export function ClimateSearch<Climate>({
  place,
  load,
  onChoose,
  recentKey,
  offline,
  withoutClimateAdvice,
  emptyText,
  onOpen,
  onStatus,
  onBusy,
}: ClimateSearchProps<Climate>) {
  const placeKey = `${place.id}\n${place.locality}`
  const [shownPlace, setShownPlace] = useState(placeKey)
  const { close, box } = useSearchBox(place.locality)
  const { open, query } = box
  const [recent, remember] = useRecentPlaces(recentKey)
  const [options, setOptions] = useState<SettlementPlace[]>([])
  const [status, setStatus] = useState('')
  const [fault, setFault] = useState('')
  const [searching, setSearching] = useState(false)
  const [choosing, setChoosing] = useState(false)
  const client = useRef<ClimateSearchClient>(undefined)
  const latestChoice = useRef(0)
  const latestMissing = useRef<SettlementPlace>(undefined)

  if (shownPlace !== placeKey) {
    setShownPlace(placeKey)
    close()
    setChoosing(false)
    setFault('')
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: a choice under way is void once the place changes
  useEffect(() => {
    latestChoice.current++
  }, [placeKey])

  const tellOpen = useEffectEvent(() => onOpen?.())
  useEffect(() => {
    if (open) tellOpen()
  }, [open])

  useEffect(() => onBusy?.(open || choosing), [open, choosing, onBusy])

  useEffect(() => {
    client.current = new ClimateSearchClient()
    return () => {
      latestChoice.current++
      client.current?.dispose()
    }
  }, [])

  useEffect(() => {
    if (!open) return
    let current = true
    setSearching(true)
    const show = (found: SettlementPlace[], note = '') => {
      if (!current) return
      setOptions(found)
      setStatus(note)
      setSearching(false)
    }
    const timer = setTimeout(() => {
      client.current!.request(query, recent).then(
        reply => show(reply.options, reply.note),
        failure => {
          if (failure?.name !== 'AbortError') {
            const found = searchEmbeddedProfiles(offline, query, recent)
            show(
              found.map(profile => ({ ...profile, available: true })),
              'Не удалось загрузить расширенный поиск. Доступны пункты СП.',
            )
          }
        },
      )
    }, SEARCH_DELAY_MS)
    return () => {
      current = false
      clearTimeout(timer)
    }
  }, [open, query, recent, offline])

  async function explainMissing(option: SettlementPlace) {
    const choice = latestChoice.current
    latestMissing.current = option
    const reason = await missingClimateReason(option)
    if (choice === latestChoice.current && latestMissing.current === option)
      setStatus(`${reason} ${withoutClimateAdvice}`)
  }

  async function choose(option: SettlementPlace) {
    if (!option.available) {
      await explainMissing(option)
      return
    }
    const choice = ++latestChoice.current
    setChoosing(true)
    setFault('')
    onStatus?.('loading')
    try {
      const climate = await load(option)
      if (choice !== latestChoice.current) return
      onChoose(climate, option)
      // Not every search that offers the places chosen last knows those of the map.
      remember(option.spId ?? option.id)
      close()
    } catch (failure) {
      if (choice !== latestChoice.current) return
      const message = (failure instanceof Error && failure.message) || 'Не удалось загрузить климат.'
      setFault(message)
      onStatus?.('error', message)
    } finally {
      if (choice === latestChoice.current) setChoosing(false)
    }
  }

  const busy = searching || choosing
  return (
    <SettlementSearchBox
      {...box}
      onQuery={text => {
        latestChoice.current++
        setChoosing(false)
        setFault('')
        onStatus?.('cancelled')
        setOptions([])
        box.onQuery(text)
      }}
      onEscape={() => {
        setFault('')
        close()
      }}
      options={options.map(option => ({
        id: option.id,
        locality: option.locality,
        detail: placeLabel(option, options) + (option.available ? '' : ' · Нет в таблицах СП 131'),
        unavailable: !option.available,
      }))}
      onChoose={index => void choose(options[index]!)}
      busy={busy}
      fault={fault}
      head={busy && 'Загрузка…'}
      emptyText={emptyText}
      foot={fault || status}
    />
  )
}
