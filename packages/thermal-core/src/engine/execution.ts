/*
 * Checks the make-up of a composite layer and reduces it to one set of properties: thermal
 * resistance, vapour resistance and mass per square metre. The entry point for figures first runs
 * the validation and gives nothing if it reports a fault, so the formulas behind it can divide by
 * steps, widths and depths without checks of their own. Frames and masonry go through a common
 * area-weighted mix of two materials, while logs have formulas of their own. Lengths come in
 * millimetres and are turned into metres inside the formulas.
 */
import {
  addZoneProperties,
  conductivityFor,
  isPositiveNumber,
  materialProperty,
  profileFlangeWidth,
  type ZoneProperties,
} from '../materials/operations.ts'
import type {
  CrossMembers,
  EnvelopeLayer,
  FrameExecution,
  LogExecution,
  MasonryExecution,
  OperationCondition,
  ThermalMaterial,
} from '../types.ts'
import { crossMembersOf } from './layer-kinds.ts'

/** Depth of the studs in the direction of heat flow, mm. */
export function studZoneDepth(layer: EnvelopeLayer): number {
  // Cross members take their depth out of the layer: 200 mm with 50 mm members leaves 150 mm for
  // the studs. Without cross members the studs fill the whole thickness.
  return layer.thicknessMm - (crossMembersOf(layer)?.memberDepthMm ?? 0)
}

/** Area share of mortar in the face of the masonry. */
export function mortarShare(masonry: MasonryExecution): number {
  // One unit with one joint of each direction is the repeating cell. The vertical joint widens it
  // and the horizontal one heightens it. A 250 × 65 unit with a 12 mm horizontal and a 10 mm
  // vertical joint fills 16250 of 260 × 77 = 20020 mm², so mortar takes about 0.188.
  const { unitWidthMm, unitHeightMm, horizontalJointMm, verticalJointMm } = masonry
  return (
    1 - (unitWidthMm * unitHeightMm) / ((unitWidthMm + verticalJointMm) * (unitHeightMm + horizontalJointMm))
  )
}

function crossMemberFaults(layer: EnvelopeLayer, cross: CrossMembers | undefined): string[] {
  // The checks below read the geometry, so a missing record ends here with one message.
  if (!cross) return ['Задайте параметры перекрёстного каркаса.']
  const faults: string[] = []
  const { memberWidthMm, memberStepMm, memberDepthMm, material } = cross
  if (!isPositiveNumber(memberWidthMm) || !isPositiveNumber(memberStepMm) || memberWidthMm > memberStepMm)
    faults.push('Ширина поперечного бруска должна быть больше нуля и не превышать шаг.')
  // The depth must stay strictly below the thickness, or no depth would be left for the main
  // studs.
  if (!isPositiveNumber(memberDepthMm) || memberDepthMm >= layer.thicknessMm)
    faults.push('Высота поперечного бруска должна быть больше нуля и меньше общей толщины слоя.')
  if (!material) faults.push('Выберите материал поперечного бруска.')
  return faults
}

function frameFaults(layer: EnvelopeLayer): string[] {
  const { execution } = layer
  // A missing make-up is no fault for a frame: older layers have none. executionProperties still
  // gives nothing for them.
  if (!execution) return []
  if (execution.mode !== 'frame') return ['Не задана геометрия каркаса.']
  const faults: string[] = []
  const { studWidthMm, studStepMm, cross } = execution
  // A width equal to the step is allowed and means studs side by side, a share of 1.
  if (!isPositiveNumber(studWidthMm) || !isPositiveNumber(studStepMm) || studWidthMm > studStepMm)
    faults.push('Ширина стойки должна быть больше нуля и не превышать шаг.')
  if (!layer.material) faults.push('Выберите материал заполнения.')
  const flange = profileFlangeWidth(layer)
  // An undefined flange means solid studs and skips these checks. A profile needs room for two
  // flange thicknesses and some web between them, since profiledMass takes the web as depth minus
  // twice the metal; otherwise the web would be zero or negative.
  if (
    flange !== undefined &&
    (!isPositiveNumber(flange) ||
      flange < studWidthMm ||
      flange > studStepMm ||
      2 * studWidthMm >= studZoneDepth(layer))
  )
    faults.push(
      'Ширина полки должна быть не меньше толщины металла и не больше шага; две толщины металла должны быть меньше глубины профиля.',
    )
  if (!layer.secondaryMaterial) faults.push('Выберите материал основных стоек.')
  if (layer.kind === 'cross-frame') faults.push(...crossMemberFaults(layer, cross))
  return faults
}

