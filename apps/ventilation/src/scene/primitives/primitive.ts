import type { Point3 } from '@marlox/ventilation-core'

/** One drawable, described without a renderer. Points and sizes are the model's, in metres. */
export interface ScenePrimitive {
  /** Unique in a list: scene objects are matched by it. */
  id: string
  kind: 'cylinder' | 'sphere' | 'octahedron' | 'box' | 'plane' | 'mesh'
  /** What a pick returns; the primitive's own id and kind when absent. */
  objectId?: string
  objectType?: 'segment' | 'node' | 'fitting' | 'component' | 'wall' | 'window' | 'opening'
  /** The axis of a cylinder. */
  start?: Point3
  end?: Point3
  /** The centre of the other shapes. */
  position?: Point3
  radius?: number
  width?: number
  height?: number
  depth?: number
  /** About the vertical. */
  rotationDeg?: number
  vertices?: readonly Point3[]
  indices?: readonly number[]
  /** Changes whenever the shape of a mesh does. */
  geometryVersion?: string
  color: string
  /** "standard" is lit, "basic" is not. */
  material?: 'standard' | 'basic'
  emissive?: string
  emissiveIntensity?: number
  roughness?: number
  metalness?: number
  flatShading?: boolean
  opacity?: number
  /** A mesh without it has no edge lines. */
  edgeColor?: string
  edgeOpacity?: number
  renderOrder?: number
  ignoreClipping?: boolean
}

/** Which objects stand out. */
export interface Highlights {
  selectedIds: readonly string[]
  /** The part of the selection that the properties panel is editing. */
  activeSelectionIds?: readonly string[]
  hoveredId?: string
}

export interface Highlight {
  selected: boolean
  inActiveGroup: boolean
  hovered: boolean
}

const PLAIN: Highlight = { selected: false, inActiveGroup: false, hovered: false }

export function highlighter({
  selectedIds,
  activeSelectionIds = [],
  hoveredId,
}: Highlights): (objectId: string) => Highlight {
  const selected = new Set(selectedIds)
  const activeGroup = new Set(activeSelectionIds)
  const any = new Set([...selectedIds, ...activeSelectionIds, hoveredId])
  return id =>
    any.has(id)
      ? { selected: selected.has(id), inActiveGroup: activeGroup.has(id), hovered: id === hoveredId }
      : PLAIN
}
