/*
 * Decides whether a door or window may stand where it is put and, if so, how much free room lies
 * beside it. The checks run in a fixed order, from wall to height to length to overlap, and the
 * first failure becomes the answer. Only an opening that passes them all is measured. For that,
 * the openings of the whole collinear chain are turned into spans on one shared axis, so a
 * neighbour on an adjoining wall limits the distance just as one on the same wall does.
 */
import { openingsOfWall } from '../lookup.ts'
import { wallCenterline } from '../model.ts'
import { coincideInPlan, PLAN_TOLERANCE_M } from '../plan-vectors.ts'
import type { Building, Levels, Wall, WallEndpoint, WallOpening } from '../types.ts'
import {
  chainCoordinate,
  chainWalls,
  collinearWallChain,
  runsWithChain,
  type WallChain,
} from '../walls/chain.ts'
import { endOffsetM, liesWithinHeight, liesWithinLength, openingsOverlap, wallExtent } from './fit.ts'
import { normalizeOpening, openingKindGenitive, openingKindLabel } from './naming.ts'

export type OpeningPlacement =
  | {
      valid: true
      opening: WallOpening
      chain?: WallChain
      /** From the measured edge to the next opening or the chain's end, along the centrelines. */
      horizontalDistanceM?: number
      /** The chain coordinate of that neighbour's edge or end. */
      horizontalBoundaryM?: number
    }
  | {
      valid: false
      opening: WallOpening
      reason: 'missing-wall' | 'outside-height' | 'joint' | 'overlap'
      message: string
      chain?: WallChain
    }

/** A stretch in chain coordinates, `start` the smaller one. */
export interface ChainSpan {
  start: number
  end: number
}

/**
 * Turns offsets along the wall into coordinates along the chain. On a wall that runs against the
 * chain the two edges swap, so that `start` stays the smaller: with the wall's start at 5 and an
 * opening from 1 to 2 m, the span is 3 to 4.
 */
export function openingChainSpan(
  opening: WallOpening,
  wall: Wall,
  building: Building,
  levels: Levels,
  chain: WallChain,
): ChainSpan | undefined {
  const line = wallCenterline(wall, building, levels)
  // A centreline without length has no direction, so nothing on that wall can be put on the axis.
  if (!line || coincideInPlan(line.start, line.end)) return undefined
  const wallStart = chainCoordinate(chain, line.start)
  return runsWithChain(chain, line)
    ? { start: wallStart + opening.startOffsetM, end: wallStart + endOffsetM(opening) }
    : { start: wallStart - endOffsetM(opening), end: wallStart - opening.startOffsetM }
}

export function missingWallPlacement(opening: WallOpening): OpeningPlacement {
  const message = `Стена для ${openingKindGenitive(opening)} не найдена`
  return { opening, valid: false, reason: 'missing-wall', message }
}

/**
 * `endpoint` picks the edge from which free room is measured and has no say in validity. Each
 * result carries the normalized opening, not the candidate as it was passed in.
 */
export function validateOpeningPlacement(
  building: Building | undefined,
  levels: Levels,
  candidate: WallOpening,
  endpoint: WallEndpoint = 'start',
  excludedOpeningIds: readonly string[] = [],
): OpeningPlacement {
  const opening = normalizeOpening(candidate)
  const extent = wallExtent(building, levels, opening.wallId)
  if (!building || !extent) return missingWallPlacement(opening)

  const label = openingKindLabel(opening)
  if (!liesWithinHeight(opening, extent)) {
    return { opening, valid: false, reason: 'outside-height', message: `${label} выходит за высоту стены` }
  }
  if (!liesWithinLength(opening, extent)) {
    const message = `${label} не может пересекать стык или край стены`
    return { opening, valid: false, reason: 'joint', message }
  }
  // The candidate may already be in the building under its own id, and would otherwise collide
  // with itself. Ignored openings neither block the place nor bound the distance below.
  const ignored = new Set([opening.id, ...excludedOpeningIds])
  const neighbours = openingsOfWall(building, opening.wallId)
  if (neighbours.some(other => !ignored.has(other.id) && openingsOverlap(opening, other))) {
    return { opening, valid: false, reason: 'overlap', message: `${label} пересекает существующий проём` }
  }

  const chain = collinearWallChain(building, levels, opening.wallId)
  // Without a chain the place is still valid; it only has no distance to show.
  if (!chain) return { opening, valid: true }
  const spans = chainWalls(building, levels, chain).flatMap(({ wall }) =>
    openingsOfWall(building, wall.id).flatMap(other =>
      ignored.has(other.id) ? [] : (openingChainSpan(other, wall, building, levels, chain) ?? []),
    ),
  )
  // The chain is laid out from the start of the opening's own wall, so its offsets are chain coordinates.
  const span = { start: opening.startOffsetM, end: endOffsetM(opening) }
  const neighbour = neighbourSpan(span, spans, endpoint)
  // With the opening from 2 to 3 and a neighbour from 0.5 to 1.2, measuring from the start gives
  // boundary 1.2 and distance 0.8. With no neighbour and a chain beginning at -3, it gives -3 and
  // 5.
  const boundary = endpoint === 'start' ? (neighbour?.end ?? chain.startM) : (neighbour?.start ?? chain.endM)
  const distance = endpoint === 'start' ? span.start - boundary : boundary - span.end
  // Edges that touch within the tolerance can give a distance a hair below 0, which is raised to
  // 0; the boundary stays as found.
  return {
    opening,
    valid: true,
    chain,
    horizontalDistanceM: Math.max(0, distance),
    horizontalBoundaryM: boundary,
  }
}

/** The nearest of the others that lies wholly before the span's start, or wholly after its end. */
export function neighbourSpan<Span extends ChainSpan>(
  span: ChainSpan,
  others: readonly Span[],
  endpoint: WallEndpoint,
): Span | undefined {
  let nearest: Span | undefined
  let nearestGap = Number.POSITIVE_INFINITY
  for (const other of others) {
    const gap = endpoint === 'start' ? span.start - other.end : other.start - span.end
    // The slack keeps a touching neighbour in the running despite rounding. Overlapping spans fall
    // out, and of two equal gaps the first one wins.
    if (gap >= -PLAN_TOLERANCE_M && gap < nearestGap) {
      nearest = other
      nearestGap = gap
    }
  }
  return nearest
}
