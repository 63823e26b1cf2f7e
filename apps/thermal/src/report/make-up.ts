import {
  conductivityFor,
  crossMembersOf,
  type EnvelopeLayer,
  mortarShare,
  type OperationCondition,
  profileFlangeWidth,
  type ThermalMaterial,
} from '@marlox/thermal-core'
import { formatFixed, formatGiven } from '@marlox/ui'

/** A name, its value and its unit, which no line break parts. */
export function figure(name: string, value: number | undefined, unit = ''): string {
  return `${name} ${formatGiven(value)} ${unit}`.trim().replaceAll(' ', '\u00a0')
}

const millimetres = (name: string, value: number) => figure(name, value, 'мм')
const portion = (share: number) => `доля\u00a0${formatFixed(100 * share, 1)}\u00a0%`

/** The parts of a layer that is no solid mass: λ, sizes and share of each, from which its resistance follows. */
export function makeUp(layer: EnvelopeLayer, condition: OperationCondition): string[] {
  const { execution, material, secondaryMaterial: second } = layer
  const part = (name: string, of: ThermalMaterial | undefined, ...facts: string[]) =>
    [`${name} ${figure(condition === 'A' ? 'λА' : 'λБ', conductivityFor(of, condition))}`, ...facts].join(
      ', ',
    )

  if (execution?.mode === 'log')
    return [part('Древесина', material, millimetres('паз', execution.grooveWidthMm))]
  if (execution?.mode === 'masonry') {
    const { unitWidthMm, unitHeightMm, horizontalJointMm, verticalJointMm } = execution
    const unit = part('Камень', material, millimetres(`${formatGiven(unitWidthMm)} ×`, unitHeightMm))
    const joints = [
      millimetres('швы: горизонтальный', horizontalJointMm),
      millimetres('вертикальный', verticalJointMm),
    ]
    return [
      `${unit}; ${part(`раствор «${second?.name}»`, second, ...joints, portion(mortarShare(execution)))}`,
    ]
  }
  if (execution?.mode !== 'frame') return []

  const { studWidthMm, studStepMm } = execution
  const flange = profileFlangeWidth(layer)
  const studs = [
    ...(flange === undefined
      ? [millimetres('ширина', studWidthMm)]
      : [millimetres('металл', studWidthMm), millimetres('полка', flange)]),
    millimetres('шаг', studStepMm),
    portion((flange ?? studWidthMm) / studStepMm),
  ]
  const cross = crossMembersOf(layer)
  return [
    `${part('Заполнение', material)}; ${part(`стойки «${second?.name}»`, second, ...studs)}`,
    ...(cross
      ? [
          part(
            `Поперечные бруски «${cross.material.name}»`,
            cross.material,
            millimetres('ширина', cross.memberWidthMm),
            millimetres('высота', cross.memberDepthMm),
            millimetres('шаг', cross.memberStepMm),
            portion(cross.memberWidthMm / cross.memberStepMm),
          ),
        ]
      : []),
  ]
}

/** How the resistance of such layers comes about. */
export function makeUpFormulas(layers: EnvelopeLayer[]): string[] {
  const of = (mode: string) => layers.filter(({ execution }) => execution?.mode === mode)
  const frames = of('frame')
  return [
    frames.length > 0 &&
      'Каркас: 1/R₀ = Σ(fᵢ/Rᵢ) по путям тепла через стойки и через заполнение; fᵢ — доля площади пути, Rᵢ = 1/αв + Σ(δ/λ) + 1/αн.',
    frames.length > 1 && 'Стойки всех каркасов стоят в одну линию.',
    frames.some(crossMembersOf) &&
      'Поперечные бруски: их доля и доля стоек перемножаются; глубина стоек — δ слоя без высоты бруска.',
    frames.some(layer => profileFlangeWidth(layer) !== undefined) &&
      'Профиль: R = (δ − 2t)/(λс·t/b + λз·(1 − t/b)) + 2t/λс; t — металл, b — полка, λс и λз — металл и заполнение.',
    of('masonry').length > 0 &&
      'Кладка: λ = λк·(1 − f) + λр·f; f — доля раствора, λк и λр — камень и раствор.',
    of('log').length > 0 && 'Брёвна: R = a/λ; a — ширина паза.',
  ].filter(line => line !== false)
}
