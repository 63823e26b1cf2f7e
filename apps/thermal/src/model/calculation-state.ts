import type { EnvelopeAnalysis, EnvelopeInput, RequiredResistance } from '@marlox/thermal-core'

/** What the calculation worker answered last, with the very construction that was sent. */
type CalculationReply = { input: EnvelopeInput } & ({ data: EnvelopeAnalysis } | { error: string })

export type EnvelopeCalculationState = EnvelopeAnalysis & {
  /** The construction that the shown analysis belongs to. */
  input: EnvelopeInput
  /** An analysis from the worker is shown. */
  hasData: boolean
  pending: boolean
  error?: string
}

/** Shown before the first answer and after a failure. */
export const emptyAnalysis: EnvelopeAnalysis = {
  result: {
    valid: false,
    calculatedAt: '',
    methodVersion: '',
    climateCatalogVersion: '',
    requiredResistance: {} as RequiredResistance,
    actualThicknessMm: 0,
    condensationRisk: false,
    annualMoistureAssessment: 'insufficient-data',
    moistureCapacityAssessment: 'insufficient-data',
    layers: [],
    diagnostics: [],
  },
  profile: {
    points: [],
    condensationZones: [],
    totalThicknessMm: 0,
    hasTemperature: false,
    hasMoisture: false,
  },
  seasonalDetails: { available: false, layers: [], boundaries: [] },
  moistureHistory: { available: false, layers: [], totalKgM2: [] },
}

/** An older result is dimmed. Before the first, there are no figures to show and no errors to mend. */
export function resultLook({ hasData, pending, error }: EnvelopeCalculationState): string | undefined {
  if (hasData) return pending ? 'ui-stale' : undefined
  return error === undefined ? 'ui-awaited' : undefined
}

/** What the views show now. An older analysis stays until the new one is there, so that nothing flickers. */
export function calculationState(
  input: EnvelopeInput,
  enabled: boolean,
  reply: CalculationReply | undefined,
): EnvelopeCalculationState {
  const matches = reply?.input === input
  const error = matches && 'error' in reply ? reply.error : undefined
  const shown = enabled && reply && 'data' in reply ? reply : undefined
  return {
    ...(shown?.data ?? emptyAnalysis),
    input: shown?.input ?? input,
    hasData: shown !== undefined,
    pending: enabled && !matches,
    ...(error !== undefined && { error }),
  }
}
