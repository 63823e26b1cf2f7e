/*
 * Holds two written-down share codes against the construction they stand for. The first must come
 * out of the writer letter for letter and open to the same construction. The second refers to a
 * settlement climate by its code, so the reader needs the loaded profile as a second argument.
 * Both lead to the same `everything`, which is filled to touch as many branches of the format as
 * it can.
 */
import type { ClimateProfile } from '@marlox/climate-selector/types'
import type { EnvelopeInput } from '@marlox/thermal-core'
import { expect, test } from 'vitest'
import { SHARE_CODEBOOK_V2 } from './codebook.ts'
import { decodeShareCode } from './decode-share-code.ts'
import { encodeShareCode } from './encode-share-code.ts'

// Links live on in bookmarks and letters. A change of the format that writer and reader share would go unnoticed
// by every other test, so these codes are written down: they must never be generated anew.

const [brick, , aerated, , , , wool] = SHARE_CODEBOOK_V2.materials
/**
 * Materials are picked by their position in the codebook. This one is the last row, so a row
 * appended to the list would change the construction below and break the comparison.
 */
const brickUnit = SHARE_CODEBOOK_V2.materials.at(-1)!

/**
 * The climate takes both number forms. The cold temperature of -27.5 has one decimal and gets a
 * short code: -275 becomes 549, and 4 + 4 * 549 + 1 is 2201. The latitude has four decimals, so it
 * is written as a full double.
 */
const profile: ClimateProfile = {
  id: 'osm:n1',
  locality: 'Аксень',
  region: 'Рязанская область',
  country: 'Россия',
  source: 'ERA5-Land',
  sourceKind: 'era5',
  settlementCode: 162_525,
  datasetVersion: 'ru-1-v1',
  district: 'Рязанский район',
  latitude: 54.6264,
  longitude: 39.98,
  qualityFlags: ['mountain', 'coastal-grid'],
  period: [1973, 2022],
  coldFiveDayC: -27.5,
  heatingPeriodDays: 208,
  heatingPeriodMeanC: -3.5,
  coldMonthHumidityPct: 83,
  monthlyMeanTemperatureC: [-11, -10, -5, 5.2, 13, 17, 19, 17, 12, 4, -3, -8],
  monthlyVaporPressureHpa: [2.5, 2.6, 3.6, 6, 9, 12.4, 15, 14, 10, 7, 4.8, 3.3],
}

/**
 * The layer ids are those the reader gives out, 'link-0' and on, and 'link-1-0' inside the roof;
 * others would fail the comparison, as ids do not travel. The materials cover three ways of
 * writing: a codebook row as it is, a row with one changed conductivity, and a custom material
 * outside the codebook. The fraction 1 / 400 is 0.0025, too fine for two decimals. The disabled
 * layer, the gap without material and the stored construction without layers or area cover the
 * rest.
 */
const everything: EnvelopeInput = {
  name: 'Стена дома № 5',
  kind: 'wall',
  operationCondition: 'B',
  insideTemperatureC: 21,
  insideHumidityPct: 40,
  outsideTemperatureC: -27.5,
  outsideHumidityPct: 84,
  areaM2: Number.NaN,
  climate: { ...profile, manual: true },
  layers: [
    {
      id: 'link-0',
      name: 'Своя плита',
      kind: 'solid',
      thicknessMm: 12.5,
      enabled: true,
      material: {
        id: 'custom-1',
        name: 'Свой материал',
        category: 'Пользовательские',
        source: 'Паспорт',
        custom: true,
        densityKgM3: 900,
        heatCapacityKjKgC: 1.1,
        conductivityA: 0.21,
        conductivityB: 0.0417,
        vaporPermeability: 0.05,
        heatAbsorptionA: 3,
        heatAbsorptionB: 4,
        surfaceMassKgM2: 5,
        allowableMoistureIncreasePct: 6,
      },
      secondaryFraction: 0.1,
      homogeneity: 0.92,
      surfaceMassKgM2: 3,
      fixedThermalResistance: 0.14,
      fixedVaporResistance: 12,
    },
    {
      id: 'link-1',
      name: 'Каркас',
      kind: 'cross-frame',
      thicknessMm: 200,
      enabled: true,
      material: wool,
      secondaryMaterial: { ...aerated!, conductivityA: 0.15 },
      secondaryFraction: 1 / 400,
      execution: {
        mode: 'frame',
        studWidthMm: 1,
        studStepMm: 400,
        profileFlangeWidthMm: 45,
        cross: { material: brick!, memberWidthMm: 40, memberDepthMm: 30, memberStepMm: 500 },
      },
    },
    {
      id: 'link-2',
      name: 'Кладка',
      kind: 'masonry',
      thicknessMm: 250,
      enabled: false,
      material: brickUnit,
      secondaryMaterial: wool,
      execution: {
        mode: 'masonry',
        unitWidthMm: 250,
        unitHeightMm: 65,
        horizontalJointMm: 12,
        verticalJointMm: 10,
      },
    },
    { id: 'link-3', name: 'Зазор', kind: 'ventilated-gap', thicknessMm: 40, enabled: true },
  ],
  constructions: {
    roof: {
      name: 'Кровля',
      areaM2: 120,
      layers: [
        {
          id: 'link-1-0',
          name: 'Бревно',
          kind: 'log',
          thicknessMm: 240,
          enabled: true,
          material: brick,
          execution: { mode: 'log', diameterMm: 240, grooveWidthMm: 120 },
        },
      ],
    },
    'floor-over-unheated-basement-closed': {
      name: 'Перекрытие над неотапливаемым подвалом без проёмов',
      layers: [],
    },
  },
}

