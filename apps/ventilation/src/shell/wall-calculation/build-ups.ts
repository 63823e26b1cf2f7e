import { draftConstruction, serializeDraft } from '@marlox/thermal-core'
import type { EnvelopeCalculation, Wall } from '@marlox/ventilation-core'
import { countedLayer } from '../../wall-calculator/counted-input.ts'

export interface BuildUp {
  /** The first wall that has it. */
  wallId: string
  calculation: EnvelopeCalculation
}

/** The walls' calculations, one for each list of layers, and whether any had to be left out as unreadable. */
export function buildUpsOf(walls: readonly Wall[]): { buildUps: BuildUp[]; damaged: boolean } {
  const byLayers = new Map<string, BuildUp>()
  let damaged = false
  for (const { id: wallId, envelopeCalculation } of walls) {
    if (!envelopeCalculation) continue
    // A project carries the record unchecked, and its file has `null` for a number left empty.
    const input = draftConstruction(serializeDraft(envelopeCalculation.input))
    if (!input) {
      damaged = true
      continue
    }
    // The same layers have other identities in each calculation.
    const layers = JSON.stringify(input.layers.map(layer => ({ ...countedLayer(layer), id: '' })))
    if (!byLayers.has(layers))
      byLayers.set(layers, { wallId, calculation: { ...envelopeCalculation, input } })
  }
  return { buildUps: [...byLayers.values()], damaged }
}
