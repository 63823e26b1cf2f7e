/*
 * Tests composite layers on two levels: their own area-mixed properties, and the resistance the
 * full envelope calculation gives them. The two differ on purpose, since the full calculation
 * follows separate heat paths through filling and studs. The fixtures build a layer from a few
 * simple materials, and the cases override only what they are about. The last group ties
 * validation to the properties, which must be absent whenever a fault is reported.
 */
import { describe, expect, test } from 'vitest'
import { conducting, layer, material, wall } from '../../testing/construction.ts'
import type { EnvelopeLayer, LayerExecution, LayerKind } from '../../types.ts'
import { calculateEnvelope } from '../calculate-envelope.ts'
import { validateExecution } from './execution-check.ts'
import { defaultMasonryGeometry } from './execution-defaults.ts'
import { mortarShare } from './execution-geometry.ts'
import { addZoneProperties, executionProperties } from './execution-properties.ts'

const wool = conducting(0.045, { densityKgM3: 40 })
const pine = conducting(0.18, { densityKgM3: 500 })
const steel = conducting(58, { name: 'Сталь', densityKgM3: 7850 })

/**
 * The spread comes last, so a case can replace any field, the kind included.
 */
function framed(thicknessMm: number, values: Partial<EnvelopeLayer>): EnvelopeLayer {
  return layer('frame', thicknessMm, {
    kind: 'frame',
    material: wool,
    secondaryMaterial: pine,
    execution: { mode: 'frame', studWidthMm: 50, studStepMm: 600 },
    ...values,
  })
}

/**
 * Names no flange, so the width has to come from the 45 mm default.
 */
const steelProfile: Partial<EnvelopeLayer> = {
  secondaryMaterial: steel,
  execution: { mode: 'frame', studWidthMm: 1, studStepMm: 600 },
}
const cross = { material: pine, memberWidthMm: 50, memberDepthMm: 50, memberStepMm: 600 }
const crossed: Partial<EnvelopeLayer> = {
  kind: 'cross-frame',
  execution: { mode: 'frame', studWidthMm: 50, studStepMm: 600, cross },
}

describe('heat finds its way past the studs', () => {
  // Each row gives the total and the layer's own resistance; they differ by the surfaces, about
  // 0.158. For timber, the paths are 3.333 + 0.158 and 0.833 + 0.158, and weighting their
  // conductances by 11/12 and 1/12 gives 2.886. Studs side by side leave only pine: 0.15 / 0.18 =
  // 0.8333.
  test.each([
    ['timber studs', framed(150, {}), 2.886, 2.727],
    ['a steel profile', framed(150, steelProfile), 1.841, 1.682],
    ['studs and cross members', framed(200, crossed), 4.088, 3.93],
    [
      'studs side by side',
      framed(150, { execution: { mode: 'frame', studWidthMm: 600, studStepMm: 600 } }),
      0.9917,
      0.8333,
    ],
  ])('%s', (_name, frame, total, own) => {
    const result = calculateEnvelope(wall([frame]))
    expect(result.thermalResistance).toBeCloseTo(total, 3)
    expect(result.layers[0]!.thermalResistance).toBeCloseTo(own, 3)
  })

  // The kind decides, not the record: the leftover members must change neither the mixed
  // properties nor the full result, hence the exact comparison.
  test('a plain frame ignores cross members left in its make-up', () => {
    const plain = framed(200, {})
    const withLeftover = framed(200, { execution: crossed.execution })
    expect(executionProperties(withLeftover, 'B')).toEqual(executionProperties(plain, 'B'))
    expect(calculateEnvelope(wall([withLeftover])).thermalResistance).toBe(
      calculateEnvelope(wall([plain])).thermalResistance,
    )
  })
})

test('materials mix by area inside the layer', () => {
  // The mean conductivity is 0.045 × 11/12 + 0.18 / 12 = 0.05625, and 0.15 / 0.05625 = 2.667. This
  // is lower than the 2.727 found above by separate paths.
  expect(executionProperties(framed(150, {}), 'B')!.thermalResistance).toBeCloseTo(2.667, 3)
  // Two flanges of 45 × 1 mm and a web of 148 × 1 mm make 238 mm² of steel in a cell of 150 × 600
  // mm.
  const steelShare = 0.002644
  expect(executionProperties(framed(150, steelProfile), 'B')!.massPerAreaKgM2).toBeCloseTo(
    0.15 * (40 * (1 - steelShare) + 7850 * steelShare),
    2,
  )
  // The thickness of 500 mm deliberately differs from the log's sizes, to show that it has no
  // effect: resistance is 0.1 / 0.18 from the groove, and mass is 500 × π × 0.2 / 4 from the
  // diameter.
  const log = layer('log', 500, {
    kind: 'log',
    material: pine,
    execution: { mode: 'log', diameterMm: 200, grooveWidthMm: 100 },
  })
  expect(executionProperties(log, 'B')!.thermalResistance).toBeCloseTo(0.556, 3)
  expect(executionProperties(log, 'B')!.massPerAreaKgM2).toBeCloseTo(78.54, 2)
})

