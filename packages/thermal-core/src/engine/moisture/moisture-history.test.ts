/*
 * Checks how moisture is stored, moved and dried month by month, from hand-made nodes up to whole
 * walls. The first group drives redistributeMoisture directly, with flows that can be worked out
 * by hand. The others pass a calculated envelope to the five-year history and to the three-year
 * seasonal figures. In the histories index 0 is the dry start and index n the state after month n,
 * hence 61 and 37 entries.
 */
import { describe, expect, test } from 'vitest'
import { climate, conducting, filmWall, layer, wall } from '../../testing/construction.ts'
import type { EnvelopeInput } from '../../types.ts'
import { calculateEnvelope } from '../calculate-envelope.ts'
import { buildMoistureHistory } from './moisture-history.ts'
import { redistributeMoisture } from './moisture-redistribution.ts'
import { buildSeasonalDetails, cumulativeMoistureHistory, thirdYearAccumulation } from './seasonal-details.ts'

const wool = layer('wool', 150, conducting(0.04, { vaporPermeability: 0.3, densityKgM3: 40 }))
const sheet = layer('sheet', 20, conducting(1, { vaporPermeability: 0.005 }))
/**
 * The tight sheet is on the outside, so vapour from the room collects where it meets the wool.
 */
const wet = wall([wool, sheet], { insideHumidityPct: 35 })

const historyOf = (input: EnvelopeInput) => buildMoistureHistory(input, calculateEnvelope(input))
const seasonalOf = (input: EnvelopeInput) => buildSeasonalDetails(input, calculateEnvelope(input))

describe('moisture moves and dries over the months', () => {
  // The two ends have neither saturation nor owners: they only carry the vapour pressures inside
  // and outside.
  const end = { saturation: [], owners: [] }
  const months = (winter: number, summer: number) => [...Array(6).fill(winter), ...Array(6).fill(summer)]

  test.each([
    ['that never dries out', months(400, 900)],
    ['that ends every year dry', months(800, 1500)],
    ['that carries its autumn into the next year', months(800, 1500).with(11, 700)],
  ])('a single place %s stores exactly what flows in and not out', (_, saturation) => {
    const nodes = [
      { ...end, resistance: 0 },
      { resistance: 1, saturation, owners: [] },
      { ...end, resistance: 5 },
    ]
    // Inflow through a resistance of 1 less outflow through the remaining 4. At a saturation of
    // 800 that is 200 − 125 = 75, at 1500 it is −500 − 300 = −800, which empties the place in
    // summer.
    const balances = saturation.map(pressure => ((1000 - pressure - (pressure - 300) / 4) * 730.5) / 1e6)
    const snapshots = redistributeMoisture(nodes, 1000, Array(12).fill(300), 36)
    // One place has no neighbour to pass moisture to, so the full redistribution must agree with
    // the simple running balance in every month.
    cumulativeMoistureHistory(balances).forEach((amount, month) => {
      expect(snapshots[month]![1]).toBeCloseTo(amount, 12)
    })
  })

  test('what one place loses the next takes up, and once it is dry the vapour passes it by', () => {
    // In the second month the first place rises to 1100, above the pressure inside, and so loses
    // moisture to both sides.
    const nodes = [
      { ...end, resistance: 0 },
      { resistance: 1, saturation: months(600, 600).with(1, 1100), owners: [] },
      { resistance: 2, saturation: months(350, 350), owners: [] },
      { ...end, resistance: 3 },
    ]
    const [, january, february] = redistributeMoisture(nodes, 1000, Array(12).fill(300), 2)
    const month = 730.5 / 1e6
    // Flows of January: 400, 250 and 50; of February: −100, 750 and 50, then 325 and 50.
    expect(january![1]).toBeCloseTo(150 * month, 12)
    expect(january![2]).toBeCloseTo(200 * month, 12)
    // The first place loses 100 + 750 = 850, so January's 150 lasts 150 / 850, about 0.18 of
    // February.
    const untilDry = (150 * month) / 850
    expect(february![1]).toBe(0)
    // Until then the second place gains 750 − 50 = 700. Afterwards vapour flows straight past the
    // dry place at (1000 − 350) / 2 = 325, leaving 325 − 50 = 275.
    expect(february![2]).toBeCloseTo(200 * month + 700 * untilDry + 275 * (month - untilDry), 12)
  })
})

