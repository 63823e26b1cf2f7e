/*
 * Settles which construction the page opens with and what the user is told about it. The draft and
 * the address go to `loadStartInput`, and what it chooses goes through `migrateInput`. Each step
 * may add its sentence to the one notice.
 */
import { type EnvelopeInput, migrateInput } from '@marlox/thermal-core'
import { isOtherDraftThan, readDraft, saveDraft } from '../draft/draft-storage.ts'
import { CHANGED_ELSEWHERE } from '../draft/use-draft.ts'
import { loadStartInput } from '../link/start-input.ts'
import { defaultEnvelopeInput } from '../model/default-input.ts'
import { addressWindow } from './address-window.ts'
import { isOwnAddress, tabDraft } from './tab-draft.ts'

export interface Start {
  input: EnvelopeInput
  /** The address holds a link that the page did not write. */
  hasLink: boolean
  /**
   * False as soon as reading the draft gave a warning.
   */
  hasStorage: boolean
  /** What the user should know. */
  notice: string
}

/** The construction that the page opens with. */
export async function openStartInput(): Promise<Start> {
  const { draft: shared, warning: storageWarning } = readDraft()
  const ownDraft = tabDraft()
  // The tab's own draft goes before the one that all tabs share.
  const draft = ownDraft ?? shared
  const start = await loadStartInput(
    addressWindow().location.search,
    draft,
    defaultEnvelopeInput(),
    isOwnAddress(),
  )
  // A link that still waits counts as well, though something else is opened meanwhile; the
  // migrated input is then not saved over the draft.
  const hasLink = start.source === 'url' || start.linkWaits === true
  const { input, migrated, framesConverted, materialDataUpdated } = migrateInput(start.input)
  // Conditions that do not hold leave false, null or the like here, which `filter(Boolean)` drops.
  const notice = [
    start.warning,
    start.source === 'url' &&
      draft !== null &&
      'Открыт расчёт по ссылке. Если вы его измените, он займёт место вашего сохранённого расчёта.',
    ownDraft !== undefined && !hasLink && isOtherDraftThan(start.input) && CHANGED_ELSEWHERE,
    storageWarning,
    migrated &&
      (framesConverted
        ? 'Исполнение старых слоёв обновлено. Сопротивление каркаса теперь определяется по отдельным путям тепла и отличается от прежнего: проверьте его параметры.'
        : 'Исполнение старых слоёв обновлено без изменения расчётных характеристик.'),
    materialDataUpdated && 'Для Bonolit D500 добавлены справочные λA/λБ газобетона D500.',
  ]
  // So that this is told once.
  if (input !== start.input && !hasLink) saveDraft(input)
  return { input, hasLink, hasStorage: !storageWarning, notice: notice.filter(Boolean).join(' ') }
}
