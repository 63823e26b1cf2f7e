import { draftConstruction, type EnvelopeInput, migrateInput } from '@marlox/thermal-core'
import { readDraft } from '../draft/draft-storage.ts'
import { loadStartInput } from '../link/start-input.ts'
import { defaultEnvelopeInput } from '../model/default-input.ts'
import { addressWindow, isAddressOutgrown } from './address-window.ts'

/** The construction that the page opens with, and what the user should know about it. */
export async function openStartInput(): Promise<{
  input: EnvelopeInput
  notice: string
  hasStorage: boolean
}> {
  const { draft, warning: storageWarning } = readDraft()
  const isDraftNewer = isAddressOutgrown() && draftConstruction(draft) !== undefined
  const query = isDraftNewer ? '' : addressWindow().location.search
  const start = await loadStartInput(query, draft, defaultEnvelopeInput())
  const { input, migrated, framesConverted, materialDataUpdated } = migrateInput(start.input)
  const notice = [
    start.warning,
    storageWarning,
    migrated &&
      (framesConverted
        ? 'Исполнение старых слоёв обновлено. Сопротивление каркаса теперь определяется по отдельным путям тепла и отличается от прежнего: проверьте его параметры.'
        : 'Исполнение старых слоёв обновлено без изменения расчётных характеристик.'),
    materialDataUpdated && 'Для Bonolit D500 добавлены справочные λA/λБ газобетона D500.',
  ]
  return { input, notice: notice.filter(Boolean).join(' '), hasStorage: !storageWarning }
}