describe('five years of a wall', () => {
  test('a dry wall stays dry', () => {
    const history = historyOf(wall([sheet, wool]))
    expect(history.available).toBe(true)
    expect(history.totalKgM2).toEqual(Array(61).fill(0))
  })

  test('moisture gathers, moves and dries by the month', () => {
    const { layers, totalKgM2 } = historyOf(filmWall)
    // The brick dries out in the course of April, the block by the end of June.
    const expected = [
      [1, 0.390518, 0.195259],
      [3, 1.017405, 0.508703],
      [5, 0.708483, 0.354242],
      [7, 0, 0],
      [12, 0.708899, 0.354449],
      [60, 0.708899, 0.354449],
    ] as const
    // The block holds half of each total; the brick has the other half. Months 12 and 60 agree
    // because the wall dries out every summer and carries nothing over from year to year.
    for (const [month, total, ofBlock] of expected) {
      expect(totalKgM2[month]).toBeCloseTo(total, 5)
      expect(layers[0]!.historyKgM2[month]).toBeCloseTo(ofBlock, 5)
    }
  })

  test('moisture between two layers belongs to both, and their sum is the total', () => {
    const history = historyOf(wet)
    const [woolHistory, sheetHistory] = history.layers.map(({ historyKgM2 }) => historyKgM2)
    expect(history.layers.map(({ id }) => id)).toEqual(['wool', 'sheet'])
    expect(history.totalKgM2[0]).toBe(0)
    expect(history.totalKgM2[2]).toBeGreaterThan(0.1)
    // Splitting the moisture of a shared place must neither lose nor double any of it.
    history.totalKgM2.forEach((total, month) => {
      expect(woolHistory![month]! + sheetHistory![month]!).toBeCloseTo(total, 12)
    })
  })

  test('both faces of a closed gap are one place, shared by its neighbours', () => {
    const gap = layer('gap', 50, { kind: 'air-gap' })
    const history = historyOf(wall([wool, gap, sheet], { insideHumidityPct: 35 }))
    // The gap has no entry of its own; what gathers on its faces is credited to the wool and the
    // sheet.
    expect(history.layers.map(({ id }) => id)).toEqual(['wool', 'sheet'])
    expect(history.layers[1]!.historyKgM2[2]).toBeGreaterThan(0.1)
    // Equal halves show that the two faces are treated as one place. The check before it keeps two
    // zeros from passing.
    expect(history.layers[0]!.historyKgM2[2]).toBeCloseTo(history.layers[1]!.historyKgM2[2]!, 9)
  })

  test.each([
    ['an invalid result', wall([wool, sheet], { areaM2: -1 })],
    [
      'a climate without months',
      wall([wool, sheet], { climate: { ...climate, monthlyMeanTemperatureC: [] } }),
    ],
  ])('%s has no history and no seasonal figures', (_name, input) => {
    // The history is empty altogether, while the seasonal details still list each layer, marked as
    // insufficient-data and without amounts.
    expect(historyOf(input)).toEqual({ available: false, layers: [], totalKgM2: [] })
    const seasonal = seasonalOf(input)
    expect(seasonal).toMatchObject({ available: false, boundaries: [] })
    expect(seasonal.layers.map(({ assessment }) => assessment)).toEqual([
      'insufficient-data',
      'insufficient-data',
    ])
    expect(seasonal.layers[0]!.storageKgM2).toBeUndefined()
  })
})

describe('seasonal figures', () => {
  test('a dry layer has nothing but zeros', () => {
    const [layerDetails] = seasonalOf(wall([sheet, wool])).layers
    expect(layerDetails).toMatchObject({ assessment: 'dry', storageKgM2: 0, annualAccumulationKgM2: 0 })
    expect(layerDetails!.historyKgM2).toEqual(Array(37).fill(0))
    // With no moisture there is no wettest plane whose position could be given.
    expect(layerDetails!.historyFraction).toBeUndefined()
  })

  test('a wet boundary is measured by half the dry mass on either side', () => {
    const { boundaries } = seasonalOf(wet)
    const boundary = boundaries.find(({ index }) => index === 1)!
    expect(boundary).toMatchObject({ name: 'wool / sheet', assessment: 'risk', missingMaterials: [] })
    // (6 + 20) / 2 = 13 kg, the mass to which the stored moisture is related.
    const halfMass = (0.15 * 40 + 0.02 * 1000) / 2
    expect(boundary.increasePct).toBeCloseTo((boundary.storageKgM2 / halfMass) * 100, 9)
    expect(boundary.limitPct).toBeCloseTo(2, 9)
  })

  test('the faces of films and gaps are judged by the materials on either side', () => {
    const { layers, boundaries } = seasonalOf(filmWall)
    // Films and gap have no material to judge, so all three boundaries use the block's 150 kg and
    // the brick's 216 kg: 1.7325 / 183 is about 0.95 %.
    const halfMass = (150 + 216) / 2
    expect(boundaries.map(({ index, name }) => [index, name])).toEqual([
      [1, 'block / gap'],
      [2, 'gap / film'],
      [3, 'film / brick'],
    ])
    const storages = [1.481826, 1.732534, 0.293179]
    boundaries.forEach((boundary, index) => {
      expect(boundary.storageKgM2).toBeCloseTo(storages[index]!, 5)
      expect(boundary.increasePct).toBeCloseTo((storages[index]! / halfMass) * 100, 5)
    })
    // Faces are reported as boundaries, so the wettest plane of a layer is the nearest one within
    // it: the last of the block, the first of the brick. The block's amount is therefore slightly
    // below the 1.4818 at its face.
    expect(layers.map(({ historyFraction }) => historyFraction)).toEqual([63 / 64, 1 / 64])
    expect(layers[0]!.storageKgM2).toBeCloseTo(1.456894, 5)
  })

  test('what the third year adds is told apart from what dries every summer', () => {
    // Nothing dries, so the third year adds 12 · 0.1 = 1.2.
    expect(thirdYearAccumulation(cumulativeMoistureHistory(Array(12).fill(0.1)))).toBeCloseTo(1.2, 12)
    // The −1 in June clears everything gathered before it. Each year then ends with the same 0.1
    // from December, and the third adds nothing.
    const dries = [0.2, 0.2, 0, 0, 0, -1, 0, 0, 0, 0, 0, 0.1]
    expect(thirdYearAccumulation(cumulativeMoistureHistory(dries))).toBe(0)
    // Anything but a full year of balances yields no history here, and an empty history gives
    // undefined, not zero.
    expect(cumulativeMoistureHistory([1, 2])).toEqual([])
    expect(thirdYearAccumulation([])).toBeUndefined()
  })
})
