import { registerSaveBeforeRestart } from '@marlox/product-shell'
import type { EnvelopeInput } from '@marlox/thermal-core'
import { useCallback, useEffect, useState } from 'react'
import { saveDraft } from '../draft/draft-storage.ts'
import { buildShareUrl } from '../link/share-url.ts'
import { defaultEnvelopeInput } from '../model/default-input.ts'
import { addressWindow } from './address-window.ts'
import { openStartInput } from './start-up.ts'
import { keepInTab } from './tab-draft.ts'

const ADDRESS_DELAY_MS = 180

/**
 * The construction being edited. It comes from the page's link or the stored draft, and every change goes back to
 * both. Until it has been opened nothing may be edited.
 */
export function useStoredInput(notify: (notice: string) => void) {
  const [input, setInput] = useState(defaultEnvelopeInput)
  const [loaded, setLoaded] = useState(false)
  // Where there is no storage at all, the start has said so once.
  const [hasStorage, setHasStorage] = useState(true)
  const [unsaved, setUnsaved] = useState(false)
  // Shown while the link in the address waits for its climate. The address is that link's until this is edited.
  const [standIn, setStandIn] = useState<EnvelopeInput>()

  useEffect(() => {
    let shown = true
    openStartInput()
      .then(
        start => {
          if (!shown) return
          setInput(start.input)
          setHasStorage(start.hasStorage)
          if (start.linkWaits) setStandIn(start.input)
          notify(start.notice)
        },
        () => {
          if (shown) notify('Не удалось открыть сохранённый расчёт. Открыта начальная конструкция.')
        },
      )
      .then(() => {
        if (shown) setLoaded(true)
      })
    return () => {
      shown = false
    }
  }, [notify])

  useEffect(() => {
    if (loaded) setUnsaved(!saveDraft(input))
    return registerSaveBeforeRestart(() => loaded && saveDraft(input))
  }, [input, loaded])

  useEffect(() => {
    if (!loaded || input === standIn) return
    keepInTab(input)
    const timer = setTimeout(() => {
      try {
        writeAddress(input)
      } catch (failure) {
        notify(`Не удалось обновить ссылку: ${(failure as Error).message}`)
      }
    }, ADDRESS_DELAY_MS)
    return () => clearTimeout(timer)
  }, [input, loaded, standIn, notify])

  const patchInput = useCallback(
    (fields: Partial<EnvelopeInput>) => setInput(previous => ({ ...previous, ...fields })),
    [],
  )
  return {
    input,
    setInput,
    patchInput,
    loaded,
    unsaved: unsaved && hasStorage,
    dismissUnsaved: () => setUnsaved(false),
  }
}

function writeAddress(input: EnvelopeInput): void {
  const target = addressWindow()
  target.history.replaceState(null, '', buildShareUrl(input, target.location.href))
  keepInTab(input)
}
