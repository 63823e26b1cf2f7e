import type { WallOpening } from '@marlox/ventilation-core'
import type { Viewport } from '../../viewport.ts'
import type { ToolKey } from '../tool.ts'

/** Whether a sill is shown and typed from elevation 0 or from the base of its wall. */
export type ElevationReference = 'absolute' | 'base'

export function otherReference(reference: ElevationReference): ElevationReference {
  return reference === 'absolute' ? 'base' : 'absolute'
}

/** How high the base of the opening's wall lies above the reference. */
export function baseAboveReferenceM(
  viewport: Viewport,
  opening: WallOpening,
  reference: ElevationReference,
): number {
  return reference === 'base' ? 0 : (viewport.geometry().centerlineByWallId.get(opening.wallId)?.start.z ?? 0)
}

/** The sill height for a typed elevation; without one, and for a doorway, the sill stays. */
export function typedSillM(
  viewport: Viewport,
  opening: WallOpening,
  elevationMm: number | undefined,
  reference: ElevationReference,
): number {
  if (elevationMm === undefined || opening.kind === 'opening') return opening.sillHeightM
  return elevationMm / 1000 - baseAboveReferenceM(viewport, opening, reference)
}

/**
 * The Russian layout has the semicolon of "X; Y" on Shift+4. Its Shift has switched the reference on the way
 * down, and that must be taken back.
 */
export function isShiftedSemicolon({ pointer }: Viewport, { code, down, repeat }: ToolKey): boolean {
  return code === 'Digit4' && down && !repeat && pointer?.shift === true
}
