/*
 * Shows one line on the automatic selection: under way, a warning, or finished with the target
 * surface temperature.
 */
import { classNames, formatUpTo } from '@marlox/ui'
import { targetSurfaceForLoad } from '@marlox/underfloor-core'
import type { SectionCalculation } from '../calculation/use-section-calculation.ts'

interface SelectionStatusProps extends SectionCalculation {
  waterWarning: string | undefined
  loadWm2: number | undefined
  airAboveC: number
}

/** How the automatic selection stands. */
export function SelectionStatus({ busy, issue, waterWarning, loadWm2, airAboveC }: SelectionStatusProps) {
  // Without a load there is no target to work out.
  const targetC = loadWm2 && targetSurfaceForLoad(loadWm2, airAboveC)
  // An issue of the calculation goes before a warning about the water; while busy neither is
  // shown.
  const warning = issue ?? waterWarning
  const ended = warning ?? `Подбор завершён. Цель поверхности: ${formatUpTo(targetC, 1)}\u00a0°C`
  return (
    <p role="status" className={classNames('ui-message', !busy && warning && 'is-warning')}>
      {busy ? 'Подбираются параметры…' : ended}
    </p>
  )
}
