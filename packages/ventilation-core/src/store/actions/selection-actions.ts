import { filterSelection, retainSelectionGroup } from '../../document/selection.ts'
import type { StoreCore } from '../core.ts'
import { NO_SELECTION } from '../state.ts'
import type { SelectionActions, SelectionMode } from '../types.ts'

const COMBINE: Record<SelectionMode, (current: string[], picked: string[]) => string[]> = {
  replace: (_, picked) => picked,
  add: (current, picked) => [...new Set([...current, ...picked])],
  subtract: (current, picked) => {
    const dropped = new Set(picked)
    return current.filter(id => !dropped.has(id))
  },
}

/** The primary object stays while it is selected; else the last one takes its place. */
export function primaryOf(selectedIds: string[], selectedId: string | undefined): string | undefined {
  return selectedId !== undefined && selectedIds.includes(selectedId) ? selectedId : selectedIds.at(-1)
}

export function createSelectionActions({ get, set }: StoreCore): SelectionActions {
  const selectable = (ids: readonly string[]) => filterSelection(get().project, ids, get().wallSketchEditing)

  return {
    setSelected(id) {
      if (id === undefined) return set({ ...NO_SELECTION, propertyHighlightIds: undefined })
      const selectedIds = selectable([id])
      set({
        selectedIds,
        selectedId: selectedIds[0],
        activeSelectionGroup: undefined,
        propertyHighlightIds: undefined,
        inferenceLabel: undefined,
      })
    },

    setSelection(ids, mode = 'replace') {
      const state = get()
      const picked = selectable(ids)
      const selectedIds = COMBINE[mode](selectable(state.selectedIds), picked)
      set({
        selectedIds,
        selectedId: (mode === 'add' ? picked.at(-1) : undefined) ?? primaryOf(selectedIds, state.selectedId),
        activeSelectionGroup:
          mode === 'replace'
            ? undefined
            : retainSelectionGroup(state.project, selectedIds, state.activeSelectionGroup),
        propertyHighlightIds: undefined,
        inferenceLabel: undefined,
      })
    },

    setActiveSelectionGroup: group =>
      set({ activeSelectionGroup: retainSelectionGroup(get().project, get().selectedIds, group) }),

    setPropertyHighlightIds: propertyHighlightIds => set({ propertyHighlightIds }),
  }
}
