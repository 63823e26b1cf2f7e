import { segmentLengthM } from '../calculation/duct-measures.ts'
import { formatSectionLabel } from '../calculation/sections.ts'
import type { CalculationResult, SegmentResult } from '../calculation/types.ts'
import { byId } from '../document/lookup.ts'
import type { DuctSegment, ProjectFile } from '../document/types.ts'

interface CalculatedDuct extends SegmentResult {
  segment: DuctSegment
  lengthM: number
  flowM3h: number
  sectionLabel: string
}

export function requireResult({ result }: ProjectFile): CalculationResult {
  if (!result) throw new Error('Сначала выполните расчёт')
  return result
}

/** Each duct with its result, in the units of the exports. */
export function calculatedDucts(project: ProjectFile): CalculatedDuct[] {
  return requireResult(project).segmentResults.map(result => {
    const segment = byId(project.segments).get(result.segmentId)!
    return {
      ...result,
      segment,
      lengthM: segmentLengthM(project, segment),
      flowM3h: toM3h(result.flowM3s),
      sectionLabel: formatSectionLabel(result.selectedSection),
    }
  })
}

export function toM3h(flowM3s: number): number {
  return flowM3s * 3600
}
