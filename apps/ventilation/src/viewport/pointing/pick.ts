import { byId, isWithinSectionPlanes, type Point3 } from '@marlox/ventilation-core'
import { sceneToModel } from '../../scene/axes.ts'
import type { ObjectTags } from '../../scene/objects/object-tree.ts'
import { COMPONENT_SIZE_M } from '../../scene/primitives/network-primitives.ts'
import { isOnScreen, isOutOfDepth, type Projector, type ScreenPoint } from '../../scene/screen/projector.ts'
import {
  boundingRect,
  pixelsBetween,
  pixelsToSegment,
  pointInRect,
  type ScreenRect,
} from '../../scene/screen/screen-geometry.ts'
import type { Stage } from '../stage/stage.ts'
import { nearestToRay, type Sight } from './sight.ts'

const PICK_TYPES = ['segment', 'node', 'component', 'underlay', 'wall', 'window', 'opening'] as const
export type PickType = (typeof PICK_TYPES)[number]

export interface PickHit {
  objectId: string
  objectType: PickType
  point: Point3
  /** Of the face that the ray met. */
  normal?: Point3
}

interface NearHit {
  hit: PickHit
  /** Points go before the ducts that they lie on. */
  priority: number
  distance: number
  depth: number
}

const JUNCTION_REACH_PX = 8
const TERMINAL_REACH_PX = 11
const COMPONENT_MARGIN_PX = 4
const DUCT_REACH_PX = 7

/** The building is met by the ray; the thin network is found by its distance on the screen. */
export function pickObject(
  sight: Sight,
  stage: Stage,
  at: ScreenPoint,
  types: readonly PickType[] = PICK_TYPES,
): PickHit | undefined {
  const met = rayPick(sight, stage, at, types)
  if (met?.objectType === 'wall' || met?.objectType === 'window' || met?.objectType === 'opening') return met

  const near = [
    ...(types.includes('node') ? nearNodes(sight, at) : []),
    ...(types.includes('component') ? nearComponents(sight, at) : []),
    ...(types.includes('segment') ? nearDucts(sight, at) : []),
  ].sort(
    (a, b) =>
      a.priority - b.priority ||
      a.distance - b.distance ||
      a.depth - b.depth ||
      a.hit.objectId.localeCompare(b.hit.objectId),
  )
  return near[0]?.hit ?? met
}

function rayPick(sight: Sight, stage: Stage, at: ScreenPoint, types: readonly string[]): PickHit | undefined {
  const allowed = stage.taggedObjects().filter(({ userData }) => types.includes(userData.objectType))
  for (const { object, point, face } of stage.rig.rayThrough(at).intersectObjects(allowed, false)) {
    const { objectId, objectType } = object.userData as ObjectTags & { objectType: PickType }
    const hit = { objectId, objectType, point: sceneToModel(point) }
    const uncut = sight.sketch && objectType === 'wall'
    if (isBackground(sight, objectId) || !(uncut || isWithinSectionPlanes(hit.point, sight.planes))) continue
    return face
      ? { ...hit, normal: sceneToModel(face.normal.clone().transformDirection(object.matrixWorld)) }
      : hit
  }
  return undefined
}

/** The other systems are drawn, but cannot be edited. */
function isBackground({ project }: Sight, id: string): boolean {
  const { nodes, segments, inlineComponents, activeSystemId } = project
  const object = byId(segments).get(id) ?? byId(nodes).get(id) ?? byId(inlineComponents).get(id)
  return object !== undefined && object.systemId !== activeSystemId
}

function* nearNodes({ network, toScreen }: Sight, at: ScreenPoint): Iterable<NearHit> {
  for (const { id, kind, position } of network.nodes) {
    const shown = toScreen(position)
    const distance = pixelsBetween(shown, at)
    if (isOnScreen(shown) && distance <= (kind === 'junction' ? JUNCTION_REACH_PX : TERMINAL_REACH_PX))
      yield {
        hit: { objectId: id, objectType: 'node', point: position },
        priority: 0,
        distance,
        depth: shown.depth,
      }
  }
}

function* nearComponents({ network, toScreen }: Sight, at: ScreenPoint): Iterable<NearHit> {
  for (const { id, position } of network.components) {
    const shown = toScreen(position)
    if (!isOnScreen(shown) || !pointInRect(at, componentScreenRect(position, toScreen), COMPONENT_MARGIN_PX))
      continue
    const hit: PickHit = { objectId: id, objectType: 'component', point: position }
    yield { hit, priority: 0, distance: pixelsBetween(shown, at), depth: shown.depth }
  }
}

function* nearDucts({ network, toScreen, rayThrough }: Sight, at: ScreenPoint): Iterable<NearHit> {
  const ray = rayThrough(at)
  for (const { segment, start, end } of network.ducts) {
    const a = toScreen(start)
    const b = toScreen(end)
    if (isOutOfDepth(a, b)) continue
    // An end behind the camera is projected to the wrong side, so such a duct has no line on the screen.
    const distance =
      isOnScreen(a) && isOnScreen(b)
        ? pixelsToSegment(at, a, b)
        : pixelsBetween(toScreen(nearestToRay(start, end, ray)), at)
    if (!(distance <= DUCT_REACH_PX)) continue
    const hit: PickHit = { objectId: segment.id, objectType: 'segment', point: nearestToRay(start, end, ray) }
    yield { hit, priority: 1, distance, depth: (a.depth + b.depth) / 2 }
  }
}

export function componentScreenRect({ x, y, z }: Point3, toScreen: Projector): ScreenRect {
  const offsets = [-COMPONENT_SIZE_M / 2, COMPONENT_SIZE_M / 2]
  const corners: ScreenPoint[] = []
  for (const dx of offsets)
    for (const dy of offsets)
      for (const dz of offsets) corners.push(toScreen({ x: x + dx, y: y + dy, z: z + dz }))
  return boundingRect(corners)
}
