import { registerSaveBeforeRestart } from '@marlox/product-shell'
import { pageStorage } from '@marlox/ui'
import { useEffect, useEffectEvent, useState } from 'react'
import { flushSync } from 'react-dom'
import { readUnderfloorState, writeUnderfloorState } from './state-storage.ts'

/** The page's state: read once, written after every change and once more before the program restarts. */
export function useStoredState(notify: (text: string) => void) {
  const [state, setState] = useState(() => readUnderfloorState(pageStorage))
  const save = useEffectEvent(() => writeUnderfloorState(pageStorage, state))

  // biome-ignore lint/correctness/useExhaustiveDependencies: every new state is written
  useEffect(() => {
    if (!save()) notify('Браузер не разрешил сохранить настройки')
  }, [state, notify])

  useEffect(() => {
    // It writes only a change: another tab may have written since.
    addEventListener('pagehide', leaveField)
    const unregister = registerSaveBeforeRestart(() => {
      leaveField()
      return save()
    })
    return () => {
      removeEventListener('pagehide', leaveField)
      unregister()
    }
  }, [])
  return [state, setState] as const
}

/** What is still being typed is confirmed, as when the user leaves the field. */
function leaveField(): void {
  flushSync(() => {
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
  })
}
