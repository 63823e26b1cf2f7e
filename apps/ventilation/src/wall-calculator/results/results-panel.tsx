/*
 * Puts together the detailed results: the layer strip, four tabs, the diagnostics and the sources.
 * It is given two calculations, the `current` one and the `shown` one whose figures fill the tabs.
 * While the current input is invalid, the tabs can thus keep earlier figures, dimmed by the stale
 * style, as the strip and the diagnostics already follow the input.
 */
import { isOwnClimate } from '@marlox/climate-selector'
import { climateSource } from '@marlox/climate-selector/climate-source'
import { classNames, Tabs } from '@marlox/ui'
import { TriangleAlert } from 'lucide-react'
import { useState } from 'react'
import { hasMoistureRisk } from '../engine/verdicts.ts'
import type { Calculated } from '../wall-calculation.ts'
import { ConstructionStrip } from './construction-strip.tsx'
import { DiagnosticsList } from './diagnostics-list.tsx'
import { HeatLossTab } from './heat-loss-tab.tsx'
import { MassTab } from './mass-tab.tsx'
import { MoistureTab } from './moisture-tab.tsx'
import { ProtectionTab } from './protection-tab.tsx'
import styles from './results.module.css'

/**
 * `as const` keeps the ids as literal types, from which the state below takes its union; a
 * mistyped id is then a type error.
 */
const TABS = [
  { id: 'protection', title: 'Теплозащита' },
  { id: 'moisture', title: 'Влага' },
  { id: 'losses', title: 'Теплопотери' },
  { id: 'mass', title: 'Масса' },
] as const

const RISK_MARK = <TriangleAlert size={15} role="img" aria-label="Есть риск" className="ui-tone-risk" />
/**
 * Built once at module level, so the panel switches between two fixed lists instead of making new
 * tabs at each render.
 */
const TABS_WITH_MOISTURE_RISK = TABS.map(tab => (tab.id === 'moisture' ? { ...tab, icon: RISK_MARK } : tab))

/**
 * `shown` must be a calculation worth displaying even when `current.result.valid` is false; the
 * caller chooses it. Mixing the fields of the two would set figures against an input they were not
 * computed from.
 */
export function ResultsPanel({ current, shown }: { current: Calculated; shown: Calculated }) {
  // Kept above the tabs, so a new result does not send the user back to the first one.
  const [tab, setTab] = useState<(typeof TABS)[number]['id']>('protection')
  // The risk mark on the tab needs a valid current result, so an input with errors shows none,
  // even if the figures in the tabs carry a risk.
  const { input, result } = current
  return (
    <>
      <ConstructionStrip layers={result.layers} />
      <Tabs
        label="Результаты расчёта"
        items={result.valid && hasMoistureRisk(result) ? TABS_WITH_MOISTURE_RISK : TABS}
        selected={tab}
        onSelect={setTab}
      >
        <div className={classNames(styles.tab, !result.valid && styles.stale)}>
          {tab === 'protection' && <ProtectionTab {...shown} />}
          {tab === 'moisture' && <MoistureTab {...shown} stale={!result.valid} />}
          {tab === 'losses' && <HeatLossTab {...shown} />}
          {tab === 'mass' && <MassTab result={shown.result} />}
        </div>
      </Tabs>
      <DiagnosticsList diagnostics={result.diagnostics} />
      <p className="ui-note">
        Методика: {result.methodVersion}
        <br />
        Климат: {isOwnClimate(input.climate) ? input.climate.source : climateSource(input.climate)}
      </p>
    </>
  )
}
