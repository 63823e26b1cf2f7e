import { levelAbove } from '../../document/levels.ts'
import type { Level } from '../../document/types.ts'
import { isNonNegative, isPositive, isPositiveWhole } from '../../numbers.ts'
import { wallBaseElevationM } from '../model.ts'
import type { CalculatedWallField, EnvelopeCalculation, Wall } from '../types.ts'

/** A value outside its range leaves the wall's field as it is. */
export interface WallPatch {
  thicknessMm?: number
  heightMm?: number
  /** The wall reaches up to the next level above its own. */
  useNextLevel?: boolean
  thermalResistance?: number
  massPerAreaKgM2?: number
  actualThicknessMm?: number
  envelopeCalculation?: EnvelopeCalculation
  /** Set by the wall calculator; never stored on the wall. */
  source?: 'calculation'
}

const CALCULATED_FIELDS: [CalculatedWallField, (value: unknown) => boolean][] = [
  ['thermalResistance', isPositive],
  ['massPerAreaKgM2', isNonNegative],
  ['actualThicknessMm', isNonNegative],
]

export function patchedWall(source: Wall, patch: WallPatch, floors: Level[]): Wall {
  const wall = { ...source }
  if (isPositiveWhole(patch.thicknessMm)) wall.thicknessMm = patch.thicknessMm

  const setFields = CALCULATED_FIELDS.flatMap(([field, isValid]) => (isValid(patch[field]) ? field : []))
  for (const field of setFields) wall[field] = patch[field]
  if (patch.envelopeCalculation) wall.envelopeCalculation = structuredClone(patch.envelopeCalculation)
  if (wall.envelopeCalculation && patch.source !== 'calculation' && setFields.length > 0) {
    wall.envelopeCalculation = withOverrides(wall.envelopeCalculation, setFields)
  }

  if (isPositiveWhole(patch.heightMm)) {
    wall.heightM = patch.heightMm / 1000
    delete wall.topLevelId
  }
  const above = patch.useNextLevel && levelAbove({ floors }, wallBaseElevationM(wall, floors))
  if (above) {
    wall.topLevelId = above.id
    delete wall.heightM
  }
  return wall
}

function withOverrides(calculation: EnvelopeCalculation, fields: CalculatedWallField[]): EnvelopeCalculation {
  const earlier = Array.isArray(calculation.overriddenFields) ? calculation.overriddenFields : []
  return { ...calculation, overriddenFields: [...new Set([...earlier, ...fields])] }
}
