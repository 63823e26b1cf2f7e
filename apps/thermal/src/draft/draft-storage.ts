import { type EnvelopeInput, readDraftText, writeDraft } from '@marlox/thermal-core'
import { pageStorage } from '@marlox/ui'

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
