/*
 * Finds the resistances of a section in which a closed gap's value depends on its own temperature,
 * which in turn depends on all the resistances. Gaps start from their value at 0 °C, then
 * temperatures and gap values are recomputed in turn until they stop changing. The settled values
 * go once more through the parallel heat paths to give the results and the running sums.
 */
import type { ConstructionKind, EnvelopeLayer, OperationCondition } from '../../types.ts'
import { parallelPathResistances } from '../execution/parallel-paths.ts'
import { closedAirLayerResistance } from '../norms.ts'

export type LayerResistances = {
  /** Each layer's share of the section's resistance. */
  values: number[]
  /** From the inside air to the inner face of each layer. */
  before: number[]
  /** From the inside air to the outside air. */
  total: number
}

/**
 * Bounds the search; if it runs out, the values of the last pass are used.
 */
const MAXIMUM_PASSES = 16

function sameValues(a: readonly number[], b: readonly number[]): boolean {
  return a.every((value, index) => value === b[index])
}

/** Resistances of a section, with every closed air gap at the air temperature that it really has. */
export function layerResistances(
  entries: readonly { layer: EnvelopeLayer; thermalResistance?: number }[],
  kind: ConstructionKind,
  insideC: number,
  outsideC: number,
  insideR: number,
  outsideR: number,
  condition: OperationCondition = 'B',
): LayerResistances | undefined {
  // A gap with a fixed resistance is treated like any other layer and is not looked up again.
  const isTabulatedGap = ({ kind, fixedThermalResistance }: EnvelopeLayer) =>
    kind === 'air-gap' && fixedThermalResistance === undefined
  const gapResistance = (layer: EnvelopeLayer, airC: number) =>
    closedAirLayerResistance(layer.thicknessMm, kind, airC, insideC, outsideC)

  const start: number[] = []
  for (const { layer, thermalResistance } of entries) {
    // One entry without a usable resistance makes the whole section unknown.
    const value = isTabulatedGap(layer) ? gapResistance(layer, 0) : thermalResistance
    if (value === undefined || !Number.isFinite(value) || value < 0) return undefined
    start.push(value)
  }

  let current = start
  if (entries.some(({ layer }) => isTabulatedGap(layer))) {
    const seen: number[][] = []
    while (seen.length < MAXIMUM_PASSES) {
      // A settled section leaves the loop further down, so meeting earlier values here means that
      // the passes go round in a circle. The values at 0 °C are then taken.
      if (seen.some(earlier => sameValues(earlier, current))) {
        current = start
        break
      }
      seen.push(current)
      const { values, total } = parallelPathResistances(entries, current, insideR, outsideR, condition)
      let before = insideR
      const next = entries.map(({ layer }, index) => {
        const value = values[index]!
        // Temperature at the middle of the layer, falling in proportion to the resistance passed.
        // From 20 to -10 °C, with 1.165 before a gap of 0.14 and a total of 1.848, it is about
        // -0.04 °C. The running sum must grow only after this.
        const meanC = insideC - ((insideC - outsideC) * (before + value / 2)) / total
        before += value
        return isTabulatedGap(layer) ? gapResistance(layer, meanC)! : current[index]!
      })
      if (sameValues(next, current)) break
      current = next
    }
  }

  const { values, total } = parallelPathResistances(entries, current, insideR, outsideR, condition)
  const before: number[] = []
  let resistance = insideR
  for (const value of values) {
    before.push(resistance)
    resistance += value
  }
  return { values, before, total }
}
