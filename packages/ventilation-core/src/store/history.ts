import { wallPresentationOf } from '../building/model.ts'
import { findLevel, levelOf } from '../document/levels.ts'
import { byId } from '../document/lookup.ts'
import { agrees, replaceSome, unsharedPart } from '../document/sharing.ts'
import { findSystem } from '../document/systems.ts'
import type { DuctSegment, NetworkNode, ProjectFile } from '../document/types.ts'

const HISTORY_LIMIT = 50

/** Documents are immutable, so a step of the history is only a reference to one. */
interface History {
  history: ProjectFile[]
  future: ProjectFile[]
}

/** The document with its history, as they are at one time. */
export interface Moment extends History {
  project: ProjectFile
}

export function pushHistory(history: ProjectFile[], snapshot: ProjectFile): History {
  return { history: [...history, snapshot].slice(-HISTORY_LIMIT), future: [] }
}

export function undoHistory(
  history: ProjectFile[],
  future: ProjectFile[],
  current: ProjectFile,
): Moment | undefined {
  const project = history.at(-1)
  if (!project) return undefined
  return { project, history: history.slice(0, -1), future: [current, ...future].slice(0, HISTORY_LIMIT) }
}

export function redoHistory(
  history: ProjectFile[],
  future: ProjectFile[],
  current: ProjectFile,
): Moment | undefined {
  const [project, ...later] = future
  if (!project) return undefined
  return { project, history: [...history, current].slice(-HISTORY_LIMIT), future: later }
}

/** Where two documents differ, by the names that the user knows: he may be looking at another storey. */
export function namesOfChange(now: ProjectFile, past: ProjectFile): string {
  const ids = new Set([...placesOfChange(now, past), ...placesOfChange(past, now)])
  const places = [now, past].flatMap(({ systems, floors }) =>
    [...systems, ...floors].filter(({ id }) => ids.delete(id)).map(({ name }) => name),
  )
  if (now.scenarios !== past.scenarios) places.push('Сценарий расчёта')
  if (now.settings !== past.settings) places.push('Настройки проекта')
  return [...new Set(places)].join(', ')
}

/** The ids of the systems and the levels where a document has what another one lacks or has otherwise. */
function placesOfChange(project: ProjectFile, other: ProjectFile): string[] {
  const { nodes, segments, inlineComponents, underlays, building } = project
  const components = changedIn(inlineComponents, other.inlineComponents)
  const fitted = new Set(components.map(({ segmentId }) => segmentId))
  const ducts = [...changedIn(segments, other.segments), ...segments.filter(({ id }) => fitted.has(id))]
  const ends = new Set(ducts.flatMap(({ startNodeId, endNodeId }) => [startNodeId, endNodeId]))
  const points = changedIn(nodes, other.nodes)
  const isFormed = wallPresentationOf(building) !== wallPresentationOf(other.building)
  return [
    ...changedIn(project.systems, other.systems).map(({ id }) => id),
    ...changedIn(project.floors, other.floors).map(({ id }) => id),
    ...[...points, ...ducts].map(({ systemId }) => systemId),
    ...[...points, ...nodes.filter(({ id }) => ends.has(id))].map(node => levelOf(project, node).id),
    ...changedIn(underlays, other.underlays).map(({ floorId }) => floorId),
    ...changedIn(building?.vertices, other.building?.vertices).map(({ levelId }) => levelId),
    ...changedIn(building?.walls, isFormed ? [] : other.building?.walls).map(
      ({ baseLevelId }) => baseLevelId,
    ),
    ...changedIn(building?.openings, other.building?.openings).map(
      ({ wallId }) => byId(building?.walls).get(wallId)!.baseLevelId,
    ),
  ]
}

type Stored = { id: string } & Partial<Pick<NetworkNode, 'storeyLevelId'> & DuctSegment>

/**
 * The records that another list lacks or has otherwise. What else follows is no difference: the size that a calculation
 * has given a duct, and the storey that a point names since a level was moved.
 */
function changedIn<T extends Stored>(records: readonly T[] = [], others: readonly T[] = []): T[] {
  const known = new Map<string, Stored>(unsharedPart(others, records).map(other => [other.id, other]))
  return unsharedPart(records, others).filter(record => {
    const other = known.get(record.id)
    if (record === other) return false
    const { section, storeyLevelId } = record
    const alike = other && { ...other, storeyLevelId, ...(other.sizeMode === 'auto' && { section }) }
    return !agrees(record, alike)
  })
}

/**
 * A document of the history as one goes on in it. Its name, and the level and the system on which one works, are no
 * steps, so none changes them, unless it brings or removes them. Sketched walls are seen on their own level only.
 */
export function goingOnIn(past: ProjectFile, now: ProjectFile): ProjectFile {
  const isSketch = [past, now].some(({ building }) => wallPresentationOf(building) === 'sketch')
  const keepsLevel = !isSketch && findLevel(past, now.activeFloorId) && findLevel(now, past.activeFloorId)
  const keepsSystem = findSystem(past, now.activeSystemId) && findSystem(now, past.activeSystemId)
  const { activeFloorId } = keepsLevel ? now : past
  const { activeSystemId } = keepsSystem ? now : past
  const systems = replaceSome(past.systems, system =>
    system.id === activeSystemId && system.objectsVisible === false
      ? { ...system, objectsVisible: true }
      : system,
  )
  const project = { ...past, name: now.name, activeFloorId, activeSystemId, systems }
  if (now.levelChosen) project.levelChosen = true
  return agrees(project, past) ? past : project
}