test('a link is the one it always was', () => {
  const code =
    'JwgAAf__P5kRhA2ZApwFAVhQKKUDbIwBnAGMAWQkGEABzQHVAaUCNEzlB3x0VDyFA40CB29zbTpuMQ3QkNC60YHQtdC90Ywi0KDRj9C30LDQvdGB0LrQsNGPINC-0LHQu9Cw0YHRgtGMCkVSQTUtTGFuZA3QoNC-0YHRgdC40Y8CAnEbDeAtUEtA9vkB7K1PCHJ1LTEtdjEe0KDRj9C30LDQvdGB0LrQuNC5INGA0LDQudC-0L0FZXJhNQMJbW91bnRhaW4NY29hc3RhbC1ncmlkAax7tH4frAHEApkRpAUBGtCh0YLQtdC90LAg0LTQvtC80LAg4oSWIDUEQO0HAf9_pDhdrgECtoR80LNZpT8uHCQsNAljdXN0b20tMRrQodCy0L7QuSDQvNCw0YLQtdGA0LjQsNC7IdCf0L7Qu9GM0LfQvtCy0LDRgtC10LvRjNGB0LrQuNC1D9Cf0LDRgdC_0L7RgNGCAh8N5gUcdmQU0KHQstC-0Y8g0L_Qu9C40YLQsDPEDA4HBH4BBwyEGewCAgfEAvQBpB8N0JrQsNGA0LrQsNGBtNQPvAQOAg_UD4wEZFQN0JrQu9Cw0LTQutCwCMQCAAvQl9Cw0LfQvtGAAgEN0JrRgNC-0LLQu9GPxAcBJYQPAgMDhA_EBw3QkdGA0LXQstC90L4GAAAAdQw'
  // The writer and the reader are each held to the fixed text, so a failure shows which of them
  // has moved.
  expect(encodeShareCode(everything)).toBe(code)
  expect(decodeShareCode(code)).toEqual(everything)
})

// This form is only read here: the writer now puts the climate itself into the link, as the test
// above shows.
test('an earlier link that refers to the climate of a settlement opens with that climate only', () => {
  const code =
    'JwgBCHJ1LTEtdjHd9QmAEAIfrAHEApkRpAUBGtCh0YLQtdC90LAg0LTQvtC80LAg4oSWIDUEQO0HAf9_pDhdrgECtoR80LNZpT8uHCQsNAljdXN0b20tMRrQodCy0L7QuSDQvNCw0YLQtdGA0LjQsNC7IdCf0L7Qu9GM0LfQvtCy0LDRgtC10LvRjNGB0LrQuNC1D9Cf0LDRgdC_0L7RgNGCAh8N5gUcdmQU0KHQstC-0Y8g0L_Qu9C40YLQsDPEDA4HBH4BBwyEGewCAgfEAvQBpB8N0JrQsNGA0LrQsNGBtNQPvAQOAg_UD4wEZFQN0JrQu9Cw0LTQutCwCMQCAAvQl9Cw0LfQvtGAAgEN0JrRgNC-0LLQu9GPxAcBJYQPAgMDhA_EBw3QkdGA0LXQstC90L4GAAAAyUg'
  // The profile passed in has no `manual` flag, yet the result must have it, so the flag has to
  // come from the decoding.
  expect(decodeShareCode(code, profile)).toEqual(everything)
  // No profile and the profile of settlement 8 are refused alike. Opening with a wrong climate
  // would change the calculation without a word.
  for (const other of [undefined, { ...profile, settlementCode: 8 }])
    expect(() => decodeShareCode(code, other)).toThrow(
      'Неподдерживаемая ссылка: климатический профиль необходимо загрузить.',
    )
})
