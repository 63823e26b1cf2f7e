import type { CuttingMaterial, CuttingResult, PartInput } from '@marlox/cutting-core'
import { Button, classNames, EmptyState, oncePerPress, PanelHeading } from '@marlox/ui'
import { FileText, Save, Trash2 } from 'lucide-react'
import { memo, useRef, useState } from 'react'
import { ContextHelpButton } from '../controls/context-help-button.tsx'
import { formatMm } from '../language/number-formats.ts'
import { translate } from '../language/translate.ts'
import type { CuttingOrder } from '../model/order.ts'
import { DEFAULT_REPORT_OPTIONS, type ReportOptions } from '../report/report-options.ts'
import { CsvDialog } from './csv/csv-dialog.tsx'
import { PatternList } from './list/pattern-list.tsx'
import { qualityText, scopeText, terminationText } from './quality-text.ts'
import { ResultLegend } from './result-legend.tsx'
import { ResultSummary } from './result-summary.tsx'
import styles from './results-panel.module.css'
import { usePreservedPosition } from './use-preserved-position.ts'
import { useShownResult } from './use-shown-result.ts'
import { ViewButtons } from './view-buttons.tsx'

function statusLine(result: CuttingResult): string {
  const seconds = `${formatMm(result.elapsedMs / 1000)} ${translate('с')}`
  return [qualityText(result), seconds + scopeText(result), terminationText(result)]
    .filter(Boolean)
    .join(' · ')
}

function UnmetNotice({ parts }: { parts: PartInput[] }) {
  const entries = parts.map(part =>
    translate('{0} · {1} мм — {2} шт.', part.label, formatMm(part.lengthMm), part.quantity),
  )
  return (
    <div role="alert" className={classNames('ui-message is-risk', styles.unmet)}>
      <strong>{translate('Не удалось разместить')}</strong>
      <p>{entries.join('; ')}</p>
    </div>
  )
}

function NoResult() {
  return (
    <EmptyState title={translate('От списка деталей — к готовому раскрою')}>
      {translate(
        'Заполните заготовки и детали и запустите расчёт. Здесь появятся компактные схемы и пригодные остатки.',
      )}
      <span aria-hidden className={styles.ruler}>
        0 ┊ ┊ ┊ ┊ ┊ ┊ ┊ 6000
      </span>
    </EmptyState>
  )
}

interface ResultsPanelProps {
  order: CuttingOrder
  materials: CuttingMaterial[]
  busy: boolean
  pdfLoading?: boolean
  saveDisabled: boolean
  onPdf: (options: ReportOptions) => void
  onSave: () => void
  onClear: () => void
  onHelp: () => void
}

export const ResultsPanel = memo(function ResultsPanel({
  order,
  materials,
  busy,
  pdfLoading = false,
  saveDisabled,
  onPdf,
  onSave,
  onClear,
  onHelp,
}: ResultsPanelProps) {
  const { result, dirty } = order
  const { groups, sections, unmet } = useShownResult(order, materials)
  const [view, setView] = useState(DEFAULT_REPORT_OPTIONS)
  const panel = useRef<HTMLElement>(null)
  const preservePosition = usePreservedPosition(panel)
  const viewDisabled = busy || dirty || !result
  const exportDisabled = viewDisabled || groups.length === 0

  function changeView(next: ReportOptions) {
    preservePosition()
    setView(next)
  }

  return (
    <div className={styles.results}>
      {result && <ResultSummary groups={groups} />}
      {result && dirty && (
        <p role="status" className="ui-message is-warning">
          {translate('Исходные данные изменились. Пересчитайте раскрой перед созданием PDF.')}
        </p>
      )}
      {unmet.length > 0 && <UnmetNotice parts={unmet} />}
      <section ref={panel} aria-label={translate('Схемы раскроя')} className="ui-panel">
        <div className={styles.head}>
          <PanelHeading step="03" title={translate('Схемы раскроя')}>
            <ContextHelpButton label={translate('Подсказка о схемах раскроя')} onClick={onHelp} />
          </PanelHeading>
          <div className={styles.actions}>
            <Button
              disabled={exportDisabled || pdfLoading}
              aria-busy={pdfLoading}
              onClick={() => onPdf(view)}
            >
              <FileText size={16} aria-hidden />
              {translate(pdfLoading ? 'Готовим страницы PDF…' : 'Создать PDF')}
            </Button>
            <CsvDialog order={order} disabled={exportDisabled} />
            <Button disabled={saveDisabled} onClick={onSave}>
              <Save size={16} aria-hidden />
              {translate('Сохранить результат расчёта')}
            </Button>
            <Button variant="danger" disabled={busy} {...oncePerPress(onClear)}>
              <Trash2 size={16} aria-hidden />
              {translate('Удалить расчёт')}
            </Button>
          </div>
        </div>
        <div className={styles.views}>
          <ViewButtons view={view} disabled={viewDisabled} onChange={changeView} />
          {result && <ResultLegend showMarks={view.showMarks} />}
        </div>
        {result ? (
          <div className={styles.body}>
            <p className="ui-note">{statusLine(result)}</p>
            {sections.map(section => (
              <div key={section.key}>
                <h3 className={styles.material}>{section.materialName}</h3>
                <PatternList material={section} view={view} />
              </div>
            ))}
          </div>
        ) : (
          <NoResult />
        )}
      </section>
    </div>
  )
})
