import { type EnvelopeResult, resistanceTone } from '@marlox/thermal-core'

/** Whether the construction keeps both the base and the sanitary requirement, and how to show that. */
export function resistanceVerdict({ thermalResistance = 0, requiredResistance }: EnvelopeResult) {
  const { base, sanitary } = requiredResistance
  return {
    meets: thermalResistance >= Math.max(base, sanitary),
    tone: resistanceTone(thermalResistance, sanitary, base),
  }
}

/** Without the pressures no risk is found either, and that is no pass. */
export function condensationVerdict({
  condensationRisk,
  layers,
}: EnvelopeResult): 'risk' | 'pass' | 'unchecked' {
  if (condensationRisk) return 'risk'
  const compared = layers.some(
    layer =>
      Number.isFinite(layer.vaporPressureOutsidePa) && Number.isFinite(layer.saturationPressureOutsidePa),
  )
  return compared ? 'pass' : 'unchecked'
}

export function hasMoistureRisk({ condensationRisk, annualMoistureAssessment }: EnvelopeResult): boolean {
  return condensationRisk || annualMoistureAssessment === 'risk'
}
