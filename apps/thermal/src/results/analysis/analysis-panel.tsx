import { Tabs } from '@marlox/ui'
import { Droplets, Flame, Scale, ShieldCheck } from 'lucide-react'
import { memo, type Ref, useId } from 'react'
import { type EnvelopeCalculationState, resultLook } from '../../model/calculation-state.ts'
import type { WoodSpecies } from '../../texts/wood-species.ts'
import { HeatLossPanel } from './heat-loss-panel.tsx'
import { MassPanel } from './mass-panel.tsx'
import { MoistureBalance } from './moisture-balance.tsx'
import { MoisturePanel } from './moisture-panel.tsx'
import { ThermalProtectionPanel } from './thermal-protection-panel.tsx'
import type { AnalysisTab } from './use-analysis-view.ts'

const TABS = [
  { id: 'thermal', title: 'Теплозащита', icon: <ShieldCheck size={15} aria-hidden /> },
  { id: 'moisture', title: 'Влажностный режим', icon: <Droplets size={15} aria-hidden /> },
  { id: 'loss', title: 'Теплопотери', icon: <Flame size={15} aria-hidden /> },
  { id: 'mass', title: 'Масса и плотность', icon: <Scale size={15} aria-hidden /> },
] as const

interface AnalysisPanelProps {
  /** The panel takes the focus when the diagram opens one of its tabs. */
  ref: Ref<HTMLElement>
  tab: AnalysisTab
  onTab: (tab: AnalysisTab) => void
  calculation: EnvelopeCalculationState
  /** Of the construction as it is edited now. */
  areaM2: number | undefined
  onArea: (areaM2: number) => void
  woodSpecies: WoodSpecies
  onWoodSpecies: (species: WoodSpecies) => void
}

/** Explains the result, one question a tab. */
export function AnalysisPanel({
  ref,
  tab,
  onTab,
  calculation,
  areaM2,
  onArea,
  woodSpecies,
  onWoodSpecies,
}: AnalysisPanelProps) {
  const headingId = useId()
  const { input, result, seasonalDetails, pending } = calculation
  const look = resultLook(calculation)
  return (
    <section
      ref={ref}
      tabIndex={-1}
      className="ui-panel analysis"
      aria-labelledby={headingId}
      aria-busy={pending}
    >
      <header className="analysis-head">
        <small>ПОДРОБНЫЙ АНАЛИЗ</small>
        <h2 id={headingId}>Что происходит внутри конструкции</h2>
        <p>Все значения обновляются при изменении состава</p>
      </header>
      <Tabs label="Подробный анализ" items={TABS} selected={tab} onSelect={onTab}>
        {tab === 'loss' ? (
          <HeatLossPanel
            input={input}
            result={result}
            look={look}
            areaM2={areaM2}
            onArea={onArea}
            woodSpecies={woodSpecies}
            onWoodSpecies={onWoodSpecies}
          />
        ) : (
          <div className={look}>
            <Explanation tab={tab} input={input} result={result} seasonalDetails={seasonalDetails} />
          </div>
        )}
      </Tabs>
    </section>
  )
}

/** Drawn anew with each result, not with each keystroke. */
const Explanation = memo(function Explanation({
  tab,
  seasonalDetails,
  ...shown
}: { tab: Exclude<AnalysisTab, 'loss'> } & Pick<
  EnvelopeCalculationState,
  'input' | 'result' | 'seasonalDetails'
>) {
  switch (tab) {
    case 'thermal':
      return <ThermalProtectionPanel {...shown} />
    case 'moisture':
      return (
        <div className="analysis-columns">
          <MoistureBalance {...shown} />
          <MoisturePanel {...shown} prepared={seasonalDetails} />
        </div>
      )
    case 'mass':
      return <MassPanel {...shown} />
  }
})
