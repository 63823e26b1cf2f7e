import { DRAFT_KEY, type EnvelopeInput, serializeDraft } from '@marlox/thermal-core'
import { readStored, removeStored, writeStored } from '@marlox/ui'
import { addressWindow } from './address-window.ts'

const TAB_DRAFT_KEY = 'quenvar-thermal-tab-draft'

/**
 * The draft is every tab's, and the link in the address follows an edit a moment later and leaves some things out. So
 * the tab also keeps its construction for itself, with the address that it has then, and marks that as its own. Just
 * after a new link has been written, a page loaded again may still get the address before.
 */
export function keepInTab(input: EnvelopeInput, addressBefore = addressWindow().location.search): void {
  const { history, location } = addressWindow()
  if (!history.state?.ownLink) history.replaceState({ ownLink: true }, '')
  try {
    sessionStorage.removeItem(TAB_DRAFT_KEY)
    sessionStorage.setItem(TAB_DRAFT_KEY, `${location.search} ${addressBefore}\n${serializeDraft(input)}`)
  } catch {
    // The draft then stands in for it.
  }
}

function kept(): { addresses?: string; draft?: string } {
  try {
    const [addresses, draft] = sessionStorage.getItem(TAB_DRAFT_KEY)?.split('\n', 2) ?? []
    return { addresses, draft }
  } catch {
    // Without storage the tab has kept nothing.
    return {}
  }
}

/** Whether the page wrote the link in its address itself, now or before it was left: the work may have gone on since. */
export function isOwnAddress(): boolean {
  const { history, location, performance } = addressWindow()
  // The browser takes note of a mark only after a while: a page loaded again at once has none.
  if (history.state?.ownLink) return true
  const [address, addressBefore] = kept().addresses?.split(' ') ?? []
  const [load] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  // Whoever opens the address before anew wants what that says.
  return location.search === address || (load?.type === 'reload' && location.search === addressBefore)
}

/** The tab's own construction as the text of a draft, if its address is one of that. */
export function tabDraft(): string | undefined {
  return isOwnAddress() ? kept().draft : undefined
}

/** Takes note of the work that the first edit of a link replaces. The answer brings it and the link back. */
export function rememberWork(): () => void {
  const { history, location } = addressWindow()
  const { state } = history
  const { href } = location
  let draft = readStored(DRAFT_KEY)
  const { addresses, draft: draftOfTab } = kept()
  // The work may go on in another tab.
  const follow = ({ key, newValue }: StorageEvent) => {
    if (key === DRAFT_KEY) draft = newValue
  }
  addEventListener('storage', follow)
  return () => {
    removeEventListener('storage', follow)
    history.replaceState(state, '', href)
    if (draft) writeStored(DRAFT_KEY, draft)
    else removeStored(DRAFT_KEY)
    try {
      if (draftOfTab) sessionStorage.setItem(TAB_DRAFT_KEY, `${addresses}\n${draftOfTab}`)
      else sessionStorage.removeItem(TAB_DRAFT_KEY)
    } catch {
      // Then the tab has kept nothing else either.
    }
  }
}
