/*
 * Places the section's calculated layers as nodes on the vapour-resistance axis, lets moisture
 * move between them for 60 months, and books what each node holds to the material layers that own
 * it. Resistance must rise from node to node, since the redistribution divides by the difference,
 * so close points are merged as the nodes are built. An invalid result, missing monthly data or a
 * saturation pressure that is not finite gives an unavailable history with empty lists.
 */
import type { EnvelopeInput, EnvelopeResult, MoistureHistory } from '../../types.ts'
import { isMaterialLayer } from '../layers/layer-kinds.ts'
import { surfaceCoefficients } from '../norms.ts'
import { hasVentilatedGap } from '../section.ts'
import { saturationPressure } from '../vapor.ts'
import { type MoistureNode, redistributeMoisture } from './moisture-redistribution.ts'
import {
  type CalculatedLayer,
  calculatedLayers,
  type MonthlyConditions,
  monthlyConditions,
} from './monthly-conditions.ts'

/**
 * The start counts as an entry too, so each history has 61 values.
 */
const MONTHS = 60
const STEPS_PER_LAYER = 100

/** Faces at one place on the vapour axis are one node, which is as cold as the coldest of them. */
function addNode(nodes: MoistureNode[], node: MoistureNode): void {
  const last = nodes.at(-1)!
  if (node.resistance - last.resistance >= 1e-12) {
    nodes.push(node)
    return
  }
  // The inside air stores nothing.
  if (nodes.length === 1) return
  // Both sets of owners are kept, so moisture at a merged node is shared by the layers on all its
  // faces.
  last.saturation = last.saturation.map((value, month) => Math.min(value, node.saturation[month]!))
  last.owners = [...new Set([...last.owners, ...node.owners])]
}

function sectionNodes(
  layers: readonly CalculatedLayer[],
  { insideC, outsideC, totalVapor, vaporResistances, resistances }: MonthlyConditions,
): MoistureNode[] {
  const materialIds = layers.map(({ layer }) => (isMaterialLayer(layer) ? layer.id : undefined))
  // Boundary b lies before layer b. Layers that are not material are skipped on both sides, so an
  // air gap passes its moisture to the nearest material layers.
  const neighbours = (boundary: number) =>
    [
      materialIds.slice(0, boundary).findLast(id => id !== undefined),
      materialIds.slice(boundary).find(id => id !== undefined),
    ].filter(id => id !== undefined)

  const nodes: MoistureNode[] = [{ resistance: 0, saturation: [], owners: [] }]
  let vaporBefore = 0
  layers.forEach((_, index) => {
    const ownId = materialIds[index]
    // Other layers get only their two faces, because no moisture may be stored inside them.
    const steps = ownId === undefined ? 1 : STEPS_PER_LAYER
    for (let step = 0; step <= steps; step++) {
      const fraction = step / steps
      const resistance = vaporBefore + fraction * vaporResistances[index]!
      // Both ends of the axis are air and have nodes of their own.
      if (resistance <= 0 || resistance >= totalVapor) continue
      // Temperature falls in proportion to thermal resistance: with 20 °C inside, −10 °C outside,
      // a total of 3 and 1.5 passed so far, the node is at 20 − 30 × 1.5 / 3 = 5 °C.
      addNode(nodes, {
        resistance,
        saturation: resistances.map(({ before, values, total }, month) =>
          saturationPressure(
            insideC - ((insideC - outsideC[month]!) * (before[index]! + fraction * values[index]!)) / total,
          ),
        ),
        owners: step === 0 ? neighbours(index) : step === steps ? neighbours(index + 1) : [ownId!],
      })
    }
    vaporBefore += vaporResistances[index]!
  })
  nodes.push({ resistance: totalVapor, saturation: [], owners: [] })
  return nodes
}

/** Five years of moisture in the section, month by month from a dry January, shared out to its layers. */
export function buildMoistureHistory(input: EnvelopeInput, result: EnvelopeResult): MoistureHistory {
  const unavailable: MoistureHistory = { available: false, layers: [], totalKgM2: [] }
  if (!result.valid) return unavailable
  const layers = calculatedLayers(input, result)
  const { insideR } = surfaceCoefficients(input.kind, hasVentilatedGap(input))
  const year = monthlyConditions(input, layers, result.thermalResistance, insideR)
  if (!year) return unavailable
  const nodes = sectionNodes(layers, year)
  // The end nodes pass, as their lists are empty.
  if (!nodes.every(node => node.saturation.every(Number.isFinite))) return unavailable

  const snapshots = redistributeMoisture(nodes, year.insidePa, year.outsidePa, MONTHS)
  const histories = new Map<string, number[]>()
  for (const { layer } of layers)
    if (isMaterialLayer(layer))
      histories.set(
        layer.id,
        snapshots.map(() => 0),
      )
  snapshots.forEach((stored, instant) => {
    for (let node = 0; node < stored.length; node++) {
      if (stored[node] === 0) continue
      const { owners } = nodes[node]!
      // Owners share equally: 0.4 kg/m² at a face between two material layers adds 0.2 to each.
      for (const owner of owners) histories.get(owner)![instant]! += stored[node]! / owners.length
    }
  })
  return {
    available: true,
    layers: layers.flatMap(({ layer: { id, name } }) => {
      const historyKgM2 = histories.get(id)
      return historyKgM2 ? [{ id, name, historyKgM2 }] : []
    }),
    totalKgM2: snapshots.map((_, instant) =>
      [...histories.values()].reduce((sum, history) => sum + history[instant]!, 0),
    ),
  }
}
