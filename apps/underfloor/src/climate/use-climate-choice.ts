/*
 * Keeps the chosen climate and its status, and passes each change to the parent through one
 * function, `report`. Restoring the stored settlement, a new choice and the progress of a search
 * all end there. A ref marks a restore that is still awaited, and any other report clears it, so a
 * late restore cannot replace what the user did meanwhile.
 */
import type { SettlementPlace } from '@marlox/climate-selector'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { loadClimate, readChosenSettlement, writeChosenSettlement } from './chosen-settlement.ts'
import type { Climate, ClimateStripStatus } from './strip-status.ts'

/** The strip's climate and status. The stored settlement is restored at the start, unless the user is quicker. */
export function useClimateChoice(onStateChange: (status: ClimateStripStatus) => void) {
  // It outlasts a choice that fails or is given up.
  const [climate, setClimate] = useState<Climate>()
  const [strip, setStrip] = useState<ClimateStripStatus>({ status: 'unavailable' })
  const isRestoring = useRef(false)

  function report(next: ClimateStripStatus) {
    // Any report ends the wait for the restore, whoever makes it.
    isRestoring.current = false
    if (next.status === 'ready') setClimate(next.profile)
    setStrip(next)
    onStateChange(next)
  }

  // Lets the effect run once at mounting and still call the latest `onStateChange`.
  const reportRestore = useEffectEvent(report)
  useEffect(() => {
    const stored = readChosenSettlement()
    reportRestore({ status: stored ? 'loading' : 'unavailable' })
    if (!stored) return
    // Must follow the loading report, because `report` itself clears this flag.
    isRestoring.current = true
    // The flag is read when the loading ends, not when it starts. No rejection needs handling
    // here, as `restoredStatus` turns a failure into a status.
    void restoredStatus(stored).then(status => isRestoring.current && reportRestore(status))
    // After unmounting, a finished load reports nothing.
    return () => {
      isRestoring.current = false
    }
  }, [])

  return {
    climate,
    strip,
    choose(profile: Climate, option: SettlementPlace) {
      writeChosenSettlement(option)
      report({ status: 'ready', profile })
    },
    // A cancelled search returns to the last climate if there is one, so giving up a search brings
    // back the earlier figures.
    followSearch(kind: 'loading' | 'error' | 'cancelled', message = '') {
      if (kind === 'loading') report({ status: kind })
      else if (kind === 'error') report({ status: kind, message })
      else report(climate ? { status: 'ready', profile: climate } : { status: 'unavailable' })
    },
  }
}

async function restoredStatus(option: SettlementPlace): Promise<ClimateStripStatus> {
  try {
    return { status: 'ready', profile: await loadClimate(option) }
  } catch (failure) {
    // A failure that is no `Error`, or has an empty message, falls through to the general text
    // below.
    const message = failure instanceof Error && failure.message
    return { status: 'error', message: message || 'Не удалось восстановить выбор населённого пункта' }
  }
}
