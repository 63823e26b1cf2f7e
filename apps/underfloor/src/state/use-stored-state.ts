import { registerSaveBeforeRestart } from '@marlox/product-shell'
import { pageStorage } from '@marlox/ui'
import { useEffect, useState } from 'react'
import { readUnderfloorState, writeUnderfloorState } from './state-storage.ts'

/** The page's state: read once, written after every change and once more before the program restarts. */
export function useStoredState(notify: (text: string) => void) {
  const [state, setState] = useState(() => readUnderfloorState(pageStorage))
  useEffect(() => {
    const save = () => writeUnderfloorState(pageStorage, state)
    if (!save()) notify('Браузер не разрешил сохранить настройки')
    return registerSaveBeforeRestart(save)
  }, [state, notify])
  return [state, setState] as const
}
