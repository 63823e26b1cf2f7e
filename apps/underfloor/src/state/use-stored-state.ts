import { registerSaveBeforeRestart } from '@marlox/product-shell'
import { pageStorage } from '@marlox/ui'
import { useEffect, useEffectEvent, useState } from 'react'
import { readUnderfloorState, writeUnderfloorState } from './state-storage.ts'

/** The page's state: read once, written after every change and once more before the program restarts. */
export function useStoredState(notify: (text: string) => void) {
  const [state, setState] = useState(() => readUnderfloorState(pageStorage))
  const save = useEffectEvent(() => writeUnderfloorState(pageStorage, state))

  // biome-ignore lint/correctness/useExhaustiveDependencies: every new state is written
  useEffect(() => {
    if (!save()) notify('Браузер не разрешил сохранить настройки')
  }, [state, notify])

  useEffect(() => registerSaveBeforeRestart(save), [])
  return [state, setState] as const
}
