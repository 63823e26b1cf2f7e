import { wallBaseElevationM, wallHeightM } from '../building/model.ts'
import { isFiniteNumber, roundToMm } from '../numbers.ts'
import { findLevel, STOREY_HEIGHT_M } from './levels.ts'
import type { ProjectFile, SectionPlane, SectionPlaneKind, SectionPlaneMode, SectionPlanes } from './types.ts'

const MARGIN_M = 0.1
const LEAST_GAP_M = 0.001

type StoredPlane = { elevationM?: unknown; mode?: unknown } | null | undefined

export function normalizeSectionPlanes(value: unknown): SectionPlanes | undefined {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return undefined
  const { top, bottom } = value as Record<SectionPlaneKind, StoredPlane>
  return { top: normalizePlane(top), bottom: normalizePlane(bottom) }
}

function normalizePlane(stored: StoredPlane): SectionPlane {
  const { elevationM, mode } = stored ?? {}
  return {
    elevationM: isFiniteNumber(elevationM) ? roundToMm(elevationM) : 0,
    mode: mode === 'clipped' || mode === 'visible-clipped' ? 'clipped' : 'off',
  }
}

/** Two planes that are off and hold the whole model between them. */
export function defaultSectionPlanes(project: ProjectFile): SectionPlanes {
  const { nodes, inlineComponents, underlays, building, floors } = project
  const heights = [...nodes, ...inlineComponents, ...underlays].map(({ position }) => position.z)
  for (const wall of building?.walls ?? []) {
    const baseM = wallBaseElevationM(wall, floors)
    const topLevel = wall.heightM === undefined ? findLevel(project, wall.topLevelId) : undefined
    heights.push(baseM, topLevel?.elevationM ?? baseM + wallHeightM(wall, floors))
  }
  if (heights.length === 0) {
    const levelM = findLevel(project, project.activeFloorId)?.elevationM ?? 0
    heights.push(levelM, levelM + STOREY_HEIGHT_M)
  }
  heights.sort((a, b) => a - b)
  return {
    top: { elevationM: roundToMm(heights.at(-1)! + MARGIN_M), mode: 'off' },
    bottom: { elevationM: roundToMm(heights[0]! - MARGIN_M), mode: 'off' },
  }
}

export function nextSectionPlaneMode(mode: string): SectionPlaneMode {
  return mode === 'off' ? 'clipped' : 'off'
}

/** The nearest whole millimetre at which the plane stays 1 mm clear of the other one. */
export function clampSectionPlaneElevation(
  planes: SectionPlanes,
  kind: SectionPlaneKind,
  elevationM: number,
): number {
  if (!Number.isFinite(elevationM)) return planes[kind].elevationM
  return roundToMm(
    kind === 'top'
      ? Math.max(elevationM, planes.bottom.elevationM + LEAST_GAP_M)
      : Math.min(elevationM, planes.top.elevationM - LEAST_GAP_M),
  )
}
