/*
 * Checks the help figures of the build-up layers through the two public functions, with numbers
 * formatted as the user sees them. Each case lays a small change over one base floor and names the
 * layer to explain or compare.
 */
import type { FloorSection } from '@marlox/underfloor-core'
import { expect, test } from 'vitest'
import type { BuildUpLayer } from '../build-up-layer.ts'
import { buildUpComparison } from './comparison.ts'
import { buildUpExplanation, helpNumber } from './explanation.ts'

/**
 * Has no kinds, covering, slab or lower boundary, so cases with an empty change also test the
 * defaults: XPS, cement screed and air below.
 */
const FLOOR: FloorSection = { airAboveC: 20, airBelowC: 5, screedMm: 70, insulationMm: 50 }
/**
 * Laid under a floor without a slab it must count as absent; together with `THIN_SLAB` it is in
 * use.
 */
const WOOL = { kind: 'stoneWool', thicknessMm: 100 } as const
const THIN_SLAB = { kind: 'monolithic', thicknessMm: 30 } as const

test.each<[BuildUpLayer, Partial<FloorSection>, string]>([
  ['insulation', {}, 'XPS, 50 мм: λ = 0,034 Вт/(м·К). R = δ / λ = (50 / 1000) / 0,034 ≈ 1,4706 м²·К/Вт.'],
  ['insulation', { insulationDisabled: true }, 'R отсутствующего слоя = 0 м²·К/Вт.'],
  ['bottomInsulation', { insulationBelowSlab: WOOL }, 'R отсутствующего слоя = 0 м²·К/Вт.'],
  ['covering', { covering: { kind: 'laminate', thicknessMm: 9 } }, 'λ подложки ≈ 0,1174 м²·К/Вт.'],
  ['screed', { screedKind: 'semiDry' }, '/ 0,46 ≈ 0,1522 м²·К/Вт для однородного слоя без труб.'],
  ['slab', { slab: { kind: 'hollowCore', thicknessMm: 220 } }, '(220 / 1000) / 1,1076 ≈ 0,1986 м²·К/Вт.'],
  ['lowerAir', {}, 'Воздух снизу = 5 °C.'],
  ['lowerAir', { lowerBoundary: 'ground' }, 'R грунта = 2,1 м²·К/Вт — первая зона по СП.'],
])('the %s of %j is worked out', (layer, change, values) => {
  // Cases hold only the telling part of the text, so the prose around it may change freely.
  expect(buildUpExplanation(layer, { ...FLOOR, ...change }).values).toContain(values)
})

// The figures stand in the order of the material tables; adding or moving a material changes these
// strings. Square brackets mark the chosen row.
test.each<[BuildUpLayer, Partial<FloorSection>, string]>([
  ['screed', {}, '[0,0583] 0,1522 0,0368'],
  ['insulation', { insulationKind: 'eps' }, '1,4706 1,087 [1,3889]'],
  ['insulation', { insulationDisabled: true }, '1,4706 1,087 1,3889'],
  ['bottomInsulation', { insulationBelowSlab: WOOL }, '2,9412 2,1739 2,7778'],
  ['bottomInsulation', { insulationBelowSlab: WOOL, slab: THIN_SLAB }, '2,9412 [2,1739] 2,7778'],
  [
    'covering',
    { covering: { kind: 'tile', thicknessMm: 11 } },
    '0,0176 [0,0146] 0,0106 0,1037 0,1174 0,1381 0,1171 0,0176 0,01 0,016',
  ],
])('the %s of %j is compared, the chosen one marked', (layer, change, resistances) => {
  const cells = buildUpComparison(layer, { ...FLOOR, ...change })!.rows.map(row => {
    // Coverings are compared by the total with glue or underlay, the other layers by their only
    // resistance.
    const resistance = helpNumber(row.totalResistance ?? row.resistance)
    return row.selected ? `[${resistance}]` : resistance
  })
  expect(cells.join(' ')).toBe(resistances)
})

test('a timber floor thinner than its decks has a reason instead of values', () => {
  // The slab in use is monolithic, but its 30 mm is applied to each kind, which is what makes the
  // timber row fail.
  const { rows } = buildUpComparison('slab', { ...FLOOR, slab: THIN_SLAB })!
  expect(rows.map(row => row.issue ?? row.resistance)).toEqual([
    expect.closeTo(0.0147, 4),
    expect.any(Number),
    'Для этой модели нужна толщина больше 40 мм',
  ])
})
