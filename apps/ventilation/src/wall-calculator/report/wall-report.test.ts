import { writePdf } from '@marlox/pdf/writer'
import { readPdf } from '@marlox/testing/pdf'
import type { EnvelopeInput, EnvelopeLayer } from '@marlox/thermal-core'
import { expect, test } from 'vitest'
import { calculateWallEnvelope } from '../engine/calculate-wall-envelope.ts'
import { kindChoice, materialChoice, materialEdit, newLayer } from '../layers/layer-edits.ts'
import { defaultWallInput } from '../reference/default-input.ts'
import { wallReport } from './wall-report.ts'

const block: EnvelopeLayer = { ...newLayer(), ...materialChoice(newLayer(), 'aerated-d500', []) }
const corrected = { ...block, ...materialEdit(block, { conductivityB: 0.2 }) }
const film = { ...block, ...materialChoice(block, 'vapor-membrane', []) }
const as = (kind: EnvelopeLayer['kind'], layer = block) => ({ ...layer, ...kindChoice(layer, kind, []) })

/** What the report says of the second layer from the inside, with plain spaces. */
function secondLayerText(layers: EnvelopeLayer[], conditions: Partial<EnvelopeInput> = {}): string {
  const given = [newLayer(), ...layers].map((layer, index) => ({ ...layer, id: String(index) }))
  const input = { ...defaultWallInput(), ...conditions, layers: given }
  const text = JSON.stringify(wallReport({ input, result: calculateWallEnvelope(input) }).content)
  return /"2","(.*?)"/.exec(text)![1]!.replaceAll('\\n', ' | ').replaceAll('\u00a0', ' ')
}

test.each<[string, EnvelopeLayer[], string, Partial<EnvelopeInput>?]>([
  ['a corrected λ', [corrected], 'Газобетон D500 | Значения пользователя: λБ 0,2'],
  ['one of the other condition', [corrected], 'Газобетон D500', { operationCondition: 'A' }],
  [
    'masonry',
    [{ ...as('masonry'), secondaryFraction: 0.125 }],
    'Газобетон D500 | Кладка: Раствор цементно-песчаный, доля 12,5 %',
  ],
  [
    'a layer that is not uniform',
    [{ ...as('heterogeneous'), homogeneity: 0.8 }],
    'Газобетон D500 | Коэффициент однородности 0,8',
  ],
  [
    'a film by its passport',
    [{ ...film, surfaceMassKgM2: 0.2, fixedVaporResistance: 7 }],
    'Пароизоляционная мембрана | Значения пользователя: масса 0,2 кг/м² · Rп 7',
  ],
  ['a gap that was a corrected block', [as('air-gap', corrected)], 'Замкнутая прослойка'],
  [
    'a gap of a given resistance',
    [{ ...as('air-gap'), fixedThermalResistance: 0.3 }],
    'Замкнутая прослойка | Значения пользователя: R 0,3',
  ],
])('the report names of %s what counts', (_, layers, expected, conditions) => {
  expect(secondLayerText(layers, conditions)).toBe(expected)
})

test('the heat flux of a floor is told with the coefficient that makes it less than U·Δt', () => {
  const input: EnvelopeInput = { ...defaultWallInput(), kind: 'floor-over-unheated-basement-closed' }
  const text = JSON.stringify(wallReport({ input, result: calculateWallEnvelope(input) }).content)
  expect(text).toMatch(/Тепловой поток: [\d,]+ Вт\/м² с коэффициентом n\u00a0=\u00a00,6"/)
})

test('an endless name leaves the figures of its layer on the page', async () => {
  const input = { ...defaultWallInput(), layers: [{ ...block, name: 'Плита_'.repeat(20) }] }
  const [page] = await readPdf(await writePdf(wallReport({ input, result: calculateWallEnvelope(input) })))
  expect(Math.max(...page!.texts.map(({ right }) => right))).toBeLessThan(595 - 37)
})

test('a moisture check that failed stands out', () => {
  const input = defaultWallInput()
  const text = JSON.stringify(wallReport({ input, result: calculateWallEnvelope(input) }).content)
  expect(text).toMatch(/"Есть риск конденсации\.[^"]*","color":"#a2342c"/)
  expect(text).toMatch(/"Годовая проверка не пройдена\.[^"]*","color":"#a2342c"/)
})
