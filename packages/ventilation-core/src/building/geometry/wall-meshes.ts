/*
 * Turns a drawn wall and its openings into the body mesh and one flat panel for each opening that
 * gets one. The last result is kept per wall object and handed out again while height, openings,
 * centreline and footprint stay the same. On a change, the openings that fit are picked first, and
 * that one list drives the cut-outs, the version text and the panels, so the three agree.
 */
import { type Point3, pointAtRatio } from '../../point.ts'
import { endOffsetM, fitsAmong, headHeightM } from '../openings/fit.ts'
import { type Line3, planDistance } from '../plan-vectors.ts'
import type { FaceCorners, Wall, WallOpening } from '../types.ts'
import type { DrawnWall } from './mitres.ts'
import { AREA_TOLERANCE_M2, signedArea } from './prism.ts'
import { squarePoint } from './square-point.ts'
import type { OpeningMesh, WallMesh } from './types.ts'
import { footprintOf, wallBodyMesh } from './wall-body.ts'

interface WallMeshes {
  body: WallMesh
  panels: OpeningMesh[]
}

// A preview builds the whole geometry on every frame, though only the walls at the pointer differ.
const lastBuilt = new WeakMap<Wall, { inputs: unknown[]; meshes: WallMeshes }>()

/** The body of a wall and the panels of its openings; nothing for a wall whose mitres leave it no area. */
export function wallMeshes(
  drawn: DrawnWall,
  heightM: number,
  openings: readonly WallOpening[],
): WallMeshes | undefined {
  const footprint = footprintOf(drawn.corners)
  if (Math.abs(signedArea(footprint)) < AREA_TOLERANCE_M2) return undefined

  // Openings are compared by identity and coordinates by value. An edited opening must therefore
  // be a new object; one changed in place would bring back the old mesh.
  const inputs: unknown[] = [heightM, ...openings]
  for (const { x, y, z } of [drawn.centerline.start, drawn.centerline.end, ...footprint]) inputs.push(x, y, z)
  const last = lastBuilt.get(drawn.wall)
  // The lengths are compared first, since `every` looks no further than the old list and would
  // overlook inputs added at its end.
  if (last?.inputs.length === inputs.length && last.inputs.every((input, index) => input === inputs[index])) {
    return last.meshes
  }
  const meshes = buildMeshes(drawn, heightM, openings)
  // Replaces the earlier entry: one result is held per wall, and the weak key lets it go together
  // with the wall object.
  lastBuilt.set(drawn.wall, { inputs, meshes })
  return meshes
}

function buildMeshes(
  { wall, centerline, corners }: DrawnWall,
  heightM: number,
  openings: readonly WallOpening[],
): WallMeshes {
  const extent = { lengthM: planDistance(centerline.start, centerline.end), heightM }
  const fitting = openings.filter(opening => fitsAmong(opening, extent, openings))
  const baseZ = centerline.start.z
  const solid = wallBodyMesh(corners, centerline, baseZ, heightM, fitting)
  // Part of the body's version text, next to the vertex positions. It names each cut-out by id,
  // place and size.
  const cutOuts = fitting
    .map(({ id, startOffsetM, sillHeightM, widthMm, heightMm }) =>
      [id, startOffsetM, sillHeightM, widthMm, heightMm].join(':'),
    )
    .join('|')
  return {
    body: {
      wallId: wall.id,
      ...solid,
      footprint: footprintOf(corners),
      geometryVersion: `${wall.id}:${verticesText(solid.vertices)}:${cutOuts}`,
    },
    panels: fitting.flatMap(opening => openingMesh(opening, corners, centerline, baseZ) ?? []),
  }
}

function openingMesh(
  opening: WallOpening,
  faces: FaceCorners,
  centerline: Line3,
  baseZ: number,
): OpeningMesh | undefined {
  // Halfway between the faces, so the panel stands in the middle of the thickness. A mitre may
  // have shifted this point along the wall, but `squarePoint` corrects for that when it moves to
  // the opening's two edges.
  const midway = pointAtRatio(faces.start.left, faces.start.right, 0.5)
  const start = squarePoint(centerline, midway, opening.startOffsetM)
  const end = squarePoint(centerline, midway, endOffsetM(opening))
  if (!start || !end) return undefined

  // Sill and head are measured from the wall's base: with the base at 3 m, a sill of 0.9 m lies at
  // z 3.9.
  const sillZ = baseZ + opening.sillHeightM
  const headZ = baseZ + headHeightM(opening)
  const vertices = [
    { ...start, z: sillZ },
    { ...end, z: sillZ },
    { ...end, z: headZ },
    { ...start, z: headZ },
  ]
  return {
    openingId: opening.id,
    kind: opening.kind,
    wallId: opening.wallId,
    vertices,
    indices: [0, 1, 2, 0, 2, 3],
    geometryVersion: `${opening.id}:${verticesText(vertices)}`,
  }
}

/**
 * Six decimals are a micrometre, so rounding noise below that seldom changes a version.
 */
function verticesText(vertices: Point3[]): string {
  return vertices.map(({ x, y, z }) => `${x.toFixed(6)},${y.toFixed(6)},${z.toFixed(6)}`).join(';')
}
