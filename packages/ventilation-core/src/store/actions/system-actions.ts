import { removeSome, replaceSome } from '../../document/sharing.ts'
import {
  DEFAULT_SYSTEM,
  findSystem,
  isDefaultSystem,
  isSameSystemName,
  isValidSystemColor,
  nextSystemColor,
  nextSystemName,
} from '../../document/systems.ts'
import type { ProjectFile } from '../../document/types.ts'
import { ACCEPTED, refused } from '../action-result.ts'
import type { StoreCore } from '../core.ts'
import { NO_CALIBRATION, NO_GESTURE, NO_HOVER, NO_SELECTION } from '../state.ts'
import type { SystemActions } from '../types.ts'

const NOT_FOUND = 'Сеть не найдена'

/** What was picked or measured belonged to the system that was active. */
const OTHER_SYSTEM = { ...NO_SELECTION, ...NO_HOVER, ...NO_CALIBRATION }

export function createSystemActions(core: StoreCore): SystemActions {
  const { get, commitModelEdit, commitViewEdit, commitWithoutHistory } = core
  return {
    addSystem() {
      get().finishLine()
      const { project } = get()
      const id = crypto.randomUUID()
      commitViewEdit(draft => {
        draft.systems.unshift({
          id,
          name: nextSystemName(project),
          color: nextSystemColor(project),
          kind: 'supply',
        })
        draft.activeSystemId = id
      }, OTHER_SYSTEM)
      return id
    },

    updateSystem(id, { name: typedName, color, objectsVisible }) {
      const { project } = get()
      const name = typedName?.trim()
      const system = findSystem(project, id)
      if (!system) return refused(NOT_FOUND)
      if (name !== undefined) {
        if (isDefaultSystem(id)) return refused('Название сети Default не изменяется')
        if (!name) return refused('Введите название сети')
        if (project.systems.some(other => other.id !== id && isSameSystemName(other.name, name))) {
          return refused('Сеть с таким названием уже существует')
        }
      }
      if (color !== undefined && !isValidSystemColor(color)) return refused('Выберите цвет из палитры')
      if (objectsVisible === false && id === project.activeSystemId)
        return refused('Активную сеть нельзя скрыть')

      commitViewEdit(draft => {
        const system = findSystem(draft, id)!
        if (name !== undefined) system.name = name
        if (color !== undefined) system.color = color.toUpperCase()
        if (objectsVisible !== undefined) system.objectsVisible = objectsVisible
      })
      return ACCEPTED
    },

    setActiveSystem(id) {
      const { project, finishLine } = get()
      if (!findSystem(project, id) || id === project.activeSystemId) return
      finishLine()
      commitWithoutHistory(draft => activate(draft, id), { ...OTHER_SYSTEM, ...NO_GESTURE })
    },

    reorderSystems(ids) {
      const { project } = get()
      const current = project.systems.map(system => system.id)
      const wanted = [...new Set([...ids, ...current])].filter(
        id => current.includes(id) && !isDefaultSystem(id),
      )
      commitViewEdit(draft => {
        draft.systems = [...wanted, DEFAULT_SYSTEM.id].map(id => findSystem(project, id)!)
      })
    },

    removeSystem(id, mode) {
      if (!findSystem(get().project, id)) return refused(NOT_FOUND)
      if (isDefaultSystem(id)) return refused('Сеть Default удалить нельзя')
      const wasActive = id === get().project.activeSystemId
      if (wasActive) get().finishLine()
      const { project } = get()
      commitModelEdit(
        draft => {
          Object.assign(draft, vacateSystem(project, id, mode))
          draft.systems.splice(
            project.systems.findIndex(system => system.id === id),
            1,
          )
          if (wasActive) activate(draft, DEFAULT_SYSTEM.id)
        },
        wasActive ? OTHER_SYSTEM : {},
      )
      return ACCEPTED
    },
  }
}

function activate(draft: ProjectFile, systemId: string): void {
  const system = findSystem(draft, systemId)!
  // One that is shown already stays as it is: to look at it is no change.
  if (system.objectsVisible === false) system.objectsVisible = true
  draft.activeSystemId = systemId
}

/** The network with the objects of a system, and all that hangs on them, handed to the Default system or gone. */
function vacateSystem(project: ProjectFile, systemId: string, mode: 'transfer' | 'delete') {
  const isOwn = (record: { systemId: string }) => record.systemId === systemId
  const nodeIds = new Set(project.nodes.filter(isOwn).map(node => node.id))
  const segmentIds = new Set(
    project.segments
      .filter(segment => isOwn(segment) || nodeIds.has(segment.startNodeId) || nodeIds.has(segment.endNodeId))
      .map(segment => segment.id),
  )
  const isCarried = (record: { systemId: string; segmentId: string }) =>
    isOwn(record) || segmentIds.has(record.segmentId)
  const vacate = <T extends { systemId: string }>(records: T[], leaves: (record: T) => boolean) =>
    mode === 'transfer'
      ? replaceSome(records, record => (leaves(record) ? { ...record, systemId: DEFAULT_SYSTEM.id } : record))
      : removeSome(records, leaves)
  return {
    nodes: vacate(project.nodes, isOwn),
    segments: vacate(project.segments, segment => segmentIds.has(segment.id)),
    inlineComponents: vacate(project.inlineComponents, isCarried),
    fanSlots: vacate(project.fanSlots, isCarried),
  }
}
