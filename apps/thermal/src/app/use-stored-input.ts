import { registerSaveBeforeRestart } from '@marlox/product-shell'
import type { EnvelopeInput } from '@marlox/thermal-core'
import { useCallback, useEffect, useState } from 'react'
import { saveDraft } from '../draft/draft-storage.ts'
import { buildShareUrl } from '../link/share-url.ts'
import { defaultEnvelopeInput } from '../model/default-input.ts'
import { addressWindow, noteAddressOutgrown, noteAddressWritten } from './address-window.ts'
import { openStartInput } from './start-up.ts'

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

  useEffect(() => {
    let shown = true
    openStartInput()
      .then(
        start => {
          if (!shown) return
          setInput(start.input)
          setHasStorage(start.hasStorage)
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
    if (!loaded) return
    noteAddressOutgrown()
    let latest = true
    const timer = setTimeout(() => {
      writeAddress(input, () => latest).catch((failure: Error) => {
        if (latest) notify(`Не удалось обновить ссылку: ${failure.message}`)
      })
    }, ADDRESS_DELAY_MS)
    return () => {
      latest = false
      clearTimeout(timer)
    }
  }, [input, loaded, notify])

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

/** Puts the link to the construction into the page's address, unless it is out of date by then. */
export async function writeAddress(input: EnvelopeInput, isLatest = () => true): Promise<string> {
  const target = addressWindow()
  const address = await buildShareUrl(input, target.location.href)
  if (isLatest()) {
    target.history.replaceState(null, '', address)
    noteAddressWritten()
  }
  return address
}
