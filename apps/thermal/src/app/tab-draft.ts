import { type EnvelopeInput, serializeDraft } from '@marlox/thermal-core'
import { addressWindow } from './address-window.ts'

const TAB_DRAFT_KEY = 'quenvar-thermal-tab-draft'

/**
 * The draft is every tab's, and the link in the address follows an edit a moment later and leaves some things out. So
 * the tab also keeps its construction for itself, and marks the address as one that only mirrors it.
 */
export function keepInTab(input: EnvelopeInput): void {
  if (!isOwnAddress()) addressWindow().history.replaceState({ ownLink: true }, '')
  try {
    sessionStorage.removeItem(TAB_DRAFT_KEY)
    sessionStorage.setItem(TAB_DRAFT_KEY, serializeDraft(input))
  } catch {
    // The draft then stands in for it.
  }
}

export function writeOwnAddress(address: string): void {
  addressWindow().history.replaceState({ ownLink: true }, '', address)
}

/** Whether the page wrote the link in its address itself, now or before it was left: the work may have gone on since. */
export function isOwnAddress(): boolean {
  return addressWindow().history.state?.ownLink === true
}

/** The tab's own construction as the text of a draft, if its address is one of that. */
export function tabDraft(): string | null {
  try {
    return isOwnAddress() ? sessionStorage.getItem(TAB_DRAFT_KEY) : null
  } catch {
    // Without storage the tab has kept nothing.
    return null
  }
}
