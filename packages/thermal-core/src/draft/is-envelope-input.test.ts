import { expect, test } from 'vitest'
import { catalogueMaterial, defaultLayers } from '../materials/default-layers.ts'
import { wall } from '../testing/construction.ts'
import type { EnvelopeInput } from '../types.ts'
import { isEnvelopeInput } from './is-envelope-input.ts'

const input = wall(defaultLayers())
const [layer] = input.layers
const frame = { mode: 'frame', studWidthMm: 50, studStepMm: 600 }
const cross = { memberWidthMm: 50, memberDepthMm: 50, memberStepMm: 600 }
const stored = { name: 'Кровля', layers: input.layers }

function withLayer(fields: object): unknown {
  return { ...input, layers: [{ ...layer, ...fields }] }
}

function withClimate(fields: object): unknown {
  return { ...input, climate: { ...input.climate, ...fields } }
}

test.each<[string, unknown]>([
  ['the default construction', input],
  [
    'emptied numbers',
    {
      ...(withClimate({ monthlyMeanTemperatureC: Array(12).fill(Number.NaN) }) as EnvelopeInput),
      areaM2: Number.NaN,
    },
  ],
  ['further fields', withLayer({ note: 1 })],
  ['an older layer kind', withLayer({ kind: 'heterogeneous' })],
  [
    'a crossed frame',
    withLayer({ execution: { ...frame, cross: { ...cross, material: catalogueMaterial('osb') } } }),
  ],
  ['the largest settlement code', withClimate({ settlementCode: 4_294_967_295 })],
  ['32 quality flags', withClimate({ qualityFlags: Array(32).fill('mountain') })],
  ['the same layers kept beside', { ...input, constructions: { roof: stored } }],
])('accepts %s', (_, value) => {
  expect(isEnvelopeInput(value)).toBe(true)
})

test.each<[string, unknown]>([
  ['nothing', null],
  ['a list', [input]],
  ['an infinite number', { ...input, areaM2: Number.POSITIVE_INFINITY }],
  ['a null number', withClimate({ latitude: null })],
  ['an unknown kind', { ...input, kind: 'door' }],
  ['an inherited name as a kind', { ...input, constructions: { toString: stored } }],
  ['layers of one identity', { ...input, layers: [layer, layer] }],
  ['an empty place among the layers', { ...input, layers: [layer, null] }],
  ['a material without category', withLayer({ material: { ...layer!.material, category: undefined } })],
  ['a frame without step', withLayer({ execution: { ...frame, studStepMm: undefined } })],
  ['cross members without material', withLayer({ execution: { ...frame, cross } })],
  ['an execution of no mode', withLayer({ execution: { mode: 'solid' } })],
  ['33 quality flags', withClimate({ qualityFlags: Array(33).fill('mountain') })],
  ['settlement code 0', withClimate({ settlementCode: 0 })],
  ['a release with a dot', withClimate({ datasetVersion: 'ru.1' })],
  ['eleven months', withClimate({ monthlyMeanTemperatureC: Array(11).fill(0) })],
  [
    'a climate kept beside without its outside air',
    { ...input, otherClimates: [{ climate: input.climate }] },
  ],
  ['its own kind kept beside', { ...input, constructions: { wall: stored } }],
  [
    'constructions within constructions',
    { ...input, constructions: { roof: { ...stored, constructions: {} } } },
  ],
])('refuses %s', (_, value) => {
  expect(isEnvelopeInput(value)).toBe(false)
})
