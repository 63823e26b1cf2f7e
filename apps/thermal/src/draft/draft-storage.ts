import type { EnvelopeInput } from '@marlox/thermal-core'
import { readStored, writeStored } from '@marlox/ui'
import { draftConstruction, serializeDraft } from './draft-text.ts'

export const draftKey = 'quenvar-thermal-draft-v1'

export const draftSaved = 'Сохранено на устройстве'

type StoredDraft = { draft: string | null; warning?: string }

/** The stored text. One that cannot be opened is kept under a second key, for the next save replaces it. */
export function readDraft(key: string): StoredDraft {
  const draft = readStored(key)
  if (draft === undefined)
    return {
      draft: null,
      warning: 'Хранилище браузера недоступно. Расчёт можно открыть и сохранить ссылкой.',
    }
  if (draft && !draftConstruction(draft)) writeStored(`${key}.unreadable`, draft)
  return { draft }
}

/** Stores the construction and says in words whether that worked. */
export function writeDraft(key: string, input: EnvelopeInput): string {
  return writeStored(key, serializeDraft(input)) ? draftSaved : 'Не удалось сохранить на устройстве'
}