function masonryFaults(layer: EnvelopeLayer): string[] {
  const { execution } = layer
  if (!execution) return []
  if (execution.mode !== 'masonry') return ['Не задана геометрия кладки.']
  const faults: string[] = []
  if (!layer.material) faults.push('Выберите материал блока или кирпича.')
  if (!layer.secondaryMaterial) faults.push('Выберите раствор.')
  if (!isPositiveNumber(execution.unitWidthMm) || !isPositiveNumber(execution.unitHeightMm))
    faults.push('Укажите длину и высоту камня.')
  // Zero is a valid joint, but NaN, infinity and negative values are refused. NaN fails the first
  // comparison, so a joint left unfilled is reported.
  if (
    ![execution.horizontalJointMm, execution.verticalJointMm].every(joint => joint >= 0 && joint < Infinity)
  )
    faults.push('Укажите толщину горизонтального и вертикального швов.')
  return faults
}

function logFaults(layer: EnvelopeLayer): string[] {
  const { execution } = layer
  // Unlike frames and masonry, a log layer without a make-up is a fault, because its resistance is
  // taken from the groove width alone.
  if (execution?.mode !== 'log') return ['Не задана геометрия бревна.']
  const faults: string[] = []
  if (!layer.material) faults.push('Выберите древесину.')
  const { diameterMm, grooveWidthMm } = execution
  if (!isPositiveNumber(diameterMm) || !isPositiveNumber(grooveWidthMm) || grooveWidthMm > diameterMm)
    faults.push('Ширина паза должна быть больше нуля и не превышать диаметр бревна.')
  return faults
}

/** What is missing or wrong in a layer's make-up, as texts for the user; empty when it is complete. */
export function validateExecution(layer: EnvelopeLayer): string[] {
  // Faults are collected and not thrown, so the user sees several at once. Kinds without a make-up
  // pass with an empty list.
  if (layer.kind === 'frame' || layer.kind === 'cross-frame') return frameFaults(layer)
  if (layer.kind === 'masonry') return masonryFaults(layer)
  if (layer.kind === 'log') return logFaults(layer)
  return []
}

/** Two materials side by side, each property mixed by area. */
export function mixZone(
  thicknessMm: number,
  primary: ThermalMaterial | undefined,
  secondary: ThermalMaterial | undefined,
  secondaryShare: number,
  condition: OperationCondition,
): ZoneProperties {
  // Clamped so that a share outside 0 to 1 can't give either material a negative weight.
  const share = Math.min(1, Math.max(0, secondaryShare))
  const depth = thicknessMm / 1000
  // Both materials must have a positive value, even where the share of one is zero. A missing
  // property drops only the result that depends on it; the other two are still given.
  const mixed = (kind: 'conductivity' | 'vapor' | 'density') => {
    const first = materialProperty(primary, condition, kind)
    const second = materialProperty(secondary, condition, kind)
    if (!isPositiveNumber(first) || !isPositiveNumber(second)) return undefined
    const value = first * (1 - share) + second * share
    return isPositiveNumber(value) ? value : undefined
  }
  const conductivity = mixed('conductivity')
  const permeability = mixed('vapor')
  const density = mixed('density')
  // For 150 mm of 0.045 and 0.18 W/(m·K) with a share of 50/600, the mean conductivity is 0.05625,
  // and 0.15 / 0.05625 gives about 2.667 m²·K/W.
  return {
    thermalResistance: conductivity && depth / conductivity,
    vaporResistance: permeability && depth / permeability,
    massPerAreaKgM2: density && depth * density,
  }
}

