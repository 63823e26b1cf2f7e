/*
 * Turns a search offer into an action dialog: its kind and result choose the texts, and the
 * improvements are listed beneath. Applying is the dialog's action, and declining is its way to
 * close.
 */
import { translate } from '../../language/translate.ts'
import { qualityText, terminationText } from '../../results/quality-text.ts'
import type { SearchOffer } from '../run/calculation.ts'
import { describeImprovement } from '../run/describe-improvement.ts'
import { ActionDialog, type ActionDialogProps } from './action-dialog.tsx'
import styles from './dialogs.module.css'

interface OfferDialogProps extends Pick<ActionDialogProps, 'runAction'> {
  offer: SearchOffer
  onApply: () => Promise<void>
  onDecline: () => void
}

function offerTexts({ kind, result }: SearchOffer) {
  // Here the cancel button reads as going on with the search, so `onDecline` is not merely a
  // dismissal for a paused offer.
  if (kind === 'paused') {
    return {
      title: translate('Поиск приостановлен'),
      description: translate(
        '{0}. Можно применить лучший найденный вариант или продолжить расчёт с того же места.',
        qualityText(result),
      ),
      cancelLabel: translate('Продолжить поиск'),
      actionLabel: translate('Применить найденный'),
    }
  }
  // A finished search calls its result optimal just when `quality` is `proven`; any other quality
  // gets the more careful "found" label.
  return {
    title: translate('Найден более экономный раскрой'),
    description: translate(
      '{0}. {1} Быстрый вариант останется на экране, пока вы не примените новый.',
      qualityText(result),
      terminationText(result),
    ),
    cancelLabel: translate('Оставить быстрый'),
    actionLabel: translate(result.quality === 'proven' ? 'Применить оптимальный' : 'Применить найденный'),
  }
}

export function OfferDialog({ runAction, offer, onApply, onDecline }: OfferDialogProps) {
  // `isOffer` removes the close button and keeps both answers disabled for the first 500 ms, so a
  // press meant for the page cannot answer it.
  return (
    <ActionDialog {...offerTexts(offer)} isOffer runAction={runAction} onAction={onApply} onClose={onDecline}>
      <ul className={styles.improvements}>
        {describeImprovement(offer).map(line => (
          <li key={line}>{line}</li>
        ))}
      </ul>
    </ActionDialog>
  )
}
