import { draftConstruction, type EnvelopeInput } from '@marlox/thermal-core'
import { fixSavedClimate } from '../model/outside-conditions.ts'
import { encodeShareCode } from './encode-share-code.ts'
import { MissingClimateError } from './link-errors.ts'
import { readLinkInput } from './read-link.ts'

type StartInput = {
  input: EnvelopeInput
  source: 'url' | 'draft' | 'default'
  /** Why the link could not be opened. */
  warning?: string
  /** The link could open later: it should stay in the address. */
  linkWaits?: boolean
}

/** Whether a link carries what the draft's own would. */
function isLinkOf(draft: EnvelopeInput, linked: EnvelopeInput): boolean {
  try {
    return encodeShareCode(draft) === encodeShareCode(linked)
  } catch {
    return false
  }
}

/**
 * What the calculator opens with: the link in its address, else the draft, else the default. A link that the calculator
 * wrote itself only mirrors the draft, or an older state of it.
 */
export async function loadStartInput(
  query: string,
  draftText: string | null,
  defaultInput: EnvelopeInput,
  isOwnLink = false,
): Promise<StartInput> {
  const stored = draftConstruction(draftText)
  const draft = stored && { ...stored, climate: fixSavedClimate(stored.climate) }
  const withoutLink: StartInput = draft
    ? { input: draft, source: 'draft' }
    : { input: defaultInput, source: 'default' }
  if (draft && isOwnLink) return withoutLink
  try {
    const linked = await readLinkInput(query)
    if (!linked) return withoutLink
    // The draft still has the disabled layers and the names that its link leaves out.
    return draft && isLinkOf(draft, linked) ? withoutLink : { input: linked, source: 'url' }
  } catch (error) {
    const message = error instanceof Error ? error.message : ''
    return {
      ...withoutLink,
      warning: message || 'Не удалось открыть ссылку на расчёт.',
      ...(error instanceof MissingClimateError && { linkWaits: true }),
    }
  }
}
