/*
 * Checks what a key in the measurement field sets off, and in which order. Each row puts a real
 * Studio into a state, sends one key to handleFieldKey and compares a single list that mixes
 * command names, newly chosen tools, 'left' for a blur and 'taken' for a prevented default. An
 * empty list means that the key was left to others.
 */
import type { EditorState } from '@marlox/ventilation-core'
import { expect, test, vi } from 'vitest'
import { measuring } from '../../testing/measuring.ts'
import { Studio } from '../studio.ts'
import { handleFieldKey } from './field-keys.ts'

/**
 * Has no measurement, so these rows show that a move can be cancelled before the check for an
 * editable value.
 */
const RUNNING_MOVE = { tool: 'move', moveActive: true } as const
const READ_ONLY = {
  tool: 'measure',
  measurement: { ...measuring('measure').measurement!, editable: false },
} as const

test.each<[key: string, at: string, state: Partial<EditorState>, effects: string[]]>([
  ['Tab', 'an anchor', measuring('wall', 'wall-anchor'), ['cycleWallAnchor', 'taken']],
  ['Tab', 'a length', measuring('wall', 'wall-vector'), []],
  ['.', 'a size', measuring('window', 'window-size'), []],
  ['Escape', 'a move without a value', RUNNING_MOVE, ['cancelMove', 'left', 'taken']],
  ['Escape', 'a value that is only shown', READ_ONLY, []],
  ['Escape', 'a duct', measuring('line'), ['cancelMeasurement', 'left', 'taken']],
  [
    'Escape',
    'a window',
    measuring('window', 'window-size'),
    ['cancelMeasurement', 'select', 'left', 'taken'],
  ],
  ['Escape', 'a wall', measuring('wall', 'wall-thickness'), ['select', 'left', 'taken']],
  ['Space', 'a duct', measuring('line'), ['cancelMeasurement', 'select', 'left', 'taken']],
  ['KeyZ', 'a move', RUNNING_MOVE, ['cancelMove', 'taken']],
])('%s in the field at %s', (key, _, state, effects) => {
  const studio = new Studio()
  // Set before the subscription below, or the starting tool would be recorded as an effect.
  studio.editor.setState(state)
  const seen: string[] = []
  // Commands are recorded but not run, so a tool in the list comes from a direct store action.
  vi.spyOn(studio.commands, 'execute').mockImplementation((...[name]) => void seen.push(name))
  studio.editor.subscribe(({ tool }, before) => tool !== before.tool && seen.push(tool))
  // The one string serves as key and code, since Space and KeyZ are matched by code.
  handleFieldKey(studio, {
    key,
    code: key,
    ctrlKey: key === 'KeyZ',
    currentTarget: { blur: () => seen.push('left') },
    preventDefault: () => seen.push('taken'),
    stopPropagation() {},
  } as never)
  expect(seen).toEqual(effects)
})
