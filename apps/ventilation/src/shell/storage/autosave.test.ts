/*
 * Checks the timing and the save states of startAutosave against a real editor store, with fake
 * timers and writes that the test settles by hand. A test changes the project, moves the clock
 * through stateAfter, then resolves or rejects a recorded write. This makes it possible to look at
 * the state while a write is still pending.
 */
import { createDefaultProject, createEditorStore, type ProjectFile } from '@marlox/ventilation-core'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { startAutosave } from './autosave.ts'

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

function start() {
  const editor = createEditorStore()
  const writes: ({ name: string } & PromiseWithResolvers<void>)[] = []
  const onFailure = vi.fn()
  // Records the write and leaves its promise open until the test settles it.
  function write({ name }: ProjectFile) {
    writes.push({ name, ...Promise.withResolvers<void>() })
    return writes.at(-1)!.promise
  }
  // The async advance also lets promise callbacks run, which is why a wait of 0 after a resolve is
  // enough to see the new state.
  async function stateAfter(ms: number) {
    await vi.advanceTimersByTimeAsync(ms)
    return editor.getState().saveState
  }
  // The spread state is a snapshot: its actions stay usable, but saveState must be read afresh
  // through stateAfter.
  return { ...editor.getState(), ...startAutosave(editor, write, onFailure), writes, onFailure, stateAfter }
}

test('a run of changes is written once, a moment after the last', async () => {
  const { renameProject, setHover, writes, stateAfter } = start()
  renameProject('a')
  await stateAfter(600)
  renameProject('ab')
  expect(await stateAfter(600)).toBe('saving')
  expect(writes).toEqual([])
  // Leaves the project as it is, so it must not restart the delay: the rename at 600 ms falls due
  // at 1250, which the next 50 ms reach.
  setHover({ x: 0, y: 0, z: 0 })
  expect(await stateAfter(50)).toBe('saving')
  expect(writes).toMatchObject([{ name: 'ab' }])
  writes[0]!.resolve()
  expect(await stateAfter(0)).toBe('saved')
})

test('a change during a write is not called saved until it is written itself', async () => {
  const { renameProject, writes, stateAfter } = start()
  renameProject('first')
  await stateAfter(650)
  renameProject('second')
  await stateAfter(650)
  writes[0]!.resolve()
  // The first write has succeeded, but the editor already holds a newer project, so its outcome is
  // ignored.
  expect(await stateAfter(0)).toBe('saving')
  writes[1]!.resolve()
  expect(await stateAfter(0)).toBe('saved')
})

test('failing writes are told once, shown until one succeeds, and tried again only at the next change', async () => {
  const { renameProject, writes, onFailure, stateAfter } = start()
  // Columns: state during the write, its outcome, state afterwards, and failures told so far. The
  // success in the third row ends the run of failures, so the fourth is told again.
  for (const [writing, outcome, state, told] of [
    ['saving', 'reject', 'unsaved', 1],
    ['unsaved', 'reject', 'unsaved', 1],
    ['unsaved', 'resolve', 'saved', 1],
    ['saving', 'reject', 'unsaved', 2],
  ] as const) {
    renameProject(String(writes.length))
    expect(await stateAfter(650)).toBe(writing)
    writes.at(-1)![outcome]()
    // Far longer than the delay, so a retry without a new change would show up in the final count
    // of four.
    expect([await stateAfter(5000), onFailure.mock.calls.length]).toEqual([state, told])
  }
  expect(writes).toHaveLength(4)
})

test('the last change is written when the studio goes or a file replaces the project', async () => {
  const { renameProject, setProject, stop, writes, stateAfter } = start()
  renameProject('before the file')
  // Opening a project must not discard the rename still waiting, nor cause a write of its own.
  setProject(createDefaultProject())
  await stateAfter(5000)
  renameProject('before leaving')
  // No time passes after the last rename, so stop itself has to write it.
  stop()
  expect(writes.map(({ name }) => name)).toEqual(['before the file', 'before leaving'])
})
