import { translate } from '../../language/translate.ts'
import styles from './pdf-dialogs.module.css'

/** What stands in place of the pages until they can be shown. */
export function PreviewMessage({ failed }: { failed: boolean }) {
  return failed ? (
    <p className="ui-message is-warning">
      {translate('Не удалось показать страницы. Сохраните сформированный PDF.')}
    </p>
  ) : (
    <p className={styles.waiting}>{translate('Готовим страницы PDF…')}</p>
  )
}
