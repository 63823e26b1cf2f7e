/*
 * Tests the share code from single numbers up to whole constructions. Valid constructions are
 * written, read back and compared, partly against fixed bytes. Hand-made bodies go through
 * `sealed`, which adds correct check bytes, so that a refusal comes from the content and not from
 * the check. Since the reader gives layers new ids, comparisons of whole constructions with layers
 * drop the ids first or expect those of the reader.
 */
import {
  catalogueMaterial,
  type EnvelopeInput,
  type EnvelopeLayer,
  layerDisplayName,
  newLayerId,
} from '@marlox/thermal-core'
import * as fc from 'fast-check'
import { describe, expect, test } from 'vitest'
import { catalogueEntries } from '../library/catalogue.ts'
import { entryToLayers } from '../library/place-entry.ts'
import { defaultEnvelopeInput } from '../model/default-input.ts'
import { SHARE_CODEBOOK_V1 } from './codebook.ts'
import { crc16 } from './crc16.ts'
import { decodeShareCode, unpackShareCode } from './decode-share-code.ts'
import { encodeShareCode } from './encode-share-code.ts'
import { SETTLEMENT_CLIMATE_LINK_FIELDS } from './link-fields.ts'
import { ShareCodeReader } from './share-code-reader.ts'
import { ShareCodeWriter } from './share-code-writer.ts'

const damaged = 'Ссылка на расчёт повреждена или содержит неполные данные.'
const unsupported = 'Неподдерживаемая версия ссылки на расчёт.'

/**
 * The smallest case: its climate is row 0 of the codebook and it has no layers. Many hand-made
 * bodies below describe this same wall.
 */
const wall: EnvelopeInput = {
  name: 'Наружная стена',
  kind: 'wall',
  operationCondition: 'B',
  insideTemperatureC: 20,
  insideHumidityPct: 55,
  outsideTemperatureC: 0,
  outsideHumidityPct: 77,
  areaM2: 10,
  climate: SHARE_CODEBOOK_V1.climates[0]!,
  layers: [],
}

function layerOf(materialId: string, fields: Partial<EnvelopeLayer> = {}): EnvelopeLayer {
  const material = catalogueMaterial(materialId)!
  return {
    id: newLayerId(),
    name: material.name,
    kind: 'solid',
    thicknessMm: 100,
    enabled: true,
    material,
    ...fields,
  }
}

function placed(...ids: string[]): EnvelopeLayer[] {
  return ids.flatMap(id => entryToLayers(catalogueEntries.find(entry => entry.id === id)!, newLayerId))
}

/** A code around a body of the test's own making. */
function sealed(body: readonly number[]): string {
  const check = crc16(body)
  // The check value goes last, its high byte first.
  return Buffer.from([...body, check >> 8, check & 0xff]).toString('base64url')
}

function headerOf(code: string): number {
  return unpackShareCode(code)[0]!
}

/** Layers get new ids from a link. */
function withoutIds(input: EnvelopeInput): unknown {
  // The replacer meets 'layers' at any depth, so stored constructions lose their ids too. JSON
  // writes NaN as null, so this comparison cannot tell the two apart.
  return JSON.parse(JSON.stringify(input, (name, value) => (name === 'layers' ? value.map(strip) : value)))
}

function strip({ id: _, ...layer }: EnvelopeLayer) {
  return layer
}

test('the worked examples hold', () => {
  expect(crc16(new TextEncoder().encode('123456789'))).toBe(0x29b1)
  expect(encodeShareCode(wall)).toBe('FAgCAAB38w')
  expect(decodeShareCode('FAgCAAB38w')).toEqual(wall)
  const insulated = { ...wall, operationCondition: 'A', layers: [layerOf('mineral-wool-80')] } as const
  const row6 = { ...insulated, layers: [layerOf('mineral-wool-40')] } as EnvelopeInput
  expect(encodeShareCode(row6)).toBe('FAACAAEApAYON-U')
  expect(decodeShareCode('FAACAAEApAYON-U').layers).toEqual([{ ...row6.layers[0], id: 'link-0' }])
  // A neighbouring material must give another code; otherwise the position in the codebook would
  // not count.
  expect(encodeShareCode(insulated as unknown as EnvelopeInput)).not.toBe('FAACAAEApAYON-U')
})

