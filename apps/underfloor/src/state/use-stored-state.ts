import { registerSaveBeforeRestart } from '@marlox/product-shell'
import { pageStorage } from '@marlox/ui'
import { type Dispatch, type SetStateAction, useEffect, useEffectEvent, useState } from 'react'
import { writeChosenSettlement } from '../climate/chosen-settlement.ts'
import { readUnderfloorState, STATE_KEY, writeUnderfloorState } from './state-storage.ts'

const CHANGED_ELSEWHERE = 'Настройки изменены в другой вкладке. При следующем открытии будут они'

/** The page's state: read once, written after every change and once more before the program restarts. */
export function useStoredState(notify: Dispatch<SetStateAction<string>>) {
  const [state, setState] = useState(() => readUnderfloorState(pageStorage))
  const save = useEffectEvent(() => {
    writeChosenSettlement()
    return writeUnderfloorState(pageStorage, state)
  })

  // biome-ignore lint/correctness/useExhaustiveDependencies: every new state is written
  useEffect(() => {
    if (!save()) notify('Браузер не разрешил сохранить настройки')
    // From now on it will be these again.
    else notify(notice => (notice === CHANGED_ELSEWHERE ? '' : notice))
  }, [state, notify])

  useEffect(() => registerSaveBeforeRestart(save), [])

  useEffect(() => {
    const tell = ({ key }: StorageEvent) => key === STATE_KEY && notify(CHANGED_ELSEWHERE)
    addEventListener('storage', tell)
    return () => removeEventListener('storage', tell)
  }, [notify])

  useEffect(() => {
    // The browser may keep the page as it was left, while the work goes on in a later one.
    let storedAtLeave: string | null | undefined
    const leave = () => {
      storedAtLeave = pageStorage.read(STATE_KEY)
    }
    const comeBack = ({ persisted }: PageTransitionEvent) => {
      if (persisted && pageStorage.read(STATE_KEY) !== storedAtLeave) location.reload()
    }
    addEventListener('pagehide', leave)
    addEventListener('pageshow', comeBack)
    return () => {
      removeEventListener('pagehide', leave)
      removeEventListener('pageshow', comeBack)
    }
  }, [])

  return [state, setState] as const
}
