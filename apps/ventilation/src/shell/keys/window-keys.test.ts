import type { EditorState } from '@marlox/ventilation-core'
import { expect, test, vi } from 'vitest'
import { measuring } from '../../testing/measuring.ts'
import { walledOffice } from '../../testing/projects.ts'
import { dropOutdatedTypedText } from '../measurement/typed-text.ts'
import { Studio } from '../studio.ts'
import type { KeyOwner } from './key-owner.ts'
import { handleWindowKey } from './window-keys.ts'

function openStudio(state: Partial<EditorState> = {}) {
  const studio = new Studio()
  studio.editor.setState(state)
  dropOutdatedTypedText(studio)
  const executed = vi.spyOn(studio.commands, 'execute').mock.calls
  /** Tells whether the browser was kept from the key. */
  function press(key: string, more: Partial<KeyboardEvent> = {}, owner: KeyOwner = 'drawing') {
    const event = Object.assign(
      new Event('keydown', { cancelable: true }),
      { key, code: key, shiftKey: false },
      more,
    )
    handleWindowKey(studio, event as KeyboardEvent, owner)
    return event.defaultPrevented
  }
  return { ...studio, executed, press, state: studio.editor.getState }
}

const ANCHOR = { wallId: 'wall', selectedEndpoint: 'start' } as const

test.each<[string, string, KeyOwner, Partial<EditorState>, string[]]>([
  ['Tab', 'anchored wall', 'measurement', { tool: 'wall', wallStartAnchor: ANCHOR }, ['cycleWallAnchor']],
  ['Tab', 'wall that ends on a wall', 'drawing', measuring('wall', 'wall-anchor-end'), ['cycleWallAnchor']],
  ['Tab', 'moved wall', 'drawing', measuring('move', 'wall-clearance'), ['cycleWallClearance']],
  ['Tab', 'doorway', 'drawing', { tool: 'opening' }, ['cycleWindowAnchor']],
  ['Tab', 'window', 'other', { tool: 'window' }, []],
  ['Shift', 'window', 'drawing', { tool: 'window' }, ['toggleWindowElevationReference']],
  ['Shift', 'doorway', 'drawing', { tool: 'opening' }, []],
  ['Escape', 'move', 'drawing', { ...measuring('move'), moveActive: true }, ['cancelMove']],
  ['Escape', 'duct', 'drawing', measuring('line'), ['cancelMeasurement']],
  [
    'Escape',
    'section plane',
    'drawing',
    { tool: 'move', sectionPlaneSettings: true },
    ['sectionPlaneSettings'],
  ],
  ['KeyK', 'tape', 'drawing', measuring('measure'), ['cancelMeasurement', 'sectionPlaneSettings']],
])('%s at a %s, the focus on: %s', (key, _, owner, state, commands) => {
  const { press, executed } = openStudio(state)
  expect(press(key, {}, owner)).toBe(commands.length > 0)
  expect(executed.map(([name]) => name)).toEqual(commands)
})

test.each<[Partial<EditorState>, string[], object | undefined]>([
  [measuring('wall', 'wall-vector'), [...'2500.45'], { valueMm: 2500, angleDeg: 45 }],
  [measuring('window', 'window-size'), [...'1200;900'], { valueMm: 1200, secondaryValueMm: 900 }],
  [measuring('line'), ['Backspace', '9'], { valueMm: 1239 }],
  [measuring('line'), ['5', 'Backspace'], undefined],
  [measuring('wall', 'wall-thickness'), [...'1500;90'], undefined],
  [measuring('window', 'window-size'), [...'1200х;900'], undefined],
  [measuring('move'), [...'-500'], undefined],
])('typing anywhere applies the value: %#', (state, keys, values) => {
  const { press, executed } = openStudio(state)
  for (const key of [...keys, 'Enter']) expect(press(key)).toBe(true)
  expect(executed).toEqual(values ? [['applyMeasurement', { ...values, axisOnly: false }]] : [])
})

test('a typed text outlasts the live value, but not the kind of measurement', () => {
  const { press, screen, state, editor, executed } = openStudio(measuring('wall', 'wall-vector'))
  for (const key of '007') press(key)
  state().setMeasurement({ ...state().measurement!, valueMm: 1 })
  expect(screen.getState().typedText).toBe('7')
  editor.setState(measuring('measure'))
  press('3')
  press('Enter', { shiftKey: true })
  expect(executed).toEqual([['applyMeasurement', { valueMm: 3, axisOnly: true }]])
  expect(screen.getState().typedText).toBeUndefined()
})

test.each([
  ['Enter', measuring('wall', 'wall-vector')],
  ['KeyK', {}],
])('a held %s acts once', (key, state) => {
  const { press, executed } = openStudio(state)
  for (const repeat of [false, true, true]) expect(press(key, { repeat })).toBe(true)
  expect(executed).toHaveLength(1)
})

test('Backspace deletes the selection only while there is no value to edit', () => {
  const { press, state } = openStudio({ ...measuring('move'), selectedIds: ['s3'] })
  press('Backspace')
  expect(state().project.segments).toHaveLength(5)
  state().setMeasurement(undefined)
  press('Backspace')
  expect(state().project.segments).toHaveLength(4)
})

test('Ctrl+Z and Ctrl+Y go by the physical key, and take back a running move first', () => {
  const { press, state, executed } = openStudio()
  const ctrl = (code: string, shiftKey = false) => press('я', { code, ctrlKey: true, shiftKey })
  state().addLayer()
  const levelsAfter = [
    () => ctrl('KeyZ'),
    () => ctrl('KeyY'),
    () => ctrl('KeyZ'),
    () => ctrl('KeyZ', true),
  ].map(step => step() && state().project.floors.length)
  expect(levelsAfter).toEqual([2, 3, 2, 3])
  state().setMoveActive(true)
  ctrl('KeyZ')
  expect([executed, state().project.floors.length]).toEqual([[['cancelMove']], 3])
})

test.each(['ctrlKey', 'altKey', 'metaKey'])('with %s held no letter chooses a tool', modifier => {
  const { press, state } = openStudio()
  for (const code of ['KeyC', 'KeyL', 'KeyM']) expect(press(code, { [modifier]: true })).toBe(false)
  expect(state().tool).toBe('select')
})

test('the building keys lead from the sketch of the walls to their windows', () => {
  const { press, state, screen } = openStudio({ project: walledOffice() })
  press('ц', { code: 'KeyW' })
  press('Tab')
  press('KeyD')
  expect(state()).toMatchObject({ tool: 'wall', wallAlignment: 'left' })
  expect(screen.getState()).toMatchObject({
    buildingPickerOpen: true,
    toast: { text: 'Сначала сформируйте стены: нажмите Esc' },
  })
  press('KeyM')
  press('Escape')
  press('KeyD')
  expect(state().tool).toBe('window')
  press('Escape')
  expect(state().tool).toBe('select')
})
