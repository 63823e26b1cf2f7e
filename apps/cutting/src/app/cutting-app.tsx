/*
 * Builds the page's state once, follows its editor and ties it through effects to the workspace
 * lock, the restart check, the agent tools and the stored search offer. Until the editor has a
 * workspace, a start screen shows progress or a failure; afterwards the workspace screen gets the
 * state as props. The lock's session decides whether that screen is editable, so a page without
 * one can still show the order.
 */
import { registerSaveBeforeRestart } from '@marlox/product-shell'
import { registerAgentTools } from '@marlox/product-shell/agent-tools'
import { LocaleContext } from '@marlox/ui'
import { useEffect, useLayoutEffect, useMemo, useState } from 'react'
import { currentLocale } from '../language/current-language.ts'
import { translate, translateMessage } from '../language/translate.ts'
import { useLanguage } from '../language/use-language.ts'
import { failureText } from '../model/failure-text.ts'
import { usePdfExport } from '../results/pdf/use-pdf-export.ts'
import { useWorkspaceLock } from '../store/use-workspace-lock.ts'
import type { CuttingWorkspaceStore } from '../store/workspace-store.ts'
import { CuttingPage } from './cutting-page.ts'
import { idlePreload } from './idle-preload.ts'
import { useObserved } from './observable.ts'
import { cuttingTools } from './run/cutting-tools.ts'
import { StartScreen } from './screens/start-screen.tsx'
import { WorkspaceScreen } from './screens/workspace-screen.tsx'
import { useUsageCounters } from './usage/use-usage-counters.ts'

/** The root of the page: it ties the page's state to the store, the other tabs and the program around it. */
export function CuttingApp({ store }: { store: CuttingWorkspaceStore }) {
  const language = useLanguage()
  const usage = useUsageCounters()
  // The initializer function keeps one page for the component's life; `useState(new
  // CuttingPage(store))` would build another editor, form and calculation on each render and drop
  // them. A different `store` passed later has no effect on it.
  const [page] = useState(() => new CuttingPage(store))
  const { editor, form, calculation } = page
  const { workspace, message } = useObserved(editor)
  const pdf = usePdfExport()

  useEffect(idlePreload, [])
  const { session, failure } = useWorkspaceLock(store, editor.adoptWorkspace)
  // A layout effect runs before the ordinary effects of the same commit, so the editor already has
  // its session when `restoreOffer` is called below.
  useLayoutEffect(() => {
    editor.session = session
  }, [editor, session])
  // Every edit is committed as it is made: before a restart there is nothing to write, only to confirm.
  useEffect(
    () => registerSaveBeforeRestart(() => !pdf.loading && !calculation.state.progress && editor.isStored()),
    [editor, calculation, pdf.loading],
  )
  useEffect(() => editor.follow(), [editor])
  const loaded = workspace !== undefined
  useEffect(
    () => (loaded ? registerAgentTools(cuttingTools(editor, calculation)) : undefined),
    [loaded, editor, calculation],
  )
  // The empty body leaves just the cleanup: on unmount a running calculation is abandoned and the
  // form drops its images.
  useEffect(
    () => () => {
      calculation.abandon()
      form.dropImages()
    },
    [calculation, form],
  )

  useEffect(() => {
    if (session && loaded)
      calculation.restoreOffer().catch(failure => editor.showMessage(failureText(failure)))
  }, [session, loaded, editor, calculation])

  // biome-ignore lint/correctness/useExhaustiveDependencies: locale and translations follow the language
  const locale = useMemo(
    () => ({ tag: currentLocale(), close: translate('Закрыть'), help: translate('Подсказка') }),
    [language],
  )

  // The lock's failure goes before the editor's message. With neither, `retry` stays empty and the
  // progress text shows.
  if (!workspace) {
    const problem = failure || message
    return (
      <StartScreen title={translate('Quenvar · Раскрой')} retry={problem && translate('Повторить')}>
        {problem ? translateMessage(problem) : translate('Открываем локальный раскрой…')}
      </StartScreen>
    )
  }
  return (
    <LocaleContext value={locale}>
      <WorkspaceScreen
        page={page}
        workspace={workspace}
        editable={session !== undefined}
        lockFailure={failure}
        pdf={pdf}
        usage={usage}
      />
    </LocaleContext>
  )
}
