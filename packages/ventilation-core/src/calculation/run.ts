import type { DuctSection } from '../document/duct-section.ts'
import { agrees, replaceSome } from '../document/sharing.ts'
import type { ProjectFile } from '../document/types.ts'
import { detectClashes } from './clashes.ts'
import { resultsBySegment } from './duct-measures.ts'
import { calculateProject } from './network.ts'
import type { CalculationResult, Clash } from './types.ts'

export interface CalculationRequest {
  project: ProjectFile
  calculationRevision: number
}

export type CalculationReply =
  | { ok: true; result: CalculationResult; clashes: Clash[]; calculationRevision: number }
  | { ok: false; calculationRevision: number; error: string }

/** The whole run, the same on the page and in the worker. Throws when a figure grows beyond all numbers. */
export function runCalculation(project: ProjectFile): { result: CalculationResult; clashes: Clash[] } {
  const result = calculateProject(project)
  const clashes = detectClashes({ ...project, result })
  if (!isFiniteThroughout(result) || !isFiniteThroughout(clashes))
    throw new Error('Числа проекта слишком велики для расчёта')
  return { result, clashes }
}

/** The document that holds a calculation: its automatic ducts take over the sections chosen for them. */
export function withCalculation(
  project: ProjectFile,
  result: CalculationResult,
  clashes: Clash[],
): ProjectFile {
  const results = resultsBySegment(result.segmentResults)
  const segments = replaceSome(project.segments, segment => {
    const section = segment.sizeMode === 'auto' ? results.get(segment.id)?.selectedSection : undefined
    return !section || isSameSection(section, segment.section) ? segment : { ...segment, section }
  })
  return { ...project, segments, clashes, result }
}

/** Whether what a document holds as its calculation is what a calculation of it gives, at whatever time it was made. */
export function holdsItsCalculation(project: ProjectFile): boolean {
  const { result, clashes } = project
  if (result === undefined) return agrees(clashes, [])
  try {
    if (Number.isNaN(Date.parse(result.createdAt))) return false
    const fresh = runCalculation(project)
    return agrees(result, { ...fresh.result, createdAt: result.createdAt }) && agrees(clashes, fresh.clashes)
  } catch {
    return false
  }
}

/** The worker's answer. It never throws. */
export function handleCalculationRequest({
  project,
  calculationRevision,
}: CalculationRequest): CalculationReply {
  try {
    return { ok: true, ...runCalculation(project), calculationRevision }
  } catch (error) {
    const message = error instanceof Error ? error.message : ''
    return { ok: false, calculationRevision, error: message || 'Не удалось выполнить расчёт' }
  }
}

function isFiniteThroughout(value: unknown): boolean {
  if (typeof value === 'number') return Number.isFinite(value)
  if (typeof value !== 'object' || value === null) return true
  for (const key in value) if (!isFiniteThroughout(value[key as keyof typeof value])) return false
  return true
}

function isSameSection(a: DuctSection, b: DuctSection): boolean {
  return (
    a.shape === b.shape &&
    a.diameterMm === b.diameterMm &&
    a.widthMm === b.widthMm &&
    a.heightMm === b.heightMm
  )
}
