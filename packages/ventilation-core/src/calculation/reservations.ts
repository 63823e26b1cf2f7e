import { activeScenario } from '../document/lookup.ts'
import type { CalculationScenario, ProjectFile } from '../document/types.ts'
import type { NetworkDiagnosticCode, SegmentResult } from './types.ts'

const VELOCITY_TOLERANCE_MS = 1e-6

export function exceedsVelocityLimit({ velocityMs }: SegmentResult, scenario: CalculationScenario): boolean {
  return velocityMs > scenario.maxVelocityMs + VELOCITY_TOLERANCE_MS
}

/** Why a calculation without errors still is no pass: what was drawn can't be built, or is not what was calculated. */
export function reservationsOf(project: ProjectFile): string[] {
  const { segmentResults = [], diagnostics = [] } = project.result ?? {}
  const scenario = activeScenario(project)
  const has = (wanted: NetworkDiagnosticCode) => diagnostics.some(({ code }) => code === wanted)
  return [
    segmentResults.some(duct => exceedsVelocityLimit(duct, scenario)) && 'скорость выше допустимой',
    has('EXTRA_SOURCE') && 'учтены не все источники',
    has('LOOP_SOLVER') && 'кольцо не рассчитано',
    project.clashes.length > 0 && 'есть коллизии',
  ].filter(reservation => reservation !== false)
}
