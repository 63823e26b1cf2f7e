import type { BuildingGeometry } from '@marlox/ventilation-core'
import { ACTIVE_GROUP_GLOW, ACTIVE_GROUP_RED, NO_GLOW, SELECTION_BLUE, SELECTION_GLOW } from '../colors.ts'
import { type Highlight, type Highlights, highlighter, type ScenePrimitive } from './primitive.ts'

type Readiness = 'ready' | 'not-applicable'

interface WallView extends Highlights {
  /** A wall or opening that is missing here is not ready. */
  readinessById?: ReadonlyMap<string, Readiness>
}

export const WALL_COLORS = { color: '#9EB2C6', edgeColor: '#52687C' }

const OPENING_COLORS = {
  window: { color: '#85C9EA', edgeColor: '#34789B' },
  opening: { color: '#6B3F2A', edgeColor: '#3E2418' },
}

/** Keeps a footprint clear of the grid. */
export const SKETCH_LIFT_M = 0.002

function wallStateColor({ selected, inActiveGroup, hovered }: Highlight, readiness?: Readiness) {
  if (inActiveGroup)
    return {
      color: ACTIVE_GROUP_RED,
      edgeColor: '#A80000',
      emissive: ACTIVE_GROUP_GLOW,
      emissiveIntensity: 0.25,
    }
  if (selected && readiness === 'ready')
    return { color: '#15803D', edgeColor: '#14532D', emissive: '#0b5f2b', emissiveIntensity: 0.22 }
  const blue = { color: SELECTION_BLUE, edgeColor: '#0849B8' }
  if (selected) return { ...blue, emissive: SELECTION_GLOW, emissiveIntensity: 0.25 }
  return { ...(hovered ? blue : WALL_COLORS), emissive: NO_GLOW, emissiveIntensity: 0 }
}

/** The walls as bodies, then the panels of their windows and openings. */
export function wallPrimitives(geometry: BuildingGeometry, view: WallView): ScenePrimitive[] {
  const highlightOf = highlighter(view)

  const walls = geometry.meshes.map(
    ({ wallId, vertices, indices, geometryVersion }): ScenePrimitive => ({
      id: `wall:${wallId}`,
      kind: 'mesh',
      objectId: wallId,
      objectType: 'wall',
      vertices,
      indices,
      geometryVersion,
      ...wallStateColor(highlightOf(wallId), view.readinessById?.get(wallId)),
      edgeOpacity: 0.92,
      material: 'standard',
      flatShading: true,
      roughness: 0.92,
      metalness: 0,
    }),
  )

  const openings = geometry.openingMeshes.map(
    ({ openingId, kind, vertices, indices, geometryVersion }): ScenePrimitive => {
      const highlight = highlightOf(openingId)
      const state = wallStateColor(highlight, view.readinessById?.get(openingId))
      const hiddenFill = kind === 'opening' && geometry.openingById.get(openingId)?.fillVisible === false
      const chosen = highlight.selected || highlight.inActiveGroup
      const outlined = chosen || (hiddenFill && highlight.hovered)
      return {
        id: `${kind}:${openingId}`,
        kind: 'mesh',
        objectId: openingId,
        objectType: kind,
        vertices,
        indices,
        geometryVersion,
        material: 'basic',
        renderOrder: 2,
        color: (chosen ? state : OPENING_COLORS[kind]).color,
        edgeColor: (outlined ? state : OPENING_COLORS[kind]).edgeColor,
        opacity: hiddenFill ? 0 : 0.46,
        edgeOpacity: hiddenFill && !outlined ? 0 : 0.96,
      }
    },
  )
  return [...walls, ...openings]
}

/** The walls of one level as flat footprints. */
export function wallSketchPrimitives(
  geometry: BuildingGeometry,
  levelId: string,
  view: WallView,
): ScenePrimitive[] {
  const highlightOf = highlighter(view)
  const onLevel = new Set(geometry.wallIdsByLevelId.get(levelId))
  return geometry.meshes
    .filter(({ wallId }) => onLevel.has(wallId))
    .map(({ wallId, footprint, geometryVersion }) => {
      const { color, edgeColor } = wallStateColor(highlightOf(wallId), view.readinessById?.get(wallId))
      return {
        id: `wall-sketch:${wallId}`,
        kind: 'mesh',
        objectId: wallId,
        objectType: 'wall',
        vertices: footprint.map(corner => ({ ...corner, z: corner.z + SKETCH_LIFT_M })),
        indices: [0, 1, 2, 0, 2, 3],
        geometryVersion: `sketch:${geometryVersion}`,
        color,
        edgeColor,
        edgeOpacity: 0.98,
        material: 'basic',
        renderOrder: 3,
        ignoreClipping: true,
      }
    })
}
