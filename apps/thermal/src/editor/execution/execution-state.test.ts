/*
 * Checks the way from a layer to the wizard's state and back. executionStateFromLayer opens a
 * layer, the picking and setting functions change the state, and applyExecutionState writes it
 * onto a layer, whose fields are then compared. The cases centre on which sizes are kept, which
 * are replaced and which come back after a change of material or mode. Layers and catalogue
 * materials are shared between the tests, so none of them may be altered.
 */
import {
  defaultMortarMaterial,
  type EnvelopeLayer,
  findCatalogueMaterial,
  layerDisplayName,
  validateExecution,
} from '@marlox/thermal-core'
import { expect, test } from 'vitest'
import {
  applyExecutionState,
  executionStateFromLayer,
  setCross,
  withPickedMaterial,
  withSlotMaterial,
} from './execution-state.ts'

const wool = findCatalogueMaterial('mineral-wool-80')!
const pine = findCatalogueMaterial('wood-pine')!
const steel = findCatalogueMaterial('sp50-m-245')!
/**
 * Switched off and with a name of its own, to show what survives a change of make-up.
 */
const woolLayer: EnvelopeLayer = {
  id: 'layer',
  name: 'Утеплитель',
  kind: 'solid',
  thicknessMm: 150,
  enabled: false,
  material: wool,
}
/**
 * The same layer with only the mode changed, so the frame has the sizes that a new state starts
 * with.
 */
const framed = { ...executionStateFromLayer(woolLayer), mode: 'frame' as const }

test('a solid layer becomes a frame of pine studs, and a solid layer again', () => {
  const frame = applyExecutionState(woolLayer, framed)
  expect(frame).toMatchObject({
    id: 'layer',
    kind: 'frame',
    thicknessMm: 150,
    enabled: false,
    material: wool,
    secondaryMaterial: pine,
    secondaryFraction: 50 / 600,
    execution: { mode: 'frame', studWidthMm: 50, studStepMm: 600 },
  })
  expect(frame.name).toBe(layerDisplayName(frame))
  expect(validateExecution(frame)).toEqual([])
  // Opened from the framed layer, so the way back does not lean on the first state.
  const solid = applyExecutionState(frame, { ...executionStateFromLayer(frame), mode: 'solid' })
  // Everything returns except the name, which now follows the material; the stud fields must be
  // gone as well.
  expect(solid).toEqual({ ...woolLayer, name: wool.name })
})

test('steel studs bring the sizes of a profile; either kind of stud gets its own sizes back', () => {
  // The 40 is typed for wood before steel is picked, to see later whether it is remembered.
  const withSteel = withPickedMaterial(
    { ...framed, frame: { ...framed.frame, studWidthMm: 40 } },
    'stud',
    steel,
  )
  // The stored fraction counts the metal's thickness, 1 of 600, and not the flange.
  expect(applyExecutionState(woolLayer, withSteel)).toMatchObject({
    secondaryFraction: 1 / 600,
    execution: { studWidthMm: 1, profileFlangeWidthMm: 45 },
  })
  // Changes a value of the same steel, which must not reset the width of 2 typed by hand.
  const retouched = withSlotMaterial(
    { ...withSteel, frame: { ...withSteel.frame, studWidthMm: 2 } },
    'stud',
    { ...steel, densityKgM3: 7800 },
  )
  expect(retouched.frame.studWidthMm).toBe(2)
  // Going through pine and back restores the 2 typed for steel, not the 1 that a first pick
  // brings.
  const steelAgain = withPickedMaterial(withPickedMaterial(retouched, 'stud', pine), 'stud', steel)
  expect(steelAgain.frame).toEqual(retouched.frame)
  const reopened = executionStateFromLayer(applyExecutionState(woolLayer, withSteel))
  // A state that lived through the change gives the typed 40 back. One reopened from the layer
  // cannot know it, as the layer held only the steel sizes, and starts from 50. Neither keeps a
  // flange width.
  expect(
    [retouched, reopened].map(
      state => applyExecutionState(woolLayer, withPickedMaterial(state, 'stud', pine)).execution,
    ),
  ).toEqual([40, 50].map(studWidthMm => ({ mode: 'frame', studWidthMm, studStepMm: 600 })))
})

test('a profile keeps its sizes when its metal gets another name', () => {
  const profile = withPickedMaterial(framed, 'stud', findCatalogueMaterial('sp50-m-247')!)
  // Sizes unlike those the profile came with, so that a reset would show.
  const typed = { ...profile, frame: { ...profile.frame, studWidthMm: 1.5, profileFlangeWidthMm: 60 } }
  const renamed = withSlotMaterial(typed, 'stud', { ...typed.stud, name: 'Профиль АД31' })
  expect(applyExecutionState(woolLayer, renamed).execution).toEqual(typed.frame)
})

