import type { EnvelopeInput } from '@marlox/thermal-core'
import { classNames, IconButton } from '@marlox/ui'
import type { EnvelopeCalculation } from '@marlox/ventilation-core'
import { X } from 'lucide-react'
import { useEffect, useState } from 'react'
import { DesignConditions } from './conditions/design-conditions.tsx'
import { withOwnClimateApart } from './conditions/manual-climate.ts'
import { SettingsRow } from './conditions/settings-row.tsx'
import { CalculatorHeader } from './frame/calculator-header.tsx'
import { EmbeddedFooter } from './frame/embedded-footer.tsx'
import { StandaloneFooter } from './frame/standalone-footer.tsx'
import { LayersPanel } from './layers/layers-panel.tsx'
import { defaultWallInput } from './reference/default-input.ts'
import { ResultsPanel } from './results/results-panel.tsx'
import { Summary } from './results/summary.tsx'
import { useCalculation } from './use-calculation.ts'
import { type WallCalculation, wallCalculation } from './wall-calculation.ts'
import styles from './wall-thermal-calculator.module.css'

interface WallThermalCalculatorProps {
  /** A page of its own with a draft and a report, or the content of a dialog over selected walls. */
  mode?: 'standalone' | 'embedded'
  initialCalculation?: Pick<EnvelopeCalculation, 'input'>
  selectedCount?: number
  /** Hears of the construction at the start, after each change and when the page ends. */
  onInput?: (input: EnvelopeInput) => void
  onApply?: (calculation: WallCalculation, changeThickness: boolean) => void
  onCancel?: () => void
}

export function WallThermalCalculator({
  mode = 'standalone',
  initialCalculation,
  selectedCount = 0,
  onInput,
  onApply,
  onCancel,
}: WallThermalCalculatorProps) {
  const [input, setInput] = useState(() =>
    initialCalculation ? withOwnClimateApart(structuredClone(initialCalculation.input)) : defaultWallInput(),
  )
  useEffect(() => {
    if (!onInput) return
    const tell = () => onInput(input)
    tell()
    // Another tab may have put its own construction in the place of this one, or dropped both.
    window.addEventListener('pagehide', tell)
    return () => window.removeEventListener('pagehide', tell)
  }, [input, onInput])
  const { current, shown } = useCalculation(input)
  const { valid, diagnostics } = current.result
  const embedded = mode === 'embedded'

  return (
    <div className={classNames(styles.calculator, !embedded && `ui-page ${styles.standalone}`)}>
      <CalculatorHeader>
        {embedded ? (
          <IconButton label="Закрыть" onClick={onCancel}>
            <X size={18} aria-hidden />
          </IconButton>
        ) : (
          <a href="/vent/work">Открыть CAD</a>
        )}
      </CalculatorHeader>
      <div className={styles.column}>
        <SettingsRow input={input} setInput={setInput} />
        <DesignConditions input={input} setInput={setInput} />
        <LayersPanel input={input} setInput={setInput} diagnostics={diagnostics} />
      </div>
      <div className={classNames(styles.column, styles.results)}>
        <Summary result={shown.result} stale={!valid} />
        <ResultsPanel current={current} shown={shown} />
      </div>
      {embedded ? (
        <EmbeddedFooter
          selectedCount={selectedCount}
          thicknessMm={shown.result.actualThicknessMm}
          valid={valid}
          onApply={changeThickness => onApply?.(wallCalculation(current), changeThickness)}
          onCancel={onCancel}
        />
      ) : (
        <StandaloneFooter input={input} setInput={setInput} result={current.result} />
      )}
    </div>
  )
}
