import { readStored, removeStored, storedKeys, writeStored } from '@marlox/ui'
import { wallPresentationOf } from '@marlox/ventilation-core'
import type { Studio } from '../studio.ts'

const KEY_START = 'luftaro.wall-calculation.v1:'

/** Each set of walls has a record of its own: another calculation, in this tab or the next, must not replace it. */
function keyOf(wallIds: readonly string[]): string {
  return KEY_START + wallIds.toSorted().join()
}

/** Keeps the draft that stands in the open calculator, for no wall has it yet if the page ends under it. */
export function keepUnfinished(wallIds: readonly string[], draft: string): void {
  writeStored(keyOf(wallIds), draft)
}

export function dropUnfinished(wallIds: readonly string[]): void {
  removeStored(keyOf(wallIds))
}

/**
 * Takes the draft that was left for exactly these walls. The calculator keeps it again once it is drawn: one that can't
 * be must not meet every later start.
 */
export function takeUnfinishedDraft(wallIds: readonly string[]): string | undefined {
  const draft = readStored(keyOf(wallIds)) ?? undefined
  dropUnfinished(wallIds)
  return draft
}

/** Tells the other tabs that the calculator over these walls is open here. Gives the function that ends that. */
export function holdUnfinished(wallIds: readonly string[]): () => void {
  const { promise, resolve } = Promise.withResolvers<void>()
  const release = () => resolve()
  void navigator.locks?.request(keyOf(wallIds), () => promise)
  // A page that the browser keeps for the way back would hold on to it, and the next could not go on.
  window.addEventListener('pagehide', release, { once: true })
  return release
}

/** Opens the calculator again over walls of the project for which it was open when a page ended. */
export async function resumeCalculation({ editor, openWallCalculator }: Studio): Promise<void> {
  const openElsewhere = new Set((await navigator.locks?.query())?.held?.map(({ name }) => name))
  const { project, enterWallSketch, setSelection } = editor.getState()
  const known = new Set(project.building?.walls.map(({ id }) => id))
  const wallIds = storedKeys()
    .filter(key => key.startsWith(KEY_START) && !openElsewhere.has(key))
    .map(key => key.slice(KEY_START.length).split(','))
    .find(ids => ids.every(id => known.has(id)))
  if (!wallIds) return
  // At rest a sketch is selected as a whole, and the calculation would be that of other walls.
  if (wallPresentationOf(project.building) === 'sketch') enterWallSketch(wallIds[0])
  setSelection(wallIds)
  openWallCalculator()
}