test('cross members come and go with their box and are kept in between', () => {
  const crossed = setCross(framed, true)
  const wider = {
    ...crossed,
    frame: { ...crossed.frame, cross: { ...crossed.frame.cross!, memberWidthMm: 40 } },
  }
  const layer = applyExecutionState(woolLayer, wider)
  expect(layer.kind).toBe('cross-frame')
  expect(layer.execution).toMatchObject({
    cross: { material: pine, memberWidthMm: 40, memberDepthMm: 50, memberStepMm: 600 },
  })
  // Clearing the box drops the members from the applied layer, but the state still holds them:
  // ticking it again brings back the width of 40.
  const plain = setCross(wider, false)
  expect(applyExecutionState(woolLayer, plain)).toMatchObject({ kind: 'frame', execution: framed.frame })
  expect(applyExecutionState(woolLayer, setCross(plain, true)).execution).toEqual(layer.execution)
})

test('masonry takes the sizes and joints of its unit', () => {
  const brick = findCatalogueMaterial('brick-unit-ceramic-solid-1650')!
  const masonry = { ...executionStateFromLayer(woolLayer), mode: 'masonry' as const }
  // Wool brings no unit sizes, so both faults are expected until a unit is picked.
  expect(validateExecution(applyExecutionState(woolLayer, masonry))).toEqual([
    'Укажите длину и высоту камня.',
    'Укажите толщину горизонтального и вертикального швов.',
  ])
  const built = applyExecutionState(woolLayer, withPickedMaterial(masonry, 'unit', brick))
  expect(built).toMatchObject({
    kind: 'masonry',
    secondaryMaterial: defaultMortarMaterial(),
    execution: { unitWidthMm: 250, unitHeightMm: 65, horizontalJointMm: 12, verticalJointMm: 12 },
  })
  // The unit covers 250 × 65 = 16250 mm² of a cell of 262 × 77 = 20174 mm² with its joints, which
  // leaves about 0.1945 for the mortar.
  expect(built.secondaryFraction).toBeCloseTo(0.195, 3)
})

test('a unit of another density keeps the joints of a masonry that is laid alike', () => {
  const [lighter, heavier, brick] = ['sp50-m-192', 'sp50-m-191', 'brick-unit-ceramic-solid-1650'].map(
    id => findCatalogueMaterial(id)!,
  )
  const laid = withPickedMaterial(framed, 'unit', lighter!)
  // A joint of 10 typed by hand: the heavier unit, laid alike, must keep it, while the brick
  // replaces it with its own 12.
  const wide = { ...laid, masonry: { ...laid.masonry, horizontalJointMm: 10 } }
  expect(withPickedMaterial(wide, 'unit', heavier!).masonry).toEqual(wide.masonry)
  expect(withPickedMaterial(wide, 'unit', brick!).masonry).toMatchObject({ horizontalJointMm: 12 })
})

test('a log wall is as thick as its logs and starts from the wood of its layer', () => {
  const state = executionStateFromLayer({
    ...woolLayer,
    material: findCatalogueMaterial('wood-pine'),
    thicknessMm: 220,
  })
  expect(state.logMaterial.id).toBe('wood-pine')
  // Wool cannot serve as a log, so the state falls back to pine.
  expect(executionStateFromLayer(woolLayer).logMaterial.id).toBe('wood-pine')
  // Applied to the layer of 150 mm, so the thickness of 220 can only come from the diameter; the
  // groove starts at half of it.
  const log = applyExecutionState(woolLayer, { ...state, mode: 'log' })
  expect(log).toMatchObject({
    kind: 'log',
    thicknessMm: 220,
    execution: { diameterMm: 220, grooveWidthMm: 110 },
  })
  // A log wall is of one material, so no mortar or stud may be left over.
  expect(log).not.toHaveProperty('secondaryMaterial')
})

test('neither the catalogue nor the layer changes with the state', () => {
  const layer = structuredClone(woolLayer)
  // Renames the material inside the state; if the state shared the object, the layer would be
  // renamed too.
  executionStateFromLayer(layer).fill!.name = 'Другое'
  // The same for a picked material: the catalogue's pine, checked below, must keep its name.
  withPickedMaterial(framed, 'mortar', pine).mortar.name = 'Другое'
  expect(layer).toEqual(woolLayer)
  expect(pine.name).toBe('Сосна поперёк волокон')
})
