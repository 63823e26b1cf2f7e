import { roundToMm } from '../numbers.ts'
import { replaceSome } from './sharing.ts'
import type { Level, ProjectFile } from './types.ts'

export const BASE_LEVEL = {
  id: 'layer-default',
  name: 'Default',
  elevationM: 0,
  isBase: true,
} satisfies Level

/** An elevation this near to a level's is that level's. */
export const LEVEL_TOLERANCE_M = 0.0005
export const STOREY_HEIGHT_M = 3

type Levels = Pick<ProjectFile, 'floors'>

export function isBaseLevel(level: Level): boolean {
  return (
    level.isBase === true || level.id === BASE_LEVEL.id || Math.abs(level.elevationM) <= LEVEL_TOLERANCE_M
  )
}

export function findLevel({ floors }: Levels, levelId: string | undefined): Level | undefined {
  return floors.find(level => level.id === levelId)
}

export function levelAtElevation({ floors }: Levels, elevationM: number): Level | undefined {
  const gap = (level: Level) => Math.abs(level.elevationM - elevationM)
  return floors.filter(level => gap(level) <= LEVEL_TOLERANCE_M).sort((a, b) => gap(a) - gap(b))[0]
}

/** The lowest level above an elevation. */
export function levelAbove({ floors }: Levels, elevationM: number): Level | undefined {
  return floors
    .filter(level => level.elevationM > elevationM + LEVEL_TOLERANCE_M)
    .sort((a, b) => a.elevationM - b.elevationM)[0]
}

export function nextLevelName({ floors }: Levels): string {
  const taken = new Set(floors.map(level => level.name))
  let number = 1
  while (taken.has(`Уровень ${number}`)) number++
  return `Уровень ${number}`
}

export function nextLevelElevationM({ floors }: Levels): number {
  return roundToMm(Math.max(0, ...floors.map(level => level.elevationM)) + STOREY_HEIGHT_M)
}

/**
 * The document with a level at a new elevation. Its vertices and underlays follow; network nodes stay, and remember to
 * which level they belong.
 */
export function applyLevelElevation(project: ProjectFile, levelId: string, elevationM: number): ProjectFile {
  const lifted = <T extends { position: { z: number } }>(record: T): T => ({
    ...record,
    position: { ...record.position, z: elevationM },
  })
  const { floors, nodes, underlays, building } = project
  return {
    ...project,
    floors: floors.map(level => (level.id === levelId ? { ...level, elevationM } : level)),
    nodes: replaceSome(nodes, node =>
      levelAtElevation(project, node.position.z)?.id === levelId ? { ...node, levelId } : node,
    ),
    underlays: underlays.map(underlay => (underlay.floorId === levelId ? lifted(underlay) : underlay)),
    ...(building && {
      building: {
        ...building,
        vertices: building.vertices.map(vertex => (vertex.levelId === levelId ? lifted(vertex) : vertex)),
      },
    }),
  }
}

/** 1 mm, less what rounding may take from it. */
export const LEAST_LEVEL_GAP_M = 0.001 - 1e-9

export function crowdsLevel(levels: readonly Level[], elevationM: number): boolean {
  return levels.some(level => Math.abs(level.elevationM - elevationM) < LEAST_LEVEL_GAP_M)
}
