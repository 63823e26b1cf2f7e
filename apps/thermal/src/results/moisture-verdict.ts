import type { EnvelopeInput, EnvelopeProfile, EnvelopeResult } from '@marlox/thermal-core'
import { formatGiven } from '@marlox/ui'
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
  Pick<EnvelopeProfile, 'hasMoisture'> &
  Pick<EnvelopeInput, 'insideHumidityPct'> & { surface: SurfaceCondensation }

/** Whether water condenses in the given air or in any month of the year. */
export function hasCondensation({
  condensationRisk,
  annualCondensationKgM2 = 0,
}: Pick<EnvelopeResult, 'condensationRisk' | 'annualCondensationKgM2'>): boolean {
  return condensationRisk || annualCondensationKgM2 > 0
}

/** Whether the limit of moisture was checked for some layers only. */
export function isCapacityCheckPartial({ diagnostics }: Pick<EnvelopeResult, 'diagnostics'>): boolean {
  return diagnostics.some(({ code }) => code === 'MOISTURE_CAPACITY_PARTIAL')
}

export function verdictInWords({ label, detail }: MoistureVerdict): string {
  return detail ? `${label}. ${detail}` : label
}

const UNKNOWN: MoistureVerdict = { tone: 'muted', label: 'Недостаточно данных' }

/**
 * The moisture state of the construction in a few words, with the inside humidity that it holds for. A wet inner surface
 * comes first, then what the year brings.
 */
export function moistureVerdict(facts: MoistureFacts): MoistureVerdict {
  const { valid, hasMoisture, surface, annualMoistureAssessment, moistureCapacityAssessment } = facts
  if (!valid) return UNKNOWN
  const air = `Внутри ${formatGiven(facts.insideHumidityPct)} %:`
  const wet = `${air} конденсация есть`
  if (surface.tone === 'danger') return { tone: 'risk', label: wet, detail: surface.label }
  if (annualMoistureAssessment === 'risk') return { tone: 'risk', label: wet, detail: 'Идёт влагонакопление' }
  if (moistureCapacityAssessment === 'risk')
    return { tone: 'warning', label: wet, detail: 'Превышен предел Δw' }
  if (!hasMoisture) return UNKNOWN

  const condensation = hasCondensation(facts)
  const label = condensation ? wet : `${air} конденсации нет`
  if (annualMoistureAssessment === 'insufficient-data')
    return { tone: 'warning', label, detail: 'Годовой режим не проверен' }
  if (moistureCapacityAssessment === 'insufficient-data') {
    return {
      tone: 'warning',
      label,
      detail: isCapacityCheckPartial(facts) ? 'Предел Δw проверен частично' : 'Предел Δw не проверен',
    }
  }
  if (surface.tone === 'warning') return { tone: 'warning', label, detail: 'На поверхности возможна' }
  return { tone: 'pass', label, ...(condensation && { detail: 'Предел Δw не превышен' }) }
}
