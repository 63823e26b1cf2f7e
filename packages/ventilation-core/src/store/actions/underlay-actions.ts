import { crowdsLevel, levelAtElevation, nextLevelName, withLevel } from '../../document/levels.ts'
import { byId } from '../../document/lookup.ts'
import type { ProjectFile, Underlay } from '../../document/types.ts'
import { calibratedSize } from '../../document/underlays.ts'
import { roundToMm } from '../../numbers.ts'
import { plainPoint } from '../../point.ts'
import { ACCEPTED, refused } from '../action-result.ts'
import type { StoreCore } from '../core.ts'
import { NO_CALIBRATION } from '../state.ts'
import type { UnderlayActions } from '../types.ts'
import { LEVELS_TOO_CLOSE } from './level-actions.ts'
import { patchWhere } from './merge-patch.ts'

export function createUnderlayActions({
  get,
  set,
  commitModelEdit,
  commitViewEdit,
}: StoreCore): UnderlayActions {
  const findUnderlay = (id: string) => byId(get().project.underlays).get(id)

  function patchUnderlay(draft: ProjectFile, id: string, patch: Partial<Underlay>): void {
    patchWhere(get().project.underlays, draft.underlays, underlay => underlay.id === id, patch)
  }

  return {
    addUnderlay: underlay => commitModelEdit(draft => draft.underlays.push(underlay)),
    updateUnderlay: (id, patch) => commitModelEdit(draft => patchUnderlay(draft, id, patch)),

    removeUnderlay(id) {
      const { project, selectedId, selectedIds, calibrationUnderlayId } = get()
      commitModelEdit(
        draft => {
          draft.underlays = project.underlays.filter(underlay => underlay.id !== id)
        },
        {
          selectedIds: selectedIds.filter(other => other !== id),
          selectedId: selectedId === id ? undefined : selectedId,
          ...(calibrationUnderlayId === id && NO_CALIBRATION),
        },
      )
    },

    setUnderlayElevation(id, requestedM) {
      const { project } = get()
      const underlay = findUnderlay(id)
      if (!underlay) return refused('Подложка не найдена')
      if (underlay.locked) return refused('Подложка заблокирована для перемещения')
      if (!Number.isFinite(requestedM)) return refused('Высота должна быть числом')
      const elevationM = roundToMm(requestedM)
      const existing = levelAtElevation(project, elevationM)
      if (!existing && crowdsLevel(project.floors, elevationM)) return refused(LEVELS_TOO_CLOSE)

      const level = existing ?? { id: crypto.randomUUID(), name: nextLevelName(project), elevationM }
      commitViewEdit(draft => {
        if (!existing) Object.assign(draft, withLevel(project, level))
        patchUnderlay(draft, id, {
          floorId: level.id,
          position: { ...underlay.position, z: level.elevationM },
        })
        draft.activeFloorId = level.id
      })
      return ACCEPTED
    },

    startUnderlayCalibration(id) {
      if (!findUnderlay(id)) return
      get().setTool('measure')
      set({
        selectedId: id,
        selectedIds: [id],
        activeSelectionGroup: undefined,
        calibrationUnderlayId: id,
      })
    },

    clearUnderlayCalibration: () => set({ calibrationUnderlayId: undefined }),

    setUnderlayCalibration(id, first, second, knownDistanceM, mode = 'uniform') {
      const underlay = findUnderlay(id)
      const calibration = { first: plainPoint(first), second: plainPoint(second), knownDistanceM, mode }
      const size = underlay && calibratedSize(underlay, calibration)
      get().updateUnderlay(id, size ? { ...size, calibration } : {})
    },
  }
}
