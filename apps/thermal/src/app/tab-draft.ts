import { draftConstruction, type EnvelopeInput, serializeDraft } from '@marlox/thermal-core'
import { addressWindow } from './address-window.ts'

const TAB_DRAFT_KEY = 'quenvar-thermal-tab-draft'

/**
 * The draft is every tab's, and the link in the address follows an edit a moment later and leaves some things out. So
 * the tab also keeps its construction for itself, with the address that it had then.
 */
export function keepInTab(input: EnvelopeInput): void {
  try {
    sessionStorage.removeItem(TAB_DRAFT_KEY)
    sessionStorage.setItem(TAB_DRAFT_KEY, `${addressWindow().location.search}\n${serializeDraft(input)}`)
  } catch {
    // A reload then opens the link.
  }
}

/** What the tab showed before it was loaded again or came back to this page, as the text of a draft. */
export function tabDraft(): string | undefined {
  const { performance, location } = addressWindow()
  const [visit] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  try {
    const [address, draft = null] = sessionStorage.getItem(TAB_DRAFT_KEY)?.split('\n', 2) ?? []
    const isShownAgain =
      visit?.type === 'reload' || (visit?.type === 'back_forward' && address === location.search)
    if (isShownAgain && draftConstruction(draft)) return draft!
    // Not even a reload in the middle of opening another construction may bring this one back.
    sessionStorage.removeItem(TAB_DRAFT_KEY)
  } catch {
    // Without storage the tab has kept nothing.
  }
  return undefined
}
