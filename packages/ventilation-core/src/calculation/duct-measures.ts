import { remembered, segmentEnds } from '../document/lookup.ts'
import type { DuctSegment, NetworkNode, ProjectFile } from '../document/types.ts'
import { distance3d } from '../point.ts'
import type { SegmentResult } from './types.ts'

export const resultsBySegment = remembered(
  (results: readonly SegmentResult[]): ReadonlyMap<string, SegmentResult> =>
    new Map(results.map(result => [result.segmentId, result])),
)

export function segmentLengthM(project: Pick<ProjectFile, 'nodes'>, segment: DuctSegment): number {
  const ends = segmentEnds(project, segment)
  if (!ends) throw new Error(`У участка ${segment.name || segment.id} отсутствует узел`)
  return distance3d(ends.start, ends.end)
}

/** The ζ of a terminal's diffuser; 0 when it has none that can be used. */
export function diffuserLossK({ diffuserResistanceK = 0 }: NetworkNode): number {
  return Number.isFinite(diffuserResistanceK) ? Math.max(0, diffuserResistanceK) : 0
}
