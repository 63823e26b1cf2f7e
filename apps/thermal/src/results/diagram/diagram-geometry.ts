import { type EnvelopeProfile, type EnvelopeProfilePoint, pressurePlotBox } from '@marlox/thermal-core'

/** Where the curves stand in the section diagram, whose drawing is 800 wide and 342 high. */
export const DIAGRAM_PLOT_BOX = pressurePlotBox

function clamp(value: number, least: number, most: number): number {
  return Math.min(most, Math.max(least, value))
}

export function nearestProfilePoint(
  profile: EnvelopeProfile,
  distanceMm: number,
): EnvelopeProfilePoint | undefined {
  const { points } = profile
  const distance = clamp(distanceMm, 0, profile.totalThicknessMm)
  let low = 0
  let high = points.length - 1
  while (low < high) {
    const middle = (low + high) >> 1
    if (points[middle]!.distanceMm < distance) low = middle + 1
    else high = middle
  }
  const found = points[low]
  const earlier = points[low - 1]
  return found && earlier && distance - earlier.distanceMm < Math.abs(found.distanceMm - distance)
    ? earlier
    : found
}

/** The distance from the inside face under a point of the drawing, mm; nothing outside the plot. */
export function diagramDistanceAt({
  x,
  y,
  totalThicknessMm,
}: {
  x: number
  y: number
  totalThicknessMm: number
}): number | undefined {
  const box = DIAGRAM_PLOT_BOX
  const inside = x >= box.x && x <= box.x + box.width && y >= box.y && y <= box.y + box.height
  if (!inside || !(totalThicknessMm > 0) || !Number.isFinite(totalThicknessMm)) return undefined
  return clamp(((x - box.x) / box.width) * totalThicknessMm, 0, totalThicknessMm)
}

/** Style of the reading box for a point of the drawing: it never leaves the diagram sideways. */
export function diagramTooltipPosition(x: number, y: number): { left: string; top: string } {
  return {
    left: `clamp(8px, calc(${(x / 800) * 100}% - 170px), calc(100% - 348px))`,
    top: `calc(${(y / 342) * 100}% + 10px)`,
  }
}