// A missing figure must not be read as zero, or the sum would look complete. toEqual treats an
// undefined key like an absent one, so either form passes.
test('a sum of zones lacks what one of them lacks', () => {
  const whole = { thermalResistance: 1, vaporResistance: 2, massPerAreaKgM2: 3 }
  expect(addZoneProperties(whole, { thermalResistance: 0.5 })).toEqual({ thermalResistance: 1.5 })
  expect(addZoneProperties({ thermalResistance: 1 })).toEqual({ thermalResistance: 1 })
})

// The brick is recognised by its name and gets 250 × 65 mm with joints of 12 and 10 mm: 1 − 16250
// / 20020 = 0.1883. Without joints the share is exactly 0.
test('mortar takes its share of the masonry face', () => {
  const brick = defaultMasonryGeometry(material('Кирпич'))
  expect(mortarShare(brick)).toBeCloseTo(0.1883, 4)
  expect(mortarShare({ ...brick, horizontalJointMm: 0, verticalJointMm: 0 })).toBe(0)
})

describe('an incomplete make-up says what is missing and gives no properties', () => {
  const brick = { mode: 'masonry', unitWidthMm: 250, unitHeightMm: 65 } as const
  // The layer is 150 mm thick, which some rows depend on: metal of 60 mm passes the depth test
  // (120 < 150), so only the narrower flange of 50 fails, and cross members 150 mm deep leave
  // nothing for the studs. The unnamed block gets NaN sizes and so both masonry messages.
  const cases: [LayerKind, LayerExecution | undefined, string[]][] = [
    ['solid', undefined, []],
    ['frame', undefined, []],
    ['frame', { mode: 'log', diameterMm: 1, grooveWidthMm: 1 }, ['Не задана геометрия каркаса.']],
    [
      'frame',
      { mode: 'frame', studWidthMm: 0, studStepMm: 600 },
      ['Ширина стойки должна быть больше нуля и не превышать шаг.'],
    ],
    [
      'frame',
      { mode: 'frame', studWidthMm: 60, studStepMm: 600, profileFlangeWidthMm: 50 },
      [
        'Ширина полки должна быть не меньше толщины металла и не больше шага; две толщины металла должны быть меньше глубины профиля.',
      ],
    ],
    [
      'cross-frame',
      { mode: 'frame', studWidthMm: 50, studStepMm: 600 },
      ['Задайте параметры перекрёстного каркаса.'],
    ],
    [
      'cross-frame',
      {
        mode: 'frame',
        studWidthMm: 50,
        studStepMm: 600,
        cross: { ...cross, memberWidthMm: Number.NaN, memberDepthMm: 150 },
      },
      [
        'Ширина поперечного бруска должна быть больше нуля и не превышать шаг.',
        'Высота поперечного бруска должна быть больше нуля и меньше общей толщины слоя.',
      ],
    ],
    ['masonry', { ...brick, horizontalJointMm: 0, verticalJointMm: 0 }, []],
    [
      'masonry',
      { ...brick, horizontalJointMm: Number.NaN, verticalJointMm: 10 },
      ['Укажите толщину горизонтального и вертикального швов.'],
    ],
    [
      'masonry',
      defaultMasonryGeometry(material('Блок')),
      ['Укажите длину и высоту камня.', 'Укажите толщину горизонтального и вертикального швов.'],
    ],
    ['log', undefined, ['Не задана геометрия бревна.']],
    [
      'log',
      { mode: 'log', diameterMm: 200, grooveWidthMm: 210 },
      ['Ширина паза должна быть больше нуля и не превышать диаметр бревна.'],
    ],
  ]
  test.each(cases)('%s with %j', (kind, execution, messages) => {
    const broken = framed(150, { kind, execution })
    // The order of the messages is compared too.
    expect(validateExecution(broken)).toEqual(messages)
    // Rows without messages are skipped because they differ: masonry with zero joints does have
    // properties, while a layer without a make-up has none.
    if (messages.length > 0) expect(executionProperties(broken, 'B')).toBeUndefined()
  })
})
