import type { EnvelopeInput, EnvelopeLayer } from '@marlox/thermal-core'
import { catalogueEntries } from '../library/catalogue.ts'
import { placeEntry } from '../library/place-entry.ts'
import { defaultEnvelopeInput } from '../model/default-input.ts'

/** The layers of a catalogue entry. */
export function entryLayers(id: string): EnvelopeLayer[] {
  return placeEntry([], catalogueEntries.find(entry => entry.id === id)!, () => crypto.randomUUID())
}

/** The calculator's first wall with other layers. */
function wall(name: string, layers: EnvelopeLayer[], changes: Partial<EnvelopeInput> = {}): EnvelopeInput {
  return { ...defaultEnvelopeInput(), name, layers, ...changes }
}

const frame = entryLayers('assembly:timber-frame-wool')

/** Boards, a vapour barrier of no thickness, a filled frame, boards. */
export const dryFrame = wall('Каркас', frame)

/** The same without its barrier in a damp room: water condenses behind the outer boards. */
export const wetFrame = wall(
  'Каркас без пароизоляции',
  frame.filter(layer => layer.kind !== 'membrane'),
  { insideHumidityPct: 55 },
)

/** Its cladding stands outside a ventilated gap. */
export const ventilatedFrame = wall('Каркас с вентзазором', [
  ...entryLayers('assembly:timber-ventilated'),
  ...entryLayers('material:osb'),
])

/** Its steel sheets let no vapour through, and its kind has the longest name. */
export const sandwichFloor = wall('Сэндвич-панель', entryLayers('assembly:steel-pir-wall'), {
  kind: 'floor-over-unheated-basement-closed',
})

/** An earlier link to three layers that only refers to the climate of settlement 1. */
export const LINK_WITHOUT_CLIMATE = '?c=FggBCHJ1LTEtdjEBAAbEAqgBAwDkEgYApAYQAFQc_nE'

export const emptyWall = wall('', [])

/** Its first layer has lost its thickness. */
export const brokenWall = wall('Без толщины', frame.with(0, { ...frame[0]!, thicknessMm: Number.NaN }))
