/*
 * Two dialogs that just inform: one lists the help sections in the current language, the other
 * says that there is no information yet. Neither keeps state; the caller shows them and closes
 * them through `onClose`.
 */
import { Button, ModalDialog } from '@marlox/ui'
import { HELP_SECTIONS } from '../../language/help-sections.ts'
import { translate } from '../../language/translate.ts'
import styles from './dialogs.module.css'

/**
 * Untranslated headings and paragraphs are the React keys, so no two sections may share a heading,
 * nor one section repeat a paragraph.
 */
export function HelpDialog({ onClose }: { onClose: () => void }) {
  return (
    <ModalDialog title={translate('Как работать с раскроем')} size="wide" onClose={onClose}>
      <div className={styles.help}>
        {HELP_SECTIONS.map(({ heading, paragraphs }) => (
          <section key={heading}>
            <h3>{translate(heading)}</h3>
            {paragraphs.map(paragraph => (
              <p key={paragraph}>{translate(paragraph)}</p>
            ))}
          </section>
        ))}
      </div>
    </ModalDialog>
  )
}

export function ContextHelpDialog({ onClose }: { onClose: () => void }) {
  return (
    <ModalDialog
      title={translate('Подсказка')}
      description={translate('Пока информации нет.')}
      size="wide"
      onClose={onClose}
    >
      <div className="ui-dialog-actions">
        <Button onClick={onClose}>{translate('Закрыть')}</Button>
      </div>
    </ModalDialog>
  )
}
