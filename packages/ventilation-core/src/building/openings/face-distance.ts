import { isNonNegative } from '../../numbers.ts'
import type { Point3 } from '../../point.ts'
import { buildBuildingGeometry } from '../geometry/build-geometry.ts'
import { squarePoint } from '../geometry/square-point.ts'
import type { BuildingGeometry } from '../geometry/types.ts'
import { findWall, openingsOfWall } from '../lookup.ts'
import { wallCenterline } from '../model.ts'
import { coincideInPlan, type Line3 } from '../plan-vectors.ts'
import type { Building, Levels, Wall, WallEndpoint, WallOpening, WallSide } from '../types.ts'
import {
  CHAIN_TOLERANCE_M,
  type ChainWall,
  chainCoordinate,
  chainWalls,
  collinearWallChain,
  runsWithChain,
  type WallChain,
} from '../walls/chain.ts'
import { endOffsetM } from './fit.ts'
import { type ChainSpan, neighbourSpan } from './placement.ts'

/** The free distance from an edge of an opening to what comes next, on one face of its chain of walls. */
export interface OpeningEdgeDistance {
  distanceM: number
  /** The same with a sign: below 0 when the edge lies behind an inner corner, inside the next wall. */
  signedDistanceM: number
  /** The facing edge of the nearest opening, or the end of the chain's face. */
  boundaryPoint: Point3
  edgePoint: Point3
}

interface FaceSpan extends ChainSpan {
  startPoint: Point3
  endPoint: Point3
}

/** The face of a wall on one side of a chain; `faceSide` above 0 is the left of the chain's direction. */
function openingFaceSide(centerline: Line3, chain: WallChain, faceSide: number): WallSide | undefined {
  if (coincideInPlan(centerline.start, centerline.end)) return undefined
  return faceSide > 0 === runsWithChain(chain, centerline) ? 'left' : 'right'
}

/** The point of a face where a jamb at this offset meets it. */
export function pointOnWallFace(
  geometry: BuildingGeometry,
  wall: Wall,
  centerline: Line3,
  faceName: WallSide,
  offsetM: number,
): Point3 | undefined {
  const face = geometry.wallFacesById.get(wall.id)?.[faceName]
  return face && squarePoint(centerline, face.start, offsetM)
}

function openingFaceSpan(
  geometry: BuildingGeometry,
  wall: Wall,
  centerline: Line3,
  opening: WallOpening,
  chain: WallChain,
  faceSide: number,
): FaceSpan | undefined {
  const faceName = openingFaceSide(centerline, chain, faceSide)
  const first = faceName && pointOnWallFace(geometry, wall, centerline, faceName, opening.startOffsetM)
  const second = faceName && pointOnWallFace(geometry, wall, centerline, faceName, endOffsetM(opening))
  if (!first || !second) return undefined
  const [startPoint, endPoint] = runsWithChain(chain, centerline) ? [first, second] : [second, first]
  return {
    start: chainCoordinate(chain, startPoint),
    end: chainCoordinate(chain, endPoint),
    startPoint,
    endPoint,
  }
}

export function openingEdgeDistance(
  building: Building | undefined,
  levels: Levels,
  opening: WallOpening,
  endpoint: WallEndpoint,
  faceSide: number,
  excludedOpeningIds: readonly string[] = [],
  geometry = buildBuildingGeometry(building, levels),
): OpeningEdgeDistance | undefined {
  const wall = findWall(building, opening.wallId)
  const centerline = building && wall && wallCenterline(wall, building, levels)
  const chain = collinearWallChain(building, levels, opening.wallId)
  if (!building || !wall || !centerline || !chain) return undefined
  const span = openingFaceSpan(geometry, wall, centerline, opening, chain, faceSide)
  if (!span) return undefined

  const ignored = new Set([opening.id, ...excludedOpeningIds])
  const walls = chainWalls(building, levels, chain)
  const otherSpans = walls.flatMap(link =>
    openingsOfWall(building, link.wall.id).flatMap(other =>
      ignored.has(other.id)
        ? []
        : (openingFaceSpan(geometry, link.wall, link.centerline, other, chain, faceSide) ?? []),
    ),
  )
  const neighbour = neighbourSpan(span, otherSpans, endpoint)
  const boundaryPoint =
    (endpoint === 'start' ? neighbour?.endPoint : neighbour?.startPoint) ??
    chainFaceEnd(geometry, walls, chain, faceSide, endpoint)
  if (!boundaryPoint) return undefined

  const boundary = chainCoordinate(chain, boundaryPoint)
  const signedDistanceM = endpoint === 'start' ? span.start - boundary : boundary - span.end
  const edgePoint = endpoint === 'start' ? span.startPoint : span.endPoint
  return { distanceM: Math.max(0, signedDistanceM), signedDistanceM, boundaryPoint, edgePoint }
}

/** The `startOffsetM` at which the measured edge lies `distanceM` from its boundary. */
export function openingOffsetFromDistance(
  opening: WallOpening,
  endpoint: WallEndpoint,
  edgeDistance: OpeningEdgeDistance,
  distanceM: number,
): number | undefined {
  if (!isNonNegative(distanceM)) return undefined
  const change = distanceM - edgeDistance.signedDistanceM
  return opening.startOffsetM + (endpoint === 'start' ? change : -change)
}

/** The corner in which one face of the chain ends, lengthened or shortened by its mitre. */
function chainFaceEnd(
  geometry: BuildingGeometry,
  walls: ChainWall[],
  chain: WallChain,
  faceSide: number,
  endpoint: WallEndpoint,
): Point3 | undefined {
  const chainEnd = endpoint === 'start' ? chain.startM : chain.endM
  const corners = walls.flatMap(({ wall, centerline }) => {
    const faceName = openingFaceSide(centerline, chain, faceSide)
    const face = faceName && geometry.wallFacesById.get(wall.id)?.[faceName]
    if (!face) return []
    return (['start', 'end'] as const).map(end => ({
      point: face[end],
      endsChain: Math.abs(chainCoordinate(chain, centerline[end]) - chainEnd) <= CHAIN_TOLERANCE_M,
    }))
  })
  const ending = corners.filter(corner => corner.endsChain)
  const points = (ending.length > 0 ? ending : corners).map(corner => corner.point)
  points.sort((a, b) => chainCoordinate(chain, a) - chainCoordinate(chain, b))
  return points.at(endpoint === 'start' ? 0 : -1)
}
