import { freeze } from 'immer'
import { wallVertices, withOpenings } from '../building/model.ts'
import type { Building, BuildingVertex, Wall, WallOpening } from '../building/types.ts'
import type { Level } from '../document/types.ts'
import { roundTo } from '../numbers.ts'
import type { Point3 } from '../point.ts'

export const GROUND = 'layer-default'
export const UPPER = 'layer-1'

export const LEVELS: Level[] = [
  { id: GROUND, name: 'Default', elevationM: 0, isBase: true },
  { id: UPPER, name: 'Уровень 1', elevationM: 3 },
]

/** From x, y to x, y; a centred wall of 200 mm on the ground unless the fields say otherwise. */
export type WallLine = [number, number, number, number, Partial<Wall>?]

export function at(x: number, y: number, z = 0): Point3 {
  return { x, y, z }
}

/** A building of walls by their ids. It is frozen, so whatever changes it in place fails. */
export function buildingOf(lines: Record<string, WallLine>, openings: WallOpening[] = []): Building {
  const vertices = new Map<string, BuildingVertex>()
  const walls = Object.entries(lines).map(([id, [x0, y0, x1, y1, fields]]): Wall => {
    const levelId = fields?.baseLevelId ?? GROUND
    const vertexAt = (x: number, y: number) => {
      const vertexId = `${levelId} ${x} ${y}`
      vertices.set(vertexId, { id: vertexId, levelId, position: at(x, y, levelId === UPPER ? 3 : 0) })
      return vertexId
    }
    return {
      id,
      kind: 'exterior',
      startVertexId: vertexAt(x0, y0),
      endVertexId: vertexAt(x1, y1),
      baseLevelId: levelId,
      thicknessMm: 200,
      alignment: 'center',
      ...fields,
    }
  })
  return freeze(withOpenings({ vertices: [...vertices.values()], walls }, openings), true)
}

/** 1000 wide and 1500 high over a sill of 0.9 m, unless the fields say otherwise. */
export function windowOn(
  wallId: string,
  id: string,
  startOffsetM: number,
  fields?: Partial<WallOpening>,
): WallOpening {
  return {
    id,
    kind: 'window',
    wallId,
    startOffsetM,
    sillHeightM: 0.9,
    widthMm: 1000,
    heightMm: 1500,
    ...fields,
  }
}

/** The walls in list order, each as "x,y x,y". */
export function planOf(building: Building | undefined): string[] {
  return (building?.walls ?? []).map(wall => {
    const { start, end } = wallVertices(building!, wall)!
    return [start, end].map(({ position }) => `${roundTo(position.x, 4)},${roundTo(position.y, 4)}`).join(' ')
  })
}

/** The value without the noise of floating-point arithmetic, for comparing it as a whole. */
export function rounded<Value>(value: Value): Value {
  if (value === undefined) return value
  return JSON.parse(
    JSON.stringify(value, (_, field) => (typeof field === 'number' ? roundTo(field, 6) : field)),
  )
}
