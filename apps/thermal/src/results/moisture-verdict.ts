import type { EnvelopeProfile, EnvelopeResult } from '@marlox/thermal-core'
import type { SurfaceCondensation } from './surface-condensation.ts'

export interface MoistureVerdict {
  tone: 'pass' | 'warning' | 'risk' | 'muted'
  label: string
  detail?: string
}

export type MoistureFacts = Pick<
  EnvelopeResult,
  | 'valid'
  | 'condensationRisk'
  | 'annualMoistureAssessment'
  | 'moistureCapacityAssessment'
  | 'annualCondensationKgM2'
  | 'diagnostics'
> &
  Pick<EnvelopeProfile, 'hasMoisture'> & { surface: SurfaceCondensation }

const WET = 'Конденсация есть'
const UNKNOWN: MoistureVerdict = { tone: 'muted', label: 'Недостаточно данных' }

/** The moisture state of the construction in a few words. A wet inner surface comes first, then what the year brings. */
export function moistureVerdict({
  valid,
  hasMoisture,
  surface,
  condensationRisk,
  annualMoistureAssessment,
  moistureCapacityAssessment,
  annualCondensationKgM2 = 0,
  diagnostics,
}: MoistureFacts): MoistureVerdict {
  if (!valid) return UNKNOWN
  if (surface.tone === 'danger') return { tone: 'risk', label: WET, detail: surface.label }
  if (annualMoistureAssessment === 'risk') return { tone: 'risk', label: WET, detail: 'Идёт влагонакопление' }
  if (moistureCapacityAssessment === 'risk')
    return { tone: 'warning', label: WET, detail: 'Превышен предел Δw' }
  if (!hasMoisture) return UNKNOWN

  const condensation = condensationRisk || annualCondensationKgM2 > 0
  const label = condensation ? WET : 'Конденсации нет'
  if (annualMoistureAssessment === 'insufficient-data')
    return { tone: 'warning', label, detail: 'Годовой режим не проверен' }
  if (moistureCapacityAssessment === 'insufficient-data') {
    const partial = diagnostics.some(({ code }) => code === 'MOISTURE_CAPACITY_PARTIAL')
    return {
      tone: 'warning',
      label,
      detail: partial ? 'Предел Δw проверен частично' : 'Предел Δw не проверен',
    }
  }
  return { tone: 'pass', label, ...(condensation && { detail: 'Предел Δw не превышен' }) }
}
