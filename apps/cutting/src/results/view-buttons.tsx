import { Button } from '@marlox/ui'
import type { MessageKey } from '../language/catalogues.ts'
import { translate } from '../language/translate.ts'
import type { ReportOptions } from '../report/report-options.ts'
import styles from './results-panel.module.css'

interface ViewButtonsProps {
  view: ReportOptions
  disabled: boolean
  onChange: (view: ReportOptions) => void
}

/** Chooses how the diagrams are shown, on the screen and in the report alike. */
export function ViewButtons({ view, disabled, onChange }: ViewButtonsProps) {
  const button = (text: MessageKey, pressed: boolean, change: Partial<ReportOptions>) => (
    <Button aria-pressed={pressed} disabled={disabled} onClick={() => onChange({ ...view, ...change })}>
      {translate(text)}
    </Button>
  )
  return (
    <>
      <fieldset aria-label={translate('Режим списка схем')} className={styles.joined}>
        {button('Сокращённый', view.schemeMode === 'compact', { schemeMode: 'compact' })}
        {button('Полный список', view.schemeMode === 'full', { schemeMode: 'full' })}
      </fieldset>
      <div className={styles.joined}>
        {button('Шаговые размеры V1', view.showMarks, { showMarks: !view.showMarks, textView: false })}
        {button('Шаговые размеры V2', view.textView, { showMarks: false, textView: !view.textView })}
      </div>
    </>
  )
}
