import { classNames, formatUpTo } from '@marlox/ui'
import { targetSurfaceForLoad } from '@marlox/underfloor-core'
import type { SectionCalculation } from '../calculation/use-section-calculation.ts'
import { supplyWarning } from './supply-warning.ts'

interface SelectionStatusProps extends SectionCalculation {
  supplyC: number
  loadWm2: number | undefined
  airAboveC: number
}

/** How the automatic selection stands. */
export function SelectionStatus({ busy, issue, supplyC, loadWm2, airAboveC }: SelectionStatusProps) {
  const targetC = loadWm2 && targetSurfaceForLoad(loadWm2, airAboveC)
  const warning = issue ?? supplyWarning(supplyC)
  const ended = warning ?? `Подбор завершён. Цель поверхности: ${formatUpTo(targetC, 1)}\u00a0°C`
  return (
    <p role="status" className={classNames('ui-message', !busy && warning && 'is-warning')}>
      {busy ? 'Подбираются параметры…' : ended}
    </p>
  )
}
