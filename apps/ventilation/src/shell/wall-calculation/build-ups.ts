import { draftConstruction, type EnvelopeInput, serializeDraft } from '@marlox/thermal-core'
import type { EnvelopeCalculation, Wall } from '@marlox/ventilation-core'
import { countedInput, countedLayer } from '../../wall-calculator/counted-input.ts'

export interface BuildUp {
  /** The first wall that has it. */
  wallId: string
  calculation: EnvelopeCalculation
}

interface WallCalculations {
  /** One for each list of layers. */
  buildUps: BuildUp[]
  /** They hold for different air, climates or kinds, of which one calculation for all the walls keeps one. */
  conditionsDiffer: boolean
  /** Some had to be left out as unreadable. */
  damaged: boolean
}

export function buildUpsOf(walls: readonly Wall[]): WallCalculations {
  const byLayers = new Map<string, BuildUp>()
  const conditions = new Set<string>()
  let damaged = false
  for (const { id: wallId, envelopeCalculation } of walls) {
    if (!envelopeCalculation) continue
    // A project carries the record unchecked, and its file has `null` for a number left empty.
    const input = draftConstruction(serializeDraft(envelopeCalculation.input))
    if (!input) {
      damaged = true
      continue
    }
    conditions.add(conditionsOf(input))
    // The same layers have other identities in each calculation.
    const layers = JSON.stringify(input.layers.map(layer => ({ ...countedLayer(layer), id: '' })))
    if (!byLayers.has(layers))
      byLayers.set(layers, { wallId, calculation: { ...envelopeCalculation, input } })
  }
  return { buildUps: [...byLayers.values()], conditionsDiffer: conditions.size > 1, damaged }
}

function conditionsOf(input: EnvelopeInput): string {
  const { name, areaM2, layers, constructions, otherClimates, ...conditions } = countedInput(input)
  return JSON.stringify(conditions)
}
