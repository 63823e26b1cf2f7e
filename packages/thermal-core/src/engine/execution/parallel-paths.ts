import { conductivityFor, isPositiveNumber } from '../../materials/material-properties.ts'
import type { EnvelopeLayer, OperationCondition } from '../../types.ts'
import { crossMembersOf, profileFlangeWidth, studZoneDepth } from './execution-geometry.ts'

/** Heat paths through one framed layer; shares are of the area, the rest are resistances. */
type FramePaths = {
  studShare: number
  stud: number
  fill: number
  crossShare: number
  crossMember: number
  crossFill: number
}

function framePaths(layer: EnvelopeLayer, condition: OperationCondition): FramePaths | undefined {
  const { kind, execution } = layer
  if ((kind !== 'frame' && kind !== 'cross-frame') || execution?.mode !== 'frame') return undefined
  const { studWidthMm: metal, studStepMm: step } = execution
  const fill = conductivityFor(layer.material, condition)
  const stud = conductivityFor(layer.secondaryMaterial, condition)
  const flange = profileFlangeWidth(layer)
  const width = flange ?? metal
  const depth = studZoneDepth(layer)
  if (![fill, stud, width, step, depth].every(isPositiveNumber)) return undefined
  if (width > step || !(metal > 0 && metal <= width)) return undefined
  if (flange !== undefined && 2 * metal >= depth) return undefined

  const cross = crossMembersOf(layer)
  const member = conductivityFor(cross?.material, condition)
  if (cross && !isPositiveNumber(member)) return undefined

  // Behind a flange the web zone mixes metal and fill; the flanges themselves are solid metal.
  const web = stud! * (metal / width) + fill! * (1 - metal / width)
  return {
    studShare: width / step,
    stud:
      flange === undefined
        ? depth / 1000 / stud!
        : (depth - 2 * metal) / 1000 / web + (2 * metal) / 1000 / stud!,
    fill: depth / 1000 / fill!,
    crossShare: cross ? cross.memberWidthMm / cross.memberStepMm : 0,
    crossMember: cross ? cross.memberDepthMm / 1000 / member! : 0,
    crossFill: cross ? cross.memberDepthMm / 1000 / fill! : 0,
  }
}

/** By how much the estimate by paths may exceed the one by layers (SNiP II-3-79*, 2.8). */
const GREATEST_EXCESS = 1.25

/**
 * Heat that spreads sideways into the studs makes the resistance by separate paths too high, and that of layers which
 * are warm alike all over is too low. Where they lie far apart, as with steel, only the lower one is sure.
 */
export function certainResistance(byPaths: number, byLayers: number): number | undefined {
  return byPaths > GREATEST_EXCESS * byLayers ? byLayers : undefined
}

function edges(shares: number[]): number[] {
  return [...new Set([0, 1, ...shares])].sort((a, b) => a - b)
}

/**
 * The section as parallel heat paths from air to air. Studs of all framed layers stand in line with each other,
 * cross members run perpendicular to them. The returned values and both surfaces add up to the total.
 */
export function parallelPathResistances(
  entries: readonly { layer: EnvelopeLayer }[],
  values: readonly number[],
  insideR: number,
  outsideR: number,
  condition: OperationCondition,
): { values: number[]; total: number } {
  const surfaces = insideR + outsideR
  const paths = entries.map(({ layer }) => framePaths(layer, condition))
  const framed = paths.filter(path => path !== undefined)
  if (framed.length === 0)
    return { values: [...values], total: values.reduce((sum, value) => sum + value, surfaces) }

  const studEdges = edges(framed.map(path => path.studShare))
  const crossEdges = edges(framed.map(path => path.crossShare))
  const weighted = values.map(() => 0)
  let conductance = 0
  for (let x = 1; x < studEdges.length; x++)
    for (let y = 1; y < crossEdges.length; y++) {
      const cell = paths.map((path, index) => {
        if (!path) return values[index]!
        const alongStuds = studEdges[x]! <= path.studShare ? path.stud : path.fill
        return alongStuds + (crossEdges[y]! <= path.crossShare ? path.crossMember : path.crossFill)
      })
      const area = (studEdges[x]! - studEdges[x - 1]!) * (crossEdges[y]! - crossEdges[y - 1]!)
      const weight = area / cell.reduce((sum, value) => sum + value, surfaces)
      conductance += weight
      cell.forEach((value, index) => {
        weighted[index]! += weight * value
      })
    }
  return { values: weighted.map(sum => sum / conductance), total: 1 / conductance }
}
