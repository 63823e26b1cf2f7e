import {
  calculateEnvelope,
  type EnvelopeLayer,
  findCatalogueMaterial,
  hasExecutionKind,
  isMetalMaterial,
  layerDisplayName,
  migrateInput,
  type ThermalMaterial,
} from '@marlox/thermal-core'
import * as fc from 'fast-check'
import { expect, test } from 'vitest'
import { withLayerPatch, withMaterialValue } from '../app/layer-edits.ts'
import { catalogueEntries } from '../library/catalogue.ts'
import type { CatalogueEntry } from '../library/entry.ts'
import { entryForLayer } from '../library/entry-for-layer.ts'
import { placeEntry } from '../library/place-entry.ts'
import { defaultEnvelopeInput } from '../model/default-input.ts'
import { reportSheets } from '../report/report-sheets.ts'
import {
  applyExecutionState,
  type ExecutionWizardState,
  executionStateFromLayer,
  type MaterialSlot,
  setCross,
  withPickedMaterial,
  withSlotMaterial,
} from './execution/execution-state.ts'

const wall = defaultEnvelopeInput()
const ids = () => 'new'

/** What a press on a layer's name or on "Добавить слой" does. */
function choose(layer: EnvelopeLayer, entry: CatalogueEntry): EnvelopeLayer {
  return migrateInput({ ...wall, layers: placeEntry([layer], entry, ids, layer.id) }).input.layers[0]!
}

const singleEntries = catalogueEntries.filter(({ layers = [0] }) => layers.length === 1)
const layers = singleEntries.map(
  entry => migrateInput({ ...wall, layers: placeEntry([], entry, ids) }).input.layers[0]!,
)

const VALUES = {
  conductivityA: 0.111,
  conductivityB: 0.123,
  vaporPermeability: 0.077,
  allowableMoistureIncreasePct: 4.5,
  densityKgM3: 321,
}

test('confirming what a layer is made of changes nothing, whatever the catalogue made it of', () => {
  for (const layer of layers) {
    const own = {
      ...layer,
      thicknessMm: 250,
      ...(layer.material && { material: { ...layer.material, ...VALUES, custom: true } }),
      ...(layer.kind === 'membrane' && { fixedVaporResistance: 3.3 }),
    }
    const ofOwnMaterial = own.material
      ? { ...own, material: { ...own.material, id: 'custom-1', name: 'Свой' } }
      : own
    for (const made of [layer, own, ofOwnMaterial])
      expect(placeEntry([made], entryForLayer(made)!, ids, made.id)[0]).toBe(made)
    if (!hasExecutionKind(own)) continue
    const applied = applyExecutionState(own, executionStateFromLayer(own))
    expect(applied.name).toBe(own.name)
    expect(figuresOf(applied)).toBe(figuresOf(own))
  }
})

/** Everything that the page and the report say of a wall with the layer, but for the names. */
function figuresOf(layer: EnvelopeLayer): string {
  const [inside, outside] = [wall.layers[0]!, wall.layers[3]!]
  const input = { ...wall, layers: [inside, { ...layer, id: 'x', name: 'x' }, outside] }
  const result = { ...calculateEnvelope(input), calculatedAt: '2026-01-01' }
  return JSON.stringify([result, reportSheets(input, result).pages])
}

const materials = ['mineral-wool-80', 'eps-20', 'wood-pine', 'brick-solid', 'sp50-m-245', 'cement-mortar']
const material = fc
  .tuple(fc.constantFrom(...materials), fc.integer({ min: 1, max: 9 }), fc.boolean())
  .map(([id, factor, isOwn]): ThermalMaterial => {
    const catalogued = findCatalogueMaterial(id)!
    return isOwn
      ? { ...catalogued, conductivityB: factor / 10, densityKgM3: 100 * factor, custom: true }
      : catalogued
  })
const size = (min: number, max: number) => fc.integer({ min, max })

/** All that the dialog of a layer's make-up shows. */
const makeUp = fc.record({
  mode: fc.constantFrom('solid', 'frame', 'masonry', 'log'),
  cross: fc.boolean(),
  fill: material,
  stud: material,
  crossMember: material,
  unit: material,
  /** Without a choice, masonry is laid in what it begins with. */
  mortar: fc.option(material, { nil: undefined }),
  log: material,
  studWidthMm: size(1, 60),
  profileFlangeWidthMm: size(60, 90),
  studStepMm: size(300, 900),
  memberWidthMm: size(20, 60),
  memberDepthMm: size(20, 60),
  memberStepMm: size(300, 900),
  unitWidthMm: size(200, 600),
  unitHeightMm: size(60, 300),
  horizontalJointMm: size(0, 20),
  verticalJointMm: size(0, 20),
  diameterMm: size(180, 300),
  grooveWidthMm: size(50, 150),
  thicknessMm: size(130, 400),
})
type MakeUp = typeof makeUp extends fc.Arbitrary<infer Value> ? Value : never

