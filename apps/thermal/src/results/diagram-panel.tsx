import { DEFAULT_CONSTRUCTION_NAMES, type EnvelopeLayer } from '@marlox/thermal-core'
import { classNames, Tabs } from '@marlox/ui'
import { memo, type ReactNode, useState } from 'react'
import { type EnvelopeCalculationState, resultLook } from '../model/calculation-state.ts'
import type { AnalysisTab } from './analysis/use-analysis-view.ts'
import { DiagramLegend } from './diagram/diagram-legend.tsx'
import { EnvelopeDiagram } from './diagram/envelope-diagram.tsx'
import { DiagramNote, KeyFigures } from './key-figures.tsx'
import { MoistureHistoryChart } from './moisture-history-chart.tsx'

const TABS = [
  { id: 'profile', title: 'Температура и влажность' },
  { id: 'history', title: 'Накопление влаги' },
] as const

interface SectionActions {
  /** Opens the editor of a layer. */
  onChooseLayer: (layer: EnvelopeLayer) => void
  /** Tells the layer under the pointer or the focus, for the table to mark. */
  onHighlight: (layerId: string | undefined) => void
  onOpenAnalysis: (tab: AnalysisTab) => void
}

interface DiagramPanelProps extends SectionActions {
  calculation: EnvelopeCalculationState
  /** Close the panel below both tabs. */
  children: ReactNode
}

/** The result at a glance: the section with its figures, or the moisture over the years. */
export function DiagramPanel({
  calculation,
  onChooseLayer,
  onHighlight,
  onOpenAnalysis,
  children,
}: DiagramPanelProps) {
  const [tab, setTab] = useState<(typeof TABS)[number]['id']>('profile')
  const { input, result, pending, hasData, error, moistureHistory } = calculation
  return (
    <section className="ui-panel results" aria-label="Результат расчёта" aria-busy={pending}>
      <span className="ui-step">03</span>
      <Tabs
        label="Графики конструкции"
        items={TABS}
        selected={tab}
        onSelect={next => {
          onHighlight(undefined)
          setTab(next)
        }}
      >
        {error !== undefined && (
          <p role="alert" className="ui-message is-risk">
            {error}
          </p>
        )}
        <div className={classNames('results-view', resultLook(calculation))}>
          {tab === 'profile' && (
            <Section
              input={input}
              result={result}
              profile={calculation.profile}
              pressurePlot={calculation.pressurePlot}
              onChooseLayer={onChooseLayer}
              onHighlight={onHighlight}
              onOpenAnalysis={onOpenAnalysis}
            />
          )}
          {tab === 'history' && error === undefined && (
            <MoistureHistoryChart
              name={input.name || DEFAULT_CONSTRUCTION_NAMES[input.kind]}
              history={moistureHistory}
            />
          )}
        </div>
      </Tabs>
      {pending && !hasData && (
        <p role="status" className="results-status">
          Выполняется фоновый расчёт…
        </p>
      )}
      {children}
    </section>
  )
}

type SectionProps = SectionActions &
  Pick<EnvelopeCalculationState, 'input' | 'result' | 'profile' | 'pressurePlot'>

/** Drawn anew with each result, not with each keystroke. */
const Section = memo(function Section({
  input,
  result,
  profile,
  pressurePlot,
  onChooseLayer,
  onHighlight,
  onOpenAnalysis,
}: SectionProps) {
  return (
    <>
      <EnvelopeDiagram
        input={input}
        result={result}
        analysis={{ profile, pressurePlot }}
        onChooseLayer={id => onChooseLayer(input.layers.find(layer => layer.id === id)!)}
        onHighlight={onHighlight}
        onOpenMoisture={() => onOpenAnalysis('moisture')}
        onOpenThermal={() => onOpenAnalysis('thermal')}
      />
      <DiagramLegend />
      <KeyFigures input={input} result={result} />
      <DiagramNote input={input} result={result} />
    </>
  )
})
