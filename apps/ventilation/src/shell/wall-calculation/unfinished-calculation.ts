import { readStored, removeStored, writeStored } from '@marlox/ui'
import { wallPresentationOf } from '@marlox/ventilation-core'
import type { Studio } from '../studio.ts'

const KEY = 'luftaro.wall-calculation.v1'

interface UnfinishedCalculation {
  wallIds: string[]
  /** The construction as the text of a draft. */
  draft: string
}

/** Keeps what stands in the open calculator, for no wall has it yet if the page ends under it. */
export function keepUnfinished(calculation: UnfinishedCalculation): void {
  writeStored(KEY, JSON.stringify(calculation))
}

export function dropUnfinished(): void {
  removeStored(KEY)
}

/**
 * Takes the draft that was left for exactly these walls. The calculator keeps it again once it is drawn: one that can't
 * be must not meet every later start.
 */
export function takeUnfinishedDraft(wallIds: readonly string[]): string | undefined {
  const left = readUnfinished()
  if (left?.wallIds.toSorted().join() !== wallIds.toSorted().join()) return undefined
  dropUnfinished()
  return left.draft
}

/** Opens the calculator again over the walls for which it was open when the page ended. */
export function resumeCalculation({ editor, openWallCalculator }: Studio): void {
  const { project, enterWallSketch, setSelection } = editor.getState()
  const known = new Set(project.building?.walls.map(({ id }) => id))
  const left = readUnfinished()
  // The walls of a file that was only looked at come back with it, and with them their calculation.
  if (!left?.wallIds.every(id => known.has(id))) return
  // At rest a sketch is selected as a whole, and the calculation would be that of other walls.
  if (wallPresentationOf(project.building) === 'sketch') enterWallSketch(left.wallIds[0])
  setSelection(left.wallIds)
  openWallCalculator()
}

function readUnfinished(): UnfinishedCalculation | undefined {
  try {
    return JSON.parse(readStored(KEY) ?? 'null') ?? undefined
  } catch {
    return undefined
  }
}
