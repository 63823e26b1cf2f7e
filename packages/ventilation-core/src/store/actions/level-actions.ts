import { wallBaseElevationM } from '../../building/model.ts'
import { displacedNotice, validateBuildingOpenings } from '../../building/openings/refit.ts'
import {
  applyLevelElevation,
  crowdsLevel,
  findLevel,
  isBaseLevel,
  LEAST_LEVEL_GAP_M,
  nextLevelElevationM,
  nextLevelName,
  withLevel,
} from '../../document/levels.ts'
import type { ProjectFile } from '../../document/types.ts'
import { roundToMm } from '../../numbers.ts'
import { ACCEPTED, refused } from '../action-result.ts'
import type { StoreCore } from '../core.ts'
import { NO_GESTURE, NO_SELECTION, NO_WALL_DRAWING } from '../state.ts'
import type { LevelActions } from '../types.ts'

const NOT_FOUND = 'Уровень не найден'
export const LEVELS_TOO_CLOSE = 'Высоты уровней должны отличаться минимум на 1 мм'

export function createLevelActions(core: StoreCore): LevelActions {
  const { get, commitModelEdit, commitViewEdit, commitWithoutHistory } = core
  return {
    addLayer() {
      const { project } = get()
      const id = crypto.randomUUID()
      commitModelEdit(draft => {
        const level = { id, name: nextLevelName(project), elevationM: nextLevelElevationM(project) }
        Object.assign(draft, withLevel(project, level))
        draft.activeFloorId = id
        draft.levelChosen = true
      })
      return id
    },

    updateLayer(id, { name: typedName, elevationM }) {
      let { project } = get()
      const level = findLevel(project, id)
      const name = typedName?.trim()
      if (!level) return refused(NOT_FOUND)
      if (isBaseLevel(level) && (name !== undefined || elevationM !== undefined)) {
        return refused('Название и высота базового уровня Default не изменяются')
      }
      if (name === '') return refused('Введите название уровня')
      if (elevationM !== undefined) {
        if (!Number.isFinite(elevationM)) return refused('Высота уровня должна быть числом')
        const others = project.floors.filter(other => other !== level)
        if (crowdsLevel(others, elevationM)) return refused(LEVELS_TOO_CLOSE)
        const wantedM = roundToMm(elevationM)
        if (wantedM !== level.elevationM) project = applyLevelElevation(project, id, wantedM)
        if (hasFlatWall(project))
          return refused('Изменение отметки сделает высоту связанной стены меньше 1 мм')
      }
      const refitted = validateBuildingOpenings(project.building, project.floors)
      if (!refitted.ok) return refused(refitted.message || 'Изменение уровня делает окно недопустимым')

      const isLifted = findLevel(project, id)?.elevationM !== level.elevationM
      const floors = project.floors.map(other =>
        other.id === id ? { ...other, name: name ?? other.name } : other,
      )
      const notices = [
        isLifted && project.segments.length > 0 && 'Воздуховоды остались на своей высоте',
        displacedNotice(refitted.displaced),
      ]
      commitViewEdit(
        draft =>
          Object.assign(draft, project, { floors }, project.building && { building: refitted.building }),
        { notice: notices.filter(Boolean).join('. ') || undefined },
      )
      return ACCEPTED
    },

    removeLayer(id) {
      const { project } = get()
      const level = findLevel(project, id)
      if (!level) return refused(NOT_FOUND)
      if (isBaseLevel(level)) return refused('Базовый уровень Default удалить нельзя')
      const underlayCount = project.underlays.filter(underlay => underlay.floorId === id).length
      if (underlayCount > 0) {
        return refused(`К уровню привязано подложек: ${underlayCount}. Сначала перенесите или удалите их.`)
      }
      if (project.building?.walls.some(wall => wall.baseLevelId === id || wall.topLevelId === id)) {
        return refused('Уровень связан со стеной. Сначала удалите стену или измените её высоту.')
      }
      commitViewEdit(draft => {
        draft.floors = project.floors.filter(other => other !== level)
        if (project.activeFloorId === id) draft.activeFloorId = project.floors.find(isBaseLevel)!.id
      })
      return ACCEPTED
    },

    setActiveLayer(id) {
      const { project, finishLine } = get()
      // The level that a project starts with is active before anybody has chosen it.
      if (!findLevel(project, id) || (id === project.activeFloorId && project.levelChosen)) return
      finishLine()
      commitWithoutHistory(
        draft => {
          draft.activeFloorId = id
          draft.levelChosen = true
        },
        { ...NO_WALL_DRAWING, ...NO_SELECTION, ...NO_GESTURE },
      )
    },
  }
}

/** Whether some wall that reaches up to a level has no height left. */
function hasFlatWall(project: ProjectFile): boolean {
  return (project.building?.walls ?? []).some(wall => {
    if (wall.heightM !== undefined || wall.topLevelId === undefined) return false
    const baseM = wallBaseElevationM(wall, project.floors)
    return (findLevel(project, wall.topLevelId)?.elevationM ?? baseM) - baseM < LEAST_LEVEL_GAP_M
  })
}
