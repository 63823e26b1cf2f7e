import { registerSaveBeforeRestart } from '@marlox/product-shell'
import { DRAFT_KEY, type EnvelopeInput } from '@marlox/thermal-core'
import { type Dispatch, type SetStateAction, useEffect, useRef, useState } from 'react'
import { hasValuesOf } from '../model/has-values-of.ts'
import { isOtherDraftThan, saveDraft } from './draft-storage.ts'

export const CHANGED_ELSEWHERE = 'Расчёт изменён в другой вкладке. Правка здесь займёт его место'

const withoutChangeElsewhere = (notice: string) => (notice === CHANGED_ELSEWHERE ? '' : notice)

interface DraftState {
  /** The construction has been read. Until then it is none of the user's. */
  opened: boolean
  edited: boolean
  /** A link is shown that has not been edited. */
  visitsLink: boolean
}

/**
 * Stores every edit in the draft, which is every tab's, and tells when that holds the work of another one. Gives
 * whether the storage refused the last edit, and the function that sets this.
 */
export function useDraft(
  input: EnvelopeInput,
  { opened, edited, visitsLink }: DraftState,
  notify: Dispatch<SetStateAction<string>>,
) {
  const [unsaved, setUnsaved] = useState(false)
  /** What this tab has stored last, or opened. */
  const latestOwn = useRef<EnvelopeInput>(undefined)

  useEffect(() => {
    const own = latestOwn.current
    // To look at another kind of construction is no reason to replace another tab's work.
    const isOnlyLookedAt = own !== undefined && hasValuesOf(input, own) && isOtherDraftThan(own)
    const isToStore = edited && !isOnlyLookedAt
    const isStored = !isToStore || saveDraft(input)
    if (isStored) latestOwn.current = input
    setUnsaved(!isStored)
    if (isToStore && isStored) notify(withoutChangeElsewhere)
    return registerSaveBeforeRestart(() => opened && (!isToStore || saveDraft(input)))
  }, [input, opened, edited, notify])

  useEffect(() => {
    // What a link's edit replaces has been said when it was opened.
    if (!opened || visitsLink) return
    const tell = ({ key }: StorageEvent) => {
      if (key === DRAFT_KEY) notify(isOtherDraftThan(input) ? CHANGED_ELSEWHERE : withoutChangeElsewhere)
    }
    addEventListener('storage', tell)
    return () => removeEventListener('storage', tell)
  }, [input, opened, visitsLink, notify])

  return [unsaved, setUnsaved] as const
}
