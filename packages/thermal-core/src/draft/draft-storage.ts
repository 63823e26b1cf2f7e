import type { EnvelopeInput } from '../types.ts'
import { draftConstruction, serializeDraft } from './draft-text.ts'

/** The thermal calculator and the studio's wall calculator keep one draft between them. */
export const DRAFT_KEY = 'quenvar-thermal-draft-v1'

/** They also share the places chosen last. */
export const RECENT_CLIMATES_KEY = 'quenvar-thermal-recent-climates-v1'

interface DraftStorage {
  /** `null` for no text, `undefined` when the storage cannot be read. */
  read(key: string): string | null | undefined
  write(key: string, text: string): boolean
}

/** The stored text. One that cannot be opened is kept under a second key, for the next save replaces it. */
export function readDraftText(storage: DraftStorage): string | null | undefined {
  const text = storage.read(DRAFT_KEY)
  if (text && !draftConstruction(text)) storage.write(`${DRAFT_KEY}.unreadable`, text)
  return text
}

/** Stores the construction and tells whether that worked. */
export function writeDraft(storage: DraftStorage, input: EnvelopeInput): boolean {
  return storage.write(DRAFT_KEY, serializeDraft(input))
}