// Worked through: 20 gives zigzag 40 and 4 + 4 * 40 = 164, which needs two groups of seven bits,
// a4 and 01. The value 0.041 has three decimals, so a 02 and eight bytes follow.
test.each([
  [20, 'a401'],
  [-15, '78'],
  [1.5, '7d'],
  [0.88, 'c605'],
  [600, 'c425'],
  [0, '04'],
  [Number.NaN, '01'],
  [undefined, '00'],
  [0.041, '02cba145b6f3fda43f'],
  [-0, '020000000000000080'],
])('writes the number %s as %s', (value, bytes) => {
  const writer = new ShareCodeWriter()
  writer.number(value)
  expect(Buffer.from(writer.bytes).toString('hex')).toBe(bytes)
})

test('every number comes back as it was', async () => {
  // Random doubles seldom have two decimals or fewer, so hundredths are mixed in to reach the
  // short codes. Infinity is left out because the writer refuses it.
  const number = fc.oneof(
    fc.double({ noDefaultInfinity: true }),
    fc.integer().map(value => value / 100),
  )
  await fc.assert(
    fc.property(number, value => {
      const writer = new ShareCodeWriter()
      writer.number(value)
      // `toBe` compares as `Object.is` does, so NaN must come back as NaN and -0 with its sign.
      expect(new ShareCodeReader(Uint8Array.from(writer.bytes)).number()).toBe(value)
    }),
  )
})

describe('constructions come back', () => {
  const everyMake = placed(
    'assembly:timber-frame-wool',
    'assembly:cross-frame-wool',
    'assembly:metal-frame-wool',
    'assembly:autoclaved-masonry-500',
    'assembly:brick-masonry-ceramic-facing-1150',
    'special:air-gap',
    'special:ventilated-gap',
    'membrane:generic-vapor-dm-rp37',
  )
  // An unfinished width is NaN and has to survive like any number.
  const log = layerOf('wood-pine', {
    kind: 'log',
    execution: { mode: 'log', diameterMm: 240, grooveWidthMm: Number.NaN },
  })
  // The material is outside the codebook and its source is an empty text, which must not come back
  // as undefined.
  const own = layerOf('osb', {
    material: {
      id: 'custom-1',
      name: 'Свой',
      category: 'Пользовательские',
      source: '',
      custom: true,
      conductivityA: 0.0417,
    },
    homogeneity: 0.9,
  })
  const layers = [...everyMake, log, own]

  test('whole, when constructions of other kinds are kept beside', () => {
    const input: EnvelopeInput = {
      ...defaultEnvelopeInput(),
      name: 'Стена дома № 5',
      layers: [{ ...layers[0]!, enabled: false, name: 'Обшивка' }, ...layers.slice(1)],
      constructions: {
        'attic-floor': { name: 'Чердачное перекрытие', layers: [log] },
        roof: { name: 'Кровля', areaM2: Number.NaN, layers: everyMake },
      },
    }
    const code = encodeShareCode(input)
    // Keeping other constructions takes 7 in the lower part of the header, and the 32 is there as
    // well.
    expect(headerOf(code)).toBe(32 + 7)
    const read = decodeShareCode(code)
    expect(withoutIds(read)).toEqual(withoutIds(input))
    // The roof stands second here and first in the released link, yet gets 'link-1-0' in both, so
    // the number does not follow the order of properties.
    expect(read.constructions?.roof?.layers[0]?.id).toBe('link-1-0')
  })

  test('without names and disabled layers otherwise', () => {
    const input: EnvelopeInput = {
      ...wall,
      name: 'Стена',
      layers: [...layers, layerOf('osb', { enabled: false })],
    }
    const read = decodeShareCode(encodeShareCode(input))
    // The name 'Стена' is not carried; a name that goes with the kind takes its place. The
    // disabled layer at the end is gone from the result as well.
    expect(read.name).toBe('Наружная стена')
    expect(withoutIds({ ...read, layers: read.layers.map(layer => ({ ...layer, name: '' })) })).toEqual(
      withoutIds({ ...input, name: 'Наружная стена', layers: layers.map(layer => ({ ...layer, name: '' })) }),
    )
    const gaps = ['Замкнутая воздушная прослойка', 'Вентилируемая воздушная прослойка']
    // Layers without a material take the gap names in turn, so that list must keep the order of
    // the two gaps in `everyMake`.
    const names = layers.map(layer => (layer.material ? layerDisplayName(layer) : gaps.shift()))
    expect(read.layers.map(layer => layer.name)).toEqual(names)
  })
})

