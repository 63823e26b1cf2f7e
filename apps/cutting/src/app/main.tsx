/*
 * Starts the page: it provides random ids, loads the language and then renders the app, or a start
 * screen if the language failed to load. Errors thrown while the app renders end in a translated
 * failure page.
 */
import { ErrorBoundary, PageFailure } from '@marlox/ui'
import { createRoot } from 'react-dom/client'
import '@marlox/ui/styles.css'
import { LOAD_FAILURE_TEXTS } from '../language/load-failure-texts.ts'
import { detectLanguage, initLanguage } from '../language/start-language.ts'
import { translate } from '../language/translate.ts'
import { CuttingWorkspaceStore } from '../store/workspace-store.ts'
import { CuttingApp } from './cutting-app.tsx'
import { provideRandomIds } from './random-ids.ts'
import { StartScreen } from './screens/start-screen.tsx'

/** Nothing renders before the language is there: the document's own shell stands until then. */
async function bootstrapCuttingApp(container: HTMLElement): Promise<void> {
  const root = createRoot(container)
  // Picked before loading and from texts that need no translation, as the failure they describe is
  // that of the translations.
  const { error, retry } = LOAD_FAILURE_TEXTS[detectLanguage()]
  const screen = await initLanguage().then(
    () => (
      <ErrorBoundary fallback={<TranslatedFailure />}>
        <CuttingApp store={new CuttingWorkspaceStore()} />
      </ErrorBoundary>
    ),
    () => (
      <StartScreen title="Quenvar" retry={retry}>
        {error}
      </StartScreen>
    ),
  )
  // The container may have been taken out of the document during the wait; then nothing is
  // rendered.
  if (container.isConnected) root.render(screen)
}

function TranslatedFailure() {
  return (
    <PageFailure
      text={translate('Страница остановилась из-за ошибки. Сохранённые данные не пострадали.')}
      reload={translate('Повторить')}
    />
  )
}

provideRandomIds()
void bootstrapCuttingApp(document.getElementById('root')!)
