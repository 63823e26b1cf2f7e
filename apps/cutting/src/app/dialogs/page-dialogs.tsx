/*
 * Chooses what lies over the page from two observed sources, the page's `dialog` and the
 * calculation's `offer`. A named dialog wins, and the offer waits in the default branch until
 * `dialog` is undefined. Confirming dialogs call back into the page, whose commands close them on
 * success, while `onClose` just dismisses.
 */
import { translate } from '../../language/translate.ts'
import type { CuttingPage } from '../cutting-page.ts'
import { useObserved } from '../observable.ts'
import { ActionDialog } from './action-dialog.tsx'
import { ContextHelpDialog, HelpDialog } from './help-dialogs.tsx'
import { OfferDialog } from './offer-dialog.tsx'
import { SaveDialog } from './save-dialog.tsx'

/** The one open dialog of the page; without another, the offer of a search. */
export function PageDialogs({ page, orderName }: { page: CuttingPage; orderName: string }) {
  // `closeDialog` is an arrow field and may be passed on by itself. `save`, `clearTable` and
  // `openSaved` are ordinary methods that use `this`, hence the arrow functions around them below.
  const { calculation, closeDialog } = page
  const { runAction } = page.editor
  const { dialog } = useObserved(page)
  const { offer } = useObserved(calculation)

  switch (dialog?.name) {
    case 'help':
      return <HelpDialog onClose={closeDialog} />
    case 'context-help':
      return <ContextHelpDialog onClose={closeDialog} />
    case 'save':
      return (
        <SaveDialog
          runAction={runAction}
          orderName={orderName}
          onSave={name => page.save(name)}
          onClose={closeDialog}
        />
      )
    // Reached when the form declined to clear without an answer; the `true` passed below is that
    // answer.
    case 'clear':
      return (
        <ActionDialog
          runAction={runAction}
          title={translate('Вы уверены?')}
          description={translate(
            'Текущая версия не сохранена. Будет очищена форма {0} вместе с её буфером.',
            translate(dialog.table === 'stocks' ? 'заготовок' : 'деталей'),
          )}
          actionLabel={translate('Очистить форму')}
          onAction={() => page.clearTable(dialog.table, true)}
          onClose={closeDialog}
        />
      )
    // Opened by `askToOpenSaved` when there is unsaved work; without any, the calculation opens
    // with no question.
    case 'open-saved':
      return (
        <ActionDialog
          runAction={runAction}
          title={translate('Вы уверены?')}
          description={translate(
            'Текущая версия не сохранена. Её заготовки, детали и раскрой будут заменены сохранённым расчётом.',
          )}
          actionLabel={translate('Открыть расчёт')}
          onAction={() => page.openSaved(dialog.id)}
          onClose={closeDialog}
        />
      )
    // An `offer` of undefined renders nothing.
    default:
      return (
        offer && (
          <OfferDialog
            runAction={runAction}
            offer={offer}
            onApply={() => calculation.applySearchResult()}
            onDecline={() => calculation.declineOffer()}
          />
        )
      )
  }
}
