import { Notice, PageFrame, Tabs } from '@marlox/ui'
import { Badge } from '../../controls/badge.tsx'
import { translate, translateMessage } from '../../language/translate.ts'
import type { CuttingWorkspace } from '../../model/workspace.ts'
import { PdfDialogs } from '../../results/pdf/pdf-dialogs.tsx'
import type { PdfExport } from '../../results/pdf/use-pdf-export.ts'
import { SavedCalculationsList } from '../../store/saved-calculations-list.tsx'
import type { CuttingPage, PageTab } from '../cutting-page.ts'
import { PageDialogs } from '../dialogs/page-dialogs.tsx'
import { CuttingHeader } from '../header/cutting-header.tsx'
import { useObserved } from '../observable.ts'
import { UsageFooter } from '../usage/usage-footer.tsx'
import type { UsageCounters } from '../usage/use-usage-counters.ts'
import { CalculationTab } from './calculation-tab.tsx'
import { Introduction } from './introduction.tsx'
import { WarehouseTab } from './warehouse-tab.tsx'
import styles from './workspace-screen.module.css'

interface WorkspaceScreenProps {
  page: CuttingPage
  workspace: CuttingWorkspace
  /** This tab holds the lock. */
  editable: boolean
  /** Why it does not, although no other does. */
  lockFailure: string | undefined
  pdf: PdfExport
  usage: UsageCounters
}

export function WorkspaceScreen({
  page,
  workspace,
  editable,
  lockFailure,
  pdf,
  usage,
}: WorkspaceScreenProps) {
  const { editor, form } = page
  const { tab } = useObserved(page)
  const { message, commands } = useObserved(editor)
  const { progress, offer } = useObserved(page.calculation)
  // Saved calculations may be written and opened during a search; everything else waits for its end.
  const savingBusy = !editable || commands > 0 || offer !== undefined
  const busy = savingBusy || progress !== undefined || pdf.loading
  const saved = workspace.savedCalculations
  const savedTitle = (
    <>
      {translate('Сохранённые расчёты')} <Badge tone="quiet">{saved?.length ?? 0}</Badge>
    </>
  )

  return (
    <PageFrame
      header={<CuttingHeader onHelp={page.showHelp} />}
      footer={<UsageFooter counters={usage} />}
      notice={
        <div className={styles.failure}>
          <Notice
            text={translateMessage(message)}
            closeLabel={translate('Скрыть сообщение')}
            onClose={() => editor.showMessage('')}
          />
        </div>
      }
    >
      <div className={styles.screen}>
        <Introduction />
        <Tabs<PageTab>
          label={translate('Мои расчёты')}
          items={[
            { id: 'calculation', title: translate('Расчёт') },
            { id: 'saved', title: savedTitle },
            { id: 'warehouse', title: 'Склад' },
          ]}
          selected={tab}
          onSelect={page.selectTab}
        >
          {lockFailure && (
            <p role="alert" className={`ui-message is-risk ${styles.lockNotice}`}>
              {translateMessage(lockFailure)}
            </p>
          )}
          {!editable && !lockFailure && (
            <p role="status" lang="ru" className={`ui-message is-warning ${styles.lockNotice}`}>
              Редактирование доступно в одной вкладке. Если расчёт открыт в другой вкладке, закройте её; эта
              страница подключится автоматически.
            </p>
          )}
          <div hidden={tab !== 'calculation'}>
            <CalculationTab
              page={page}
              workspace={workspace}
              editable={editable}
              busy={busy}
              savingBusy={savingBusy}
              pdf={pdf}
              onCalculateClick={usage.countCalculationClick}
            />
          </div>
          <div hidden={tab !== 'saved'}>
            <SavedCalculationsList
              entries={saved}
              busy={savingBusy}
              onOpen={page.askToOpenSaved}
              onDelete={page.deleteSaved}
            />
          </div>
          {tab === 'warehouse' && (
            <WarehouseTab
              store={editor.store}
              revision={workspace.revision}
              busy={busy}
              onQuantity={(position, quantity) =>
                editor.runAction(() => form.setWarehouseQuantity(position, quantity))
              }
            />
          )}
        </Tabs>
      </div>
      <PageDialogs page={page} orderName={workspace.order.name} />
      <PdfDialogs pdf={pdf} runAction={editor.runAction} />
    </PageFrame>
  )
}