// A brick unit raises the header from 20 to 36. When the layer is disabled it does not travel, and
// 20 is enough again.
test.each([
  ['plain layers', {}, 20],
  ['a brick unit', { layers: [layerOf('brick-unit-ceramic-hollow-1450')] }, 36],
  ['a disabled brick unit', { layers: [layerOf('brick-unit-ceramic-hollow-1450', { enabled: false })] }, 20],
  ['steel profiles', { layers: placed('assembly:metal-frame-wool') }, 21],
  ['a climate with coordinates', { climate: { ...wall.climate, latitude: 44.6 } }, 22],
  ['another construction', { constructions: { roof: { name: 'Кровля', layers: [] } } }, 23],
])('%s take the least revision that carries them', (_, fields, header) => {
  expect(headerOf(encodeShareCode({ ...wall, ...fields }))).toBe(header)
})

test('one changed value of a catalogue material costs one value', () => {
  const layer = layerOf('mineral-wool-40')
  layer.material!.conductivityA = 0.05
  const body = unpackShareCode(encodeShareCode({ ...wall, layers: [layer] }))
  // The eight bytes skipped are the header, the kind, the climate, the field mask, the layer
  // count, the layer kind and two for the thickness. Then 15 is row 6 with changes, the mask 4 is
  // the third field, and 46 is 0.05: zigzag 10 gives 5, with two decimals.
  expect([...body.subarray(8)]).toEqual([2 * 7 + 1, 4, 4 + 4 * 10 + 2])
  expect(decodeShareCode(sealed([...body])).layers[0]!.material).toEqual(layer.material)
})

test('the corrected climate of a settlement comes back', () => {
  const climate = {
    ...SHARE_CODEBOOK_V1.climates[0]!,
    id: 'osm:n1',
    sourceKind: 'era5',
    settlementCode: 7,
    datasetVersion: 'ru-2026-v1',
    latitude: 50,
    longitude: 40,
    qualityFlags: ['mountain'],
    coldFiveDayC: -30,
    manual: true,
  } satisfies EnvelopeInput['climate']
  const input = { ...wall, climate }
  expect(decodeShareCode(encodeShareCode(input))).toEqual(input)
  // Each field owns one bit of the mask by its position, so a change to this list changes what the
  // bits mean.
  expect(SETTLEMENT_CLIMATE_LINK_FIELDS).toHaveLength(20)
})

