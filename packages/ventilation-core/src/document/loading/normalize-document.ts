import { normalizeBuilding } from '../../building/normalize-building.ts'
import { BASE_LEVEL, findLevel, isBaseLevel, levelAtElevation } from '../levels.ts'
import { normalizeSectionPlanes } from '../section-planes.ts'
import type { Level, ProjectFile, Underlay } from '../types.ts'
import { underlayPoint } from '../underlays.ts'

/** Levels once decided what was calculated, so a result from those days is not to be trusted. */
const LEGACY_LEVEL_KEYS = ['calculationEnabled', 'objectsVisible', 'underlayVisible']

function normalizeLevel(stored: Level): Level {
  const level = withoutKeys(stored, LEGACY_LEVEL_KEYS)
  return isBaseLevel(level)
    ? { ...level, ...BASE_LEVEL, id: level.id || BASE_LEVEL.id }
    : { ...level, name: level.name.trim() || 'Уровень' }
}

/** Repairs the levels and what stands on them. Throws when a record has a shape that cannot be repaired. */
export function normalizeProjectDocument(stored: ProjectFile): ProjectFile {
  const storedLevels = stored.floors ?? []
  const floors = storedLevels.map(normalizeLevel)
  if (!floors.some(isBaseLevel)) floors.unshift(BASE_LEVEL)
  const baseLevel = floors.find(isBaseLevel)!

  const project: ProjectFile = {
    ...stored,
    floors,
    activeFloorId: (findLevel({ floors }, stored.activeFloorId) ?? baseLevel).id,
    underlays: listOrEmpty(stored.underlays).map(underlay => normalizeUnderlay(underlay, floors, baseLevel)),
    nodes: stored.nodes.map(node => withoutKeys(node, ['floorId'])),
    building: normalizeBuilding(stored.building, floors),
    sectionPlanes: normalizeSectionPlanes(stored.sectionPlanes),
  }
  if (!project.building) delete project.building
  if (!project.sectionPlanes) delete project.sectionPlanes

  const isLegacy = storedLevels.some(level => LEGACY_LEVEL_KEYS.some(key => key in level))
  return isLegacy ? withoutCalculation(project) : project
}

export function withoutCalculation(project: ProjectFile): ProjectFile {
  return { ...withoutKeys(project, ['result']), clashes: [] }
}

export function listOrEmpty<T>(stored: T[]): T[] {
  return Array.isArray(stored) ? stored : []
}

function normalizeUnderlay(underlay: Underlay, floors: Level[], baseLevel: Level): Underlay {
  // Without an anchor the stored position is the centre of the picture.
  const corner =
    underlay.positionAnchor === 'lower-left'
      ? underlay.position
      : underlayPoint(underlay, -underlay.widthM / 2, -underlay.heightM / 2)
  const level = findLevel({ floors }, underlay.floorId) ?? levelAtElevation({ floors }, corner.z) ?? baseLevel
  return {
    ...underlay,
    floorId: level.id,
    position: { x: corner.x, y: corner.y, z: level.elevationM },
    positionAnchor: 'lower-left',
  }
}

function withoutKeys<T extends object>(record: T, keys: string[]): T {
  if (!keys.some(key => key in record)) return record
  return Object.fromEntries(Object.entries(record).filter(([key]) => !keys.includes(key))) as T
}
