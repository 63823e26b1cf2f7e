import { draftConstruction, type EnvelopeInput } from '@marlox/thermal-core'
import { fixClimateRegion } from '../model/outside-conditions.ts'
import { readLinkInput } from './read-link.ts'
import { shareCodeOf } from './share-url.ts'

type StartInput = {
  input: EnvelopeInput
  source: 'url' | 'draft' | 'default'
  /** Why the link could not be opened. */
  warning?: string
}

/** Whether a link is the draft's own, from before a reload. */
async function isLinkOf(draft: EnvelopeInput, linked: EnvelopeInput, query: string): Promise<boolean> {
  if (draft.climate.settlementCode !== linked.climate.settlementCode) return false
  try {
    return (await shareCodeOf(draft)) === new URLSearchParams(query).get('c')
  } catch {
    return false
  }
}

/** What the calculator opens with: the link in its address, else the draft, else the default. */
export async function loadStartInput(
  query: string,
  draftText: string | null,
  defaultInput: EnvelopeInput,
): Promise<StartInput> {
  const stored = draftConstruction(draftText)
  const draft = stored && { ...stored, climate: fixClimateRegion(stored.climate) }
  const withoutLink: StartInput = draft
    ? { input: draft, source: 'draft' }
    : { input: defaultInput, source: 'default' }
  try {
    const linked = await readLinkInput(query)
    if (!linked) return withoutLink
    // The draft still has the disabled layers and the names that its link leaves out.
    return draft && (await isLinkOf(draft, linked, query)) ? withoutLink : { input: linked, source: 'url' }
  } catch (error) {
    const message = error instanceof Error ? error.message : ''
    return { ...withoutLink, warning: message || 'Не удалось открыть ссылку на расчёт.' }
  }
}
