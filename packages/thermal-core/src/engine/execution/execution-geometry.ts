import { isMetalMaterial, isPositiveNumber } from '../../materials/material-properties.ts'
import type { CrossMembers, EnvelopeLayer, MasonryExecution } from '../../types.ts'

/** A plain frame has none, whatever its make-up record carries. */
export function crossMembersOf(layer: EnvelopeLayer): CrossMembers | undefined {
  return layer.kind === 'cross-frame' && layer.execution?.mode === 'frame' ? layer.execution.cross : undefined
}

/** Depth of the studs in the direction of heat flow, mm. */
export function studZoneDepth(layer: EnvelopeLayer): number {
  return layer.thicknessMm - (crossMembersOf(layer)?.memberDepthMm ?? 0)
}

/** Flange of a steel profile that does not name its own. */
export const DEFAULT_FLANGE_WIDTH_MM = 45

/**
 * Metal studs are steel profiles, as the editor shows them. Older frames don't name the flange; in some the metal is so
 * thick that only a solid bar can be meant.
 */
export function profileFlangeWidth(layer: EnvelopeLayer): number | undefined {
  if (layer.execution?.mode !== 'frame') return undefined
  const { profileFlangeWidthMm, studWidthMm } = layer.execution
  if (profileFlangeWidthMm !== undefined) return profileFlangeWidthMm
  const isProfile = isMetalMaterial(layer.secondaryMaterial) && 2 * studWidthMm < studZoneDepth(layer)
  return isProfile ? Math.max(DEFAULT_FLANGE_WIDTH_MM, studWidthMm) : undefined
}

/** Area share of the studs or the mortar in an older layer that has no make-up. */
export function secondaryFractionOf(layer: EnvelopeLayer): number {
  return Math.min(1, Math.max(0, layer.secondaryFraction ?? 0.1))
}

/** Area share of mortar in the face of the masonry. */
export function mortarShare(masonry: MasonryExecution): number {
  const { unitWidthMm, unitHeightMm, horizontalJointMm, verticalJointMm } = masonry
  return (
    1 - (unitWidthMm * unitHeightMm) / ((unitWidthMm + verticalJointMm) * (unitHeightMm + horizontalJointMm))
  )
}

/** Groove width as a share of the log's diameter, %. */
export function logCupRatio(layer: EnvelopeLayer): number | undefined {
  if (layer.kind !== 'log' || layer.execution?.mode !== 'log') return undefined
  const { diameterMm, grooveWidthMm } = layer.execution
  return isPositiveNumber(diameterMm) && isPositiveNumber(grooveWidthMm)
    ? (grooveWidthMm / diameterMm) * 100
    : undefined
}