/** Mass of a framed zone with steel profiles, whose metal is two flanges and a web. */
function profiledMass(layer: EnvelopeLayer, frame: FrameExecution, flange: number): number | undefined {
  const fill = layer.material?.densityKgM3
  const stud = layer.secondaryMaterial?.densityKgM3
  if (!isPositiveNumber(fill) || !isPositiveNumber(stud)) return undefined
  const depth = studZoneDepth(layer)
  const metal = frame.studWidthMm
  // Steel area over the area of one step. With 1 mm metal, 45 mm flanges, a depth of 150 mm and a
  // step of 600 mm, it is (90 + 148) / 90000, or about 0.0026. The web is shortened by both flange
  // thicknesses so that the corners aren't counted twice.
  const steelShare = (2 * flange * metal + (depth - 2 * metal) * metal) / (depth * frame.studStepMm)
  return (depth / 1000) * (fill * (1 - steelShare) + stud * steelShare)
}

function frameProperties(
  layer: EnvelopeLayer,
  frame: FrameExecution,
  condition: OperationCondition,
): ZoneProperties {
  const { material, secondaryMaterial } = layer
  const studShare = frame.studWidthMm / frame.studStepMm
  // The mix takes the stud width as its share, which for a profile is the web alone.
  const studs = mixZone(studZoneDepth(layer), material, secondaryMaterial, studShare, condition)
  const flange = profileFlangeWidth(layer)
  // Only the mass is replaced for a profile, since the mix above leaves out its flanges. It
  // becomes undefined if a density is missing, even though the mix may have given one.
  if (flange !== undefined) studs.massPerAreaKgM2 = profiledMass(layer, frame, flange)
  const cross = crossMembersOf(layer)
  if (!cross) return studs
  const crossShare = cross.memberWidthMm / cross.memberStepMm
  // Heat crosses the stud zone and the cross-member zone one after the other. Both share the same
  // filling but have their own bar material and depth.
  return addZoneProperties(
    studs,
    mixZone(cross.memberDepthMm, material, cross.material, crossShare, condition),
  )
}

function logProperties(
  material: ThermalMaterial | undefined,
  log: LogExecution,
  condition: OperationCondition,
): ZoneProperties {
  // The groove, where the logs meet, stands for the whole wall's thickness; thicknessMm isn't used
  // here at all.
  const groove = log.grooveWidthMm / 1000
  const conductivity = conductivityFor(material, condition)
  const permeability = material?.vaporPermeability
  const density = material?.densityKgM3
  // A log has an area of πd²/4 and covers a height of d, so a square metre of wall holds πd/4 of
  // wood. The 4000 also turns millimetres into metres: 500 kg/m³ and 200 mm give about 78.5 kg/m².
  return {
    thermalResistance: isPositiveNumber(conductivity) ? groove / conductivity : undefined,
    vaporResistance: isPositiveNumber(permeability) ? groove / permeability : undefined,
    massPerAreaKgM2: isPositiveNumber(density) ? (density * Math.PI * log.diameterMm) / 4000 : undefined,
  }
}

/** The layer's own properties with its materials mixed by area; nothing while its make-up is incomplete. */
export function executionProperties(
  layer: EnvelopeLayer,
  condition: OperationCondition,
): ZoneProperties | undefined {
  const { kind, execution, thicknessMm, material, secondaryMaterial } = layer
  // Everything below relies on this check for positive widths and steps.
  if (!execution || validateExecution(layer).length > 0) return undefined
  // Kind and mode are separate fields, so testing the mode as well narrows the make-up to the type
  // that the helper takes.
  if ((kind === 'frame' || kind === 'cross-frame') && execution.mode === 'frame')
    return frameProperties(layer, execution, condition)
  if (kind === 'masonry' && execution.mode === 'masonry')
    return mixZone(thicknessMm, material, secondaryMaterial, mortarShare(execution), condition)
  if (kind === 'log' && execution.mode === 'log') return logProperties(material, execution, condition)
  return undefined
}
