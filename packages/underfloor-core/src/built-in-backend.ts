/*
 * Builds a section backend from a single calculating function: the fit searches with it, and the
 * selection gets both that function and the fit, so all three answers rest on one calculation.
 */
import type { SectionBackend } from './contract.ts'
import { calculateSection } from './section/calculate-section.ts'
import { fitSurface } from './selection/fit-surface.ts'
import { selectVariant } from './selection/select-variant.ts'

/** Fit and selection as plain searches, with one full calculation for every step. */
export function searchingBackend(calculate: SectionBackend['calculate']): SectionBackend {
  const fit: SectionBackend['fit'] = (input, targetSurfaceC, freeSupply) =>
    fitSurface(input, calculate, targetSurfaceC, freeSupply)
  return { calculate, fit, select: (input, selection) => selectVariant(input, selection, { calculate, fit }) }
}

/**
 * Holds no state, so one instance can serve every caller.
 */
export const BUILT_IN_BACKEND = searchingBackend(calculateSection)
