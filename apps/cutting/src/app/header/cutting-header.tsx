/*
 * Draws the top bar with the language choice, the account button and the help button. The bar
 * follows the current language, while the language control keeps the progress of its own switch. A
 * failed switch leaves the old language in place and tells of it beside the list.
 */
import { ToolTopBar } from '@marlox/product-shell'
import { desktopOrigin, isDesktopPage } from '@marlox/product-shell/desktop-page'
import { LANGUAGE_NAMES, type Language, SUPPORTED_LANGUAGES } from '@marlox/product-shell/language'
import { Button, Select } from '@marlox/ui'
import { CircleHelp } from 'lucide-react'
import { memo, useState } from 'react'
import { LOAD_FAILURE_TEXTS } from '../../language/load-failure-texts.ts'
import { switchLanguage } from '../../language/switch-language.ts'
import { translate } from '../../language/translate.ts'
import { useLanguage } from '../../language/use-language.ts'
import { AccountButton } from './account-button.tsx'
import styles from './header.module.css'

const LANGUAGE_OPTIONS = SUPPORTED_LANGUAGES.map(value => ({ value, label: LANGUAGE_NAMES[value] }))

/**
 * `memo` skips rendering while `onHelp` is the same function; a language change still gets
 * through, because `useLanguage` subscribes inside.
 */
export const CuttingHeader = memo(function CuttingHeader({ onHelp }: { onHelp: () => void }) {
  const language = useLanguage()
  return (
    <ToolTopBar product="cutting" language={language} portal={isDesktopPage() ? desktopOrigin() : undefined}>
      <LanguageControl language={language} />
      <AccountButton />
      <span className={`edition ${styles.edition}`}>CUTTING / 02</span>
      <Button variant="link" onClick={onHelp}>
        <CircleHelp size={17} aria-hidden /> {translate('Как работать')}
      </Button>
    </ToolTopBar>
  )
})

function LanguageControl({ language }: { language: Language }) {
  // Undefined means that no switch is running and the last one did not fail. `loading` disables
  // the list, so a second choice cannot overtake the first.
  const [change, setChange] = useState<'loading' | 'failed'>()
  function choose(chosen: Language) {
    setChange('loading')
    // Both outcomes replace `loading`; without the second handler a failed fetch would leave the
    // list disabled. The list shows `language` rather than the choice, so after a failure it still
    // names the old one.
    switchLanguage(chosen).then(
      () => setChange(undefined),
      () => setChange('failed'),
    )
  }
  return (
    <div className={styles.language} aria-busy={change === 'loading'}>
      <Select
        label={translate('Язык интерфейса')}
        value={language}
        options={LANGUAGE_OPTIONS}
        disabled={change === 'loading'}
        onChange={choose}
      />
      {change === 'failed' && (
        <small role="alert" className="ui-message is-risk">
          {LOAD_FAILURE_TEXTS[language].error}
        </small>
      )}
    </div>
  )
}
