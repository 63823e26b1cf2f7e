import { expect, test } from 'vitest'
import { assignShortcut, DEFAULT_SHORTCUTS, normalizeShortcuts } from './shortcuts.ts'

test.each([
  ['takes a default key from another action', { move: 'KeyW' }, { move: 'KeyW', wall: '' }],
  ['drops keys that cannot be assigned', { select: 'Enter', move: 7, line: 'F13' }, {}],
  ['gives a key stored twice to the earlier action', { wall: 'F5', move: 'F5' }, { move: 'F5' }],
  ['swaps two keys', { move: 'KeyW', wall: 'KeyM' }, { move: 'KeyW', wall: 'KeyM' }],
  ['ignores what is no map', null, {}],
])('a stored map %s', (_, stored, changes) => {
  expect(normalizeShortcuts(stored)).toEqual({ ...DEFAULT_SHORTCUTS, ...changes })
})

test.each([
  ['Digit5', { ok: true, shortcuts: { ...DEFAULT_SHORTCUTS, move: 'Digit5' } }],
  ['KeyM', { ok: true, shortcuts: DEFAULT_SHORTCUTS }],
  ['KeyW', { ok: false, message: 'Клавиша W уже назначена: Стена' }],
  ['Numpad5', { ok: false, message: expect.stringContaining('Назначить можно') }],
])('assigning %s to the move tool', (code, answer) => {
  expect(assignShortcut(DEFAULT_SHORTCUTS, 'move', code)).toEqual(answer)
})