/** Sets in the dialog everything that the chosen tab shows, and the thickness in the table. */
function setMakeUp(layer: EnvelopeLayer, chosen: MakeUp): EnvelopeLayer {
  const { mode, cross } = chosen
  let state: ExecutionWizardState = { ...executionStateFromLayer(layer), mode }
  const pick = (slot: MaterialSlot, picked: ThermalMaterial) => {
    state = withSlotMaterial(withPickedMaterial(state, slot, findCatalogueMaterial(picked.id)!), slot, picked)
  }
  if (mode === 'solid') pick('fill', chosen.fill)
  if (mode === 'log') {
    pick('log', chosen.log)
    const { diameterMm, grooveWidthMm } = chosen
    state = { ...state, log: { mode: 'log', diameterMm, grooveWidthMm } }
  }
  if (mode === 'masonry') {
    pick('unit', chosen.unit)
    const shownMortar = layer.kind === 'masonry' ? findCatalogueMaterial('cement-mortar') : undefined
    const mortar = chosen.mortar ?? shownMortar
    if (mortar) pick('mortar', mortar)
    const { unitWidthMm, unitHeightMm, horizontalJointMm, verticalJointMm } = chosen
    state = {
      ...state,
      masonry: { mode: 'masonry', unitWidthMm, unitHeightMm, horizontalJointMm, verticalJointMm },
    }
  }
  if (mode === 'frame') {
    pick('fill', chosen.fill)
    pick('stud', chosen.stud)
    state = setCross(state, cross)
    if (cross) pick('cross', chosen.crossMember)
    const { studWidthMm, studStepMm, profileFlangeWidthMm, memberWidthMm, memberDepthMm, memberStepMm } =
      chosen
    const { frame } = state
    state = {
      ...state,
      frame: {
        ...frame,
        studWidthMm: isMetalMaterial(chosen.stud) ? 1 + (studWidthMm % 5) : studWidthMm,
        studStepMm,
        ...(isMetalMaterial(chosen.stud) && { profileFlangeWidthMm }),
        ...(cross && { cross: { ...frame.cross!, memberWidthMm, memberDepthMm, memberStepMm } }),
      },
    }
  }
  const applied = applyExecutionState(layer, state)
  return mode === 'log' ? applied : patched(applied, { thicknessMm: chosen.thicknessMm })
}

function patched(layer: EnvelopeLayer, patch: Partial<EnvelopeLayer>): EnvelopeLayer {
  return withLayerPatch([layer], layer.id, patch)[0]!
}

/** An edit on the way, of which the last choices leave nothing. */
const edit: fc.Arbitrary<(layer: EnvelopeLayer) => EnvelopeLayer> = fc.oneof(
  fc.constantFrom(...singleEntries).map(entry => (layer: EnvelopeLayer) => choose(layer, entry)),
  makeUp.map(
    chosen => (layer: EnvelopeLayer) => (hasExecutionKind(layer) ? setMakeUp(layer, chosen) : layer),
  ),
  size(1, 900).map(thicknessMm => (layer: EnvelopeLayer) => patched(layer, { thicknessMm })),
  fc.tuple(fc.constantFrom(...(Object.keys(VALUES) as (keyof typeof VALUES)[])), size(1, 99)).map(
    ([property, value]) =>
      (layer: EnvelopeLayer) =>
        withMaterialValue([layer], layer.id, property, value / 10)[0]!,
  ),
  size(1, 99).map(
    resistance => (layer: EnvelopeLayer) =>
      layer.kind === 'membrane' ? patched(layer, { fixedVaporResistance: resistance }) : layer,
  ),
)

test('the same last choices give the same figures and the same report, whichever way one came', async () => {
  const osb = singleEntries.find(({ id }) => id === 'material:osb')!
  const fresh = layers[singleEntries.indexOf(osb)]!
  await fc.assert(
    fc.property(fc.constantFrom(...layers), fc.array(edit, { maxLength: 6 }), makeUp, (start, way, last) => {
      const former = way.reduce((layer, change) => change(layer), start)
      // A film or a gap has no make-up: a board comes in its place first.
      const changed = setMakeUp(hasExecutionKind(former) ? former : choose(former, osb), last)
      const anew = setMakeUp(fresh, last)
      expect(figuresOf(changed)).toBe(figuresOf(anew))
      expect(layerDisplayName(changed)).toBe(layerDisplayName(anew))
    }),
    { numRuns: 300 },
  )
})
