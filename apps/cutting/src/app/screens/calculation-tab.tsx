import { useCallback, useMemo } from 'react'
import { InputGrid } from '../../input/input-grid.tsx'
import { ShortPartError, shortPartLimits } from '../../model/short-parts.ts'
import { type CuttingWorkspace, orderMaterials } from '../../model/workspace.ts'
import type { ReportOptions } from '../../report/report-options.ts'
import type { PdfExport } from '../../results/pdf/use-pdf-export.ts'
import { ResultsPanel } from '../../results/results-panel.tsx'
import { clearResult } from '../../store/clearing.ts'
import { hasPartLength } from '../../store/saved-calculations.ts'
import type { CuttingPage } from '../cutting-page.ts'
import { useObserved } from '../observable.ts'
import { CalculationBar } from '../run/calculation-bar.tsx'
import { SearchProgressPanel } from '../run/search-progress-panel.tsx'
import { useWarehouseAvailable } from '../workspace/use-warehouse-available.ts'
import { useResultInView } from './use-result-in-view.ts'
import styles from './workspace-screen.module.css'

interface CalculationTabProps {
  page: CuttingPage
  workspace: CuttingWorkspace
  editable: boolean
  busy: boolean
  savingBusy: boolean
  pdf: PdfExport
  onCalculateClick: () => void
}

export function CalculationTab({
  page,
  workspace,
  editable,
  busy,
  savingBusy,
  pdf,
  onCalculateClick,
}: CalculationTabProps) {
  const { editor, form, calculation } = page
  const { order, warehouseSession } = workspace
  const { generation, committedPartIds, images, nextRows } = useObserved(form)
  const { progress, pausing, offer } = useObserved(calculation)
  const warehouseAvailable = useWarehouseAvailable(editor)
  const shortParts = useMemo(
    () => shortPartLimits(order.draft, warehouseSession, committedPartIds),
    [order.draft, warehouseSession, committedPartIds],
  )
  const materials = useMemo(() => orderMaterials(workspace), [workspace])

  const { start: startPdf, closePreview } = pdf
  const exportPdf = useCallback(
    (options: ReportOptions) => editor.runAction(() => startPdf(order, materials, options)),
    [editor, startPdf, order, materials],
  )
  const deleteResult = useCallback(
    () => editor.runAction(() => editor.commitWorkspace(clearResult).then(closePreview)),
    [editor, closePreview],
  )
  const { steps, bar, expectResult } = useResultInView(order.calculationId)
  function calculate() {
    expectResult()
    onCalculateClick()
    void editor.runAction(() =>
      calculation.runCalculation().catch(failure => {
        if (failure instanceof ShortPartError) form.revealShortPart()
        throw failure
      }),
    )
  }

  return (
    <div ref={steps} className={styles.steps}>
      <form
        key={generation}
        ref={form.element}
        className={styles.steps}
        onSubmit={event => event.preventDefault()}
      >
        <InputGrid
          order={order}
          nextRows={nextRows}
          shortParts={shortParts}
          partBufferImages={images}
          busy={!editable || progress !== undefined || offer !== undefined}
          edits={form.edits}
          warehouseBusy={busy}
          warehouseAvailable={warehouseAvailable}
          onWarehouse={() => editor.runAction(() => form.takeFromWarehouse())}
          onClear={table => editor.runAction(() => page.clearTable(table, false))}
          onHelp={page.showContextHelp}
        />
        <CalculationBar
          ref={bar}
          order={order}
          busy={busy}
          searching={progress !== undefined}
          pausing={pausing}
          onCalculate={calculate}
          onPause={() => calculation.pause()}
          onTransfer={() => editor.runAction(() => form.transferToWarehouse())}
          onHelp={page.showContextHelp}
        />
      </form>
      {progress && <SearchProgressPanel progress={progress} />}
      <ResultsPanel
        key={`${order.id}:${order.boards.at(-1)?.id}`}
        order={order}
        materials={materials}
        busy={busy}
        pdfLoading={pdf.loading}
        saveDisabled={savingBusy || !hasPartLength(order)}
        onPdf={exportPdf}
        onSave={page.askForName}
        onClear={deleteResult}
        onHelp={page.showContextHelp}
      />
    </div>
  )
}
