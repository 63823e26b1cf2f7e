import { expect, test } from 'vitest'
import { readUnderfloorState, writeUnderfloorState } from './state-storage.ts'
import { defaultAutoFlags, defaultUnderfloorState, type UnderfloorState } from './underfloor-state.ts'

const KEY = 'marlox.underfloor-calculator.v1'

const STATE: UnderfloorState = {
  version: 1,
  settings: { pipeDiameterMm: 18, pipeWallMm: 2.5, spacingMm: 250, supplyC: 41, returnC: 33.5 },
  loadWm2: 80,
  lowerAirClimateId: 'osm:n1',
  isAirBelowTyped: true,
  areaM2: 12.5,
  layout: 'serpentine',
  maxRippleC: 'unlimited',
  auto: { pipe: true, spacing: false, supply: true, delta: true },
  lastTemperature: { outdoorC: -28, sourceLabel: 'Казань' },
}

function storageWith(text?: string) {
  const texts = new Map(text === undefined ? [] : [[KEY, text]])
  return {
    texts,
    read: (key: string) => texts.get(key) ?? null,
    write: (key: string, value: string) => Boolean(texts.set(key, value)),
  }
}

const changed = (change: object) => JSON.stringify({ ...STATE, ...change })

test('a state comes back as it was written', () => {
  const storage = storageWith()
  expect(readUnderfloorState(storage)).toEqual(defaultUnderfloorState())
  writeUnderfloorState(storage, STATE)
  expect(readUnderfloorState(storage)).toEqual(STATE)
  expect([...storage.texts.keys()]).toEqual([KEY])
})

test.each([
  ['broken text', '{"version":1,'],
  ['a list', '[1]'],
  ['a newer version', changed({ version: 2 })],
  ['a version in quotes', changed({ version: '1' })],
  ['a load of 0', changed({ loadWm2: 0 })],
  ['a load of null', changed({ loadWm2: null })],
  ['a pipe without a wall', changed({ settings: { ...STATE.settings, pipeWallMm: 0 } })],
  ['half a floor', changed({ settings: { ...STATE.settings, section: { screedMm: 70 } } })],
])('%s gives the default floor, and outlives the next save', (_, text) => {
  const storage = storageWith(text)
  const state = readUnderfloorState(storage)
  expect(state).toEqual(defaultUnderfloorState())
  writeUnderfloorState(storage, state)
  readUnderfloorState(storage)
  expect(storage.read(`${KEY}.unreadable`)).toBe(text)
})

test.each<[object, Partial<UnderfloorState>]>([
  [{ areaM2: -5 }, { areaM2: undefined }],
  [{ areaM2: '12' }, { areaM2: undefined }],
  [{ layout: 'Serpentine' }, { layout: 'spiral' }],
  [{ maxRippleC: 2 }, { maxRippleC: 2 }],
  [{ maxRippleC: '2' }, { maxRippleC: 4 }],
  [{ lowerAirClimateId: 7 }, { lowerAirClimateId: undefined }],
  [{ auto: { ...STATE.auto, supply: false, delta: false } }, {}],
  [{ auto: { spacing: true } }, { auto: defaultAutoFlags() }],
  [{ lastTemperature: { outdoorC: null } }, { lastTemperature: undefined }],
  [{ lastTemperature: { outdoorC: -5, sourceLabel: 3 } }, { lastTemperature: { outdoorC: -5 } }],
])('a stored %j costs no more than that field', (stored, read) => {
  expect(readUnderfloorState(storageWith(changed(stored)))).toEqual({ ...STATE, ...read })
})
