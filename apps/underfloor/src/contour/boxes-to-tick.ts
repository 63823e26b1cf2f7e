import { type AutoFlags, isLackOfVariants } from '@marlox/underfloor-core'

/** What the user may leave to the selection, each by a box of its own. */
export type FreedParameter = 'pipe' | 'spacing'

const PLACES: Record<FreedParameter, string> = { pipe: 'трубой', spacing: 'основным шагом' }

/** The boxes that would give more variants to a selection that has found none. */
export function boxesToTick(issue: string | undefined, auto: AutoFlags): FreedParameter[] {
  return isLackOfVariants(issue) ? (['pipe', 'spacing'] as const).filter(parameter => !auto[parameter]) : []
}

/**
 * An issue with the boxes that it leaves to tick, by the fields under which they stand. With none left, the load may
 * be that of the whole room.
 */
export function withAdvice(issue: string | undefined, toTick: FreedParameter[]): string | undefined {
  if (!isLackOfVariants(issue)) return issue
  if (toTick.length === 0) return `${issue} Проверьте и требуемую мощность: она задаётся на 1 м² пола.`
  const places = toTick.map(parameter => PLACES[parameter]).join(' и ')
  return `${issue} Отметьте «Автоматический подбор» под ${places}.`
}
