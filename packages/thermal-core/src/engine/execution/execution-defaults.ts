/*
 * Supplies the starting make-up for a new frame, log or masonry layer. Materials come as clones of
 * catalogue entries, so the catalogue must hold the ids named here. Sizes are in millimetres.
 */
import { findCatalogueMaterial } from '../../materials/catalogue.ts'
import { brickMasonryTemplates, masonryGeometry, masonryTemplates } from '../../materials/masonry.ts'
import { cloneMaterial, isPositiveNumber } from '../../materials/material-properties.ts'
import type {
  CrossMembers,
  FrameExecution,
  LogExecution,
  MasonryExecution,
  ThermalMaterial,
} from '../../types.ts'
import { DEFAULT_FLANGE_WIDTH_MM } from './execution-geometry.ts'

export function defaultStudMaterial(): ThermalMaterial {
  return cloneMaterial(findCatalogueMaterial('wood-pine')!)
}

export function defaultMortarMaterial(): ThermalMaterial {
  return cloneMaterial(findCatalogueMaterial('cement-mortar')!)
}

/**
 * The cross members are left out altogether unless asked for.
 */
export function defaultFrameExecution(cross = false): FrameExecution {
  const frame: FrameExecution = { mode: 'frame', studWidthMm: 50, studStepMm: 600 }
  return cross ? { ...frame, cross: defaultCrossMembers() } : frame
}

/** A profile of sheet steel 1 mm thick. */
export const DEFAULT_STEEL_STUD = { studWidthMm: 1, profileFlangeWidthMm: DEFAULT_FLANGE_WIDTH_MM } as const

export function defaultCrossMembers(): CrossMembers {
  return { material: defaultStudMaterial(), memberWidthMm: 50, memberDepthMm: 50, memberStepMm: 600 }
}

export function defaultLogExecution(thicknessMm: number): LogExecution {
  // An unusable thickness falls back to logs of 200 mm with grooves of 100 mm; a wall of 240 mm
  // gets 240 and 120.
  const diameterMm = isPositiveNumber(thicknessMm) ? thicknessMm : 200
  return { mode: 'log', diameterMm, grooveWidthMm: diameterMm / 2 }
}

/** Unit size and joints that masonry of this unit starts from; NaN where the user has to fill them in. */
export function defaultMasonryGeometry(material: ThermalMaterial | undefined): MasonryExecution {
  // Brick templates are searched first and win if both lists name the same material.
  const template = [...brickMasonryTemplates, ...masonryTemplates].find(
    ({ materialId }) => materialId === material?.id,
  )
  // Copied so that edits to a layer don't reach the shared template.
  if (template) return { ...template.geometry }
  const text = `${material?.name ?? ''} ${material?.category ?? ''}`.toLocaleLowerCase('ru-RU')
  if (/кирпич|керамич|силикат/.test(text)) return masonryGeometry(250, 65, 12, 10)
  if (material?.id === 'bonolit-d500') return masonryGeometry(500, 250, 3, 3)
  // NaN fails the make-up checks, so the user is asked for sizes instead of getting invented ones.
  return masonryGeometry(Number.NaN, Number.NaN, Number.NaN, Number.NaN)
}
