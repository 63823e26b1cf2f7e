import { openingCopyStrategy } from '../../building/openings/copy.ts'
import { listedOpenings, placeOpening, renameOpenings, updateOpenings } from '../../building/openings/edit.ts'
import { moveOpenings } from '../../building/openings/move.ts'
import type { BuildingEdit } from '../../building/openings/outcome.ts'
import type { Building, OpeningKind } from '../../building/types.ts'
import { ACCEPTED, refused } from '../action-result.ts'
import type { OpeningActions } from '../building-actions-types.ts'
import type { StoreCore } from '../core.ts'
import { type EditorState, NO_SELECTION } from '../state.ts'

const NONE_SELECTED: Record<OpeningKind, string> = { window: 'Окна не выбраны', opening: 'Проёмы не выбраны' }

export function createOpeningActions({ get, commitModelEdit }: StoreCore): OpeningActions {
  function commitBuilding(building: Building | undefined, also?: Partial<EditorState>) {
    commitModelEdit(draft => {
      draft.building = building
    }, also)
    return ACCEPTED
  }

  function commitUnlessRefused(edit: BuildingEdit, also?: Partial<EditorState>) {
    return edit.ok ? commitBuilding(edit.building, also) : refused(edit.message)
  }

  function idsOfKind(kind: OpeningKind, ids: readonly string[]): string[] {
    return listedOpenings(get().project.building, ids).flatMap(opening =>
      opening.kind === kind ? opening.id : [],
    )
  }

  return {
    addWallOpening(opening) {
      const { building, floors } = get().project
      return commitUnlessRefused(placeOpening(building, floors, opening), {
        ...NO_SELECTION,
        inferenceLabel: undefined,
      })
    },

    updateSelectedOpenings(kind, patch) {
      const { project, selectedIds } = get()
      const ids = idsOfKind(kind, selectedIds)
      if (ids.length === 0) return refused(NONE_SELECTED[kind])
      return commitUnlessRefused(updateOpenings(project.building, project.floors, ids, patch))
    },

    renameSelectedOpenings(kind, openingIds, name) {
      const ids = idsOfKind(kind, openingIds)
      if (ids.length === 0) return refused(NONE_SELECTED[kind])
      return commitUnlessRefused(renameOpenings(get().project.building, ids, name))
    },

    moveWallOpenings(openings) {
      const { building, floors } = get().project
      return commitUnlessRefused(moveOpenings(building, floors, openings))
    },

    copyWallOpening(sourceId, placement) {
      const copied = openingCopyStrategy.commit(get().project, sourceId, placement)
      return copied.ok ? commitBuilding(copied.document.building) : refused(copied.message)
    },
  }
}
