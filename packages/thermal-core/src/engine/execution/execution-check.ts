/*
 * Finds what is missing or contradictory in a layer's make-up and words it for the user. The
 * layer's kind selects one checker, which collects its messages in a fixed order; only a missing
 * or mismatched record cuts the list short. Nothing is changed or thrown, and an empty list means
 * that the geometry can be used in formulas.
 */
import { isPositiveNumber } from '../../materials/material-properties.ts'
import type { CrossMembers, EnvelopeLayer } from '../../types.ts'
import { profileFlangeWidth, studZoneDepth } from './execution-geometry.ts'

function crossMemberFaults(layer: EnvelopeLayer, cross: CrossMembers | undefined): string[] {
  if (!cross) return ['Задайте параметры перекрёстного каркаса.']
  const faults: string[] = []
  const { memberWidthMm, memberStepMm, memberDepthMm, material } = cross
  if (!isPositiveNumber(memberWidthMm) || !isPositiveNumber(memberStepMm) || memberWidthMm > memberStepMm)
    faults.push('Ширина поперечного бруска должна быть больше нуля и не превышать шаг.')
  // A member as deep as the layer is refused too, because studZoneDepth would then come out as
  // zero.
  if (!isPositiveNumber(memberDepthMm) || memberDepthMm >= layer.thicknessMm)
    faults.push('Высота поперечного бруска должна быть больше нуля и меньше общей толщины слоя.')
  if (!material) faults.push('Выберите материал поперечного бруска.')
  return faults
}

function frameFaults(layer: EnvelopeLayer): string[] {
  const { execution } = layer
  // Older frames carry no record and are read through secondaryFractionOf, so its absence isn't
  // reported.
  if (!execution) return []
  if (execution.mode !== 'frame') return ['Не задана геометрия каркаса.']
  const faults: string[] = []
  const { studWidthMm, studStepMm, cross } = execution
  if (!isPositiveNumber(studWidthMm) || !isPositiveNumber(studStepMm) || studWidthMm > studStepMm)
    faults.push('Ширина стойки должна быть больше нуля и не превышать шаг.')
  if (!layer.material) faults.push('Выберите материал заполнения.')
  const flange = profileFlangeWidth(layer)
  // A flange implied by profileFlangeWidth is at least 45 mm, no narrower than the metal, and
  // given only if the depth suffices. It can therefore fail only against the step; the other tests
  // concern a flange entered by hand.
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
  // Added last, so faults of the main studs come before those of the cross members.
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
  // Written as a positive range so that NaN, which the default geometry uses for unknown joints,
  // fails it.
  if (
    ![execution.horizontalJointMm, execution.verticalJointMm].every(joint => joint >= 0 && joint < Infinity)
  )
    faults.push('Укажите толщину горизонтального и вертикального швов.')
  return faults
}

function logFaults(layer: EnvelopeLayer): string[] {
  const { execution } = layer
  // Optional chaining lets a missing record and one of another mode share this message.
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
  // Both frame kinds share a checker, which tells them apart itself.
  if (layer.kind === 'frame' || layer.kind === 'cross-frame') return frameFaults(layer)
  if (layer.kind === 'masonry') return masonryFaults(layer)
  if (layer.kind === 'log') return logFaults(layer)
  return []
}