describe('what no writer made is refused', () => {
  const code = 'FAgCAAB38w'

  test('any flipped bit', () => {
    const bytes = Buffer.from(code, 'base64url')
    // The loop reaches the header and the check bytes too. A flipped header must still count as
    // damage, not as an unknown version, so the check has to come before the version is judged.
    for (let bit = 0; bit < bytes.length * 8; bit++) {
      const flipped = Buffer.from(bytes)
      flipped[bit >> 3]! ^= 1 << (bit & 7)
      expect(() => decodeShareCode(flipped.toString('base64url'))).toThrow(damaged)
    }
  })

  // Most bodies start as the wall above does: header 20, the kind, climate row 0 and an empty
  // mask. Examples: 0xd2 and 0x08 make 82 + 8 * 128 = 1106, which is row 552, beyond the codebook;
  // 200 and 1 make 200 layers with no bytes left for them; 0xe9 and 7 make 1001.
  test.each([
    ['nothing', ''],
    ['a foreign character', 'FAgCAAB38+'],
    ['spare bits', 'FAgCAAB38x'],
    ['a length that no bytes give', 'FAgCAAB38wAAA'],
    ['too few bytes', sealed([20, 8, 2, 0])],
    ['an unknown kind', sealed([20, 7, 2, 0, 0])],
    ['a missing climate', sealed([20, 8, 0, 0, 0])],
    ['a climate beyond the codebook', sealed([20, 8, 0xd2, 0x08, 0, 0])],
    ['more layers than bytes', sealed([20, 8, 2, 0, 200, 1])],
    ['a disabled layer without names', sealed([20, 8, 2, 0, 1, 128, 4, 0])],
    ['an unknown layer kind', sealed([20, 8, 2, 0, 1, 9, 4, 0])],
    ['a layer without thickness', sealed([20, 8, 2, 0, 1, 0, 0, 0])],
    ['a padded number', sealed([20, 8, 2, 0, 0x80, 0])],
    ['unknown fields', sealed([20, 8, 2, 32, 4, 0])],
    ['bytes left over', sealed([20, 8, 2, 0, 0, 0])],
    ['a stored construction of the current kind', sealed([23, 8, 0, 2, 0, 0, 0, 1, 0, 0, 0, 0])],
    ['a kind twice', sealed([23, 8, 0, 2, 0, 0, 0, 2, 1, 0, 0, 0, 1, 0, 0, 0])],
    ['1,001 layers', sealed([20, 8, 2, 0, 0xe9, 7, ...Array(1001).fill([0, 4, 0]).flat()])],
  ])('%s', (_, text) => {
    expect(() => decodeShareCode(text)).toThrow(damaged)
  })

  test.each([
    [3, 2],
    [24, 8],
    [52, 8],
  ])('header %s %s as a version it does not know', (...header) => {
    // The check bytes are right here, so the header alone decides the message.
    expect(() => decodeShareCode(sealed([...header, 2, 0, 0]))).toThrow(unsupported)
  })

  test('but 1,000 layers and the first links open', () => {
    // Three bytes make a layer: a plain kind, a thickness of 0 and no material. The count 0xe8 and
    // 7 is 104 + 896, exactly the limit.
    expect(
      decodeShareCode(sealed([20, 8, 2, 0, 0xe8, 7, ...Array(1000).fill([0, 4, 0]).flat()])).layers,
    ).toHaveLength(1000)
    // The first links open with 3 and 1; after that comes the same body as behind header 20.
    expect(decodeShareCode(sealed([3, 1, 8, 2, 0, 0]))).toEqual(wall)
  })
})

test('a construction that no link can hold says so', () => {
  // Infinity has no code, unlike NaN, which means a value not filled in and does travel.
  expect(() => encodeShareCode({ ...wall, areaM2: Number.POSITIVE_INFINITY })).toThrow(
    'Расчёт содержит неполные или повреждённые данные.',
  )
  // The letter takes two bytes in UTF-8, so the text comes to 1,200,000 bytes, above the limit of
  // 1,048,576, though its 600,000 characters are below it.
  const large = layerOf('osb', { material: { ...catalogueMaterial('osb')!, source: 'я'.repeat(600_000) } })
  expect(() => encodeShareCode({ ...wall, layers: [large] })).toThrow('Расчёт слишком большой для ссылки.')
})
