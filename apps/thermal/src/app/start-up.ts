import { type EnvelopeInput, migrateInput } from '@marlox/thermal-core'
import { readDraft } from '../draft/draft-storage.ts'
import { loadStartInput } from '../link/start-input.ts'
import { defaultEnvelopeInput } from '../model/default-input.ts'
import { addressWindow } from './address-window.ts'
import { tabDraft } from './tab-draft.ts'

/** The construction that the page opens with, and what the user should know about it. */
export async function openStartInput(): Promise<{
  input: EnvelopeInput
  notice: string
  hasStorage: boolean
  linkWaits: boolean
}> {
  const { draft, warning: storageWarning } = readDraft()
  const own = tabDraft()
  const query = own ? '' : addressWindow().location.search
  const start = await loadStartInput(query, own ?? draft, defaultEnvelopeInput())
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
  return {
    input,
    notice: notice.filter(Boolean).join(' '),
    hasStorage: !storageWarning,
    linkWaits: start.linkWaits === true,
  }
}
