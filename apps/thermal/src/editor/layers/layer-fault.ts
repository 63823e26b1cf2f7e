import {
  conductivityFor,
  crossMembersOf,
  type EnvelopeDiagnostic,
  type EnvelopeLayer,
  type EnvelopeResult,
  isPositiveNumber,
  type OperationCondition,
  validateExecution,
} from '@marlox/thermal-core'

/** What keeps the layer from being calculated. */
export function layerFault({ diagnostics }: EnvelopeResult, layerId: string): EnvelopeDiagnostic | undefined {
  return diagnostics.find(diagnostic => diagnostic.level === 'error' && diagnostic.layerId === layerId)
}

/** What a row says is wrong with its layer. There it need not name the layer. */
export interface Refusal {
  /** None when the value is not one of the row's. */
  field?: 'thickness' | 'conductivity' | 'permeability' | 'moistureIncrease'
  reason: string
}

export function rowRefusals(
  layer: EnvelopeLayer,
  fault: EnvelopeDiagnostic | undefined,
  condition: OperationCondition,
): Refusal[] {
  const refusals = fault ? faultRefusals(layer, fault, condition) : []
  if (!layer.enabled) return refusals
  // The calculation goes on without these two, as if they were not given.
  const { vaporPermeability = 0, allowableMoistureIncreasePct = 0 } = layer.material ?? {}
  if (vaporPermeability < 0) refusals.push({ field: 'permeability', reason: 'Укажите μ не меньше 0.' })
  if (allowableMoistureIncreasePct < 0)
    refusals.push({ field: 'moistureIncrease', reason: 'Укажите Δw не меньше 0.' })
  return refusals
}

function faultRefusals(
  layer: EnvelopeLayer,
  fault: EnvelopeDiagnostic,
  condition: OperationCondition,
): Refusal[] {
  switch (fault.code) {
    case 'THICKNESS':
      return [{ field: 'thickness', reason: 'Толщина должна быть больше 0.' }]
    case 'AIR_GAP_RESISTANCE':
      return [{ field: 'thickness', reason: 'Толщина прослойки — от 10 до 300 мм.' }]
    // The wizard lets no faulty make-up through: only a later thickness can spoil one.
    case 'EXECUTION_GEOMETRY':
      return validateExecution(layer)
        .slice(0, 1)
        .map(reason => ({ field: 'thickness', reason }))
    case 'MISSING_CONDUCTIVITY': {
      const part = [layer.secondaryMaterial, crossMembersOf(layer)?.material].find(
        material => material && !isPositiveNumber(conductivityFor(material, condition)),
      )
      return part
        ? [{ reason: `Укажите λ материала «${part.name}» в исполнении слоя.` }]
        : [{ field: 'conductivity', reason: 'Укажите λ больше 0.' }]
    }
    default:
      return [{ reason: fault.message }]
  }
}
