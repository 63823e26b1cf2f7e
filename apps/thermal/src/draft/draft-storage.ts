import {
  DRAFT_KEY,
  draftConstruction,
  type EnvelopeInput,
  readDraftText,
  writeDraft,
} from '@marlox/thermal-core'
import { pageStorage } from '@marlox/ui'
import { hasValuesOf } from '../model/has-values-of.ts'

export function readDraft(): { draft: string | null; warning?: string } {
  const draft = readDraftText(pageStorage)
  return draft === undefined
    ? { draft: null, warning: 'Хранилище браузера недоступно. Расчёт можно открыть и сохранить ссылкой.' }
    : { draft }
}

/** Stores the construction and tells whether that worked. */
export function saveDraft(input: EnvelopeInput): boolean {
  return writeDraft(pageStorage, input)
}

/** Whether the draft is another calculation than the given one. */
export function isOtherDraftThan(input: EnvelopeInput): boolean {
  const stored = draftConstruction(pageStorage.read(DRAFT_KEY) ?? null)
  return stored !== undefined && !hasValuesOf(stored, input)
}
