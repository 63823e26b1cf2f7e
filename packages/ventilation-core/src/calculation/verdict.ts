import type { ProjectFile } from '../document/types.ts'
import type { NetworkDiagnosticCode } from './types.ts'

export interface Verdict {
  tone: 'pass' | 'warning' | 'risk'
  /** Why it is no pass, in a few words each. Errors speak for themselves among the diagnostics. */
  reasons: string[]
}

/** The faults that can't be built, or were not calculated as they are drawn, though no error came of them. */
const RESERVATIONS: [reason: string, ...codes: NetworkDiagnosticCode[]][] = [
  ['скорость выше допустимой', 'VELOCITY_LIMIT', 'FIXED_VELOCITY'],
  ['учтены не все источники', 'EXTRA_SOURCE'],
  ['кольцо не рассчитано', 'LOOP_SOLVER'],
  ['есть диффузоры без ζ', 'DIFFUSER_K_MISSING'],
  ['есть ветки без расхода', 'NO_FLOW'],
  ['приток и вытяжка в одной сети', 'MIXED_TERMINALS'],
  ['участок внутри другого', 'FOLDED_DUCT'],
]

/** What a calculated project is called, wherever that is said. */
export function verdictOf({ result, clashes }: ProjectFile): Verdict {
  const found = new Set(result?.diagnostics.map(({ code }) => code))
  const reasons = RESERVATIONS.filter(([, ...codes]) => codes.some(code => found.has(code))).map(
    ([reason]) => reason,
  )
  if (clashes.length > 0) reasons.push('есть коллизии')
  return { tone: !result?.converged ? 'risk' : reasons.length > 0 ? 'warning' : 'pass', reasons }
}
