/*
 * Searches spacings, pipes and temperature drops for a construction that gives off the wanted heat
 * load. Each variant gets a section result first, from a fit when the supply is free and from a
 * plain calculation when it is fixed, and is then held against ripple, water temperature and
 * pressure loss. The first one to pass ends the search. If none does, the refusals are ranked by
 * their place in a list of limits, and the answer names the one that was reached last.
 */
import { contourHydraulics, PRESSURE_LIMIT_PA } from '../contour/hydraulics.ts'
import { pipeLoopOf } from '../contour/pipe-loop.ts'
import { isWaterTooCool } from '../contour/water-cooling.ts'
import type {
  FitOutcome,
  SectionBackend,
  SectionInput,
  SelectionOutcome,
  SelectionRequest,
} from '../contract.ts'
import { isPositive } from '../numbers.ts'
import { heatPerArea, surfaceRipple } from '../section/section-result.ts'
import { targetSurfaceForLoad } from '../section/surface-exchange.ts'
import { selectionCandidates } from './candidates.ts'
import { noVariantFound, refusedSelection, SELECTION_MESSAGES } from './messages.ts'

type Operations = Pick<SectionBackend, 'calculate' | 'fit'>

const NO_HYDRAULICS = 'Не удалось рассчитать гидравлику выбранного варианта.'

/** The first admissible variant: the widest spacing, at it the thinnest pipe, with it the largest drop. */
export function selectVariant(
  input: SectionInput,
  selection: SelectionRequest,
  operations: Operations,
): SelectionOutcome {
  const { loadWm2, areaM2, auto } = selection
  if (!isPositive(loadWm2)) return { issue: refusedSelection(SELECTION_MESSAGES[11]) }
  if (!isPositive(areaM2)) return { issue: refusedSelection(SELECTION_MESSAGES[12]) }

  const { pipes, spacings, drops } = selectionCandidates(input, auto)
  /** In the order in which a variant is held against them. */
  const limits = [rippleIssue(selection), SELECTION_MESSAGES[20], NO_HYDRAULICS, SELECTION_MESSAGES[19]]
  // Of the first variant that met the most limits: what it lacks is what stands in the way.
  let reason = ''
  for (const spacingMm of spacings.toReversed()) {
    for (const pipe of pipes) {
      for (const dropC of drops.toReversed()) {
        // The drop is what a variant fixes, not the return itself: a supply of 45 °C with a drop
        // of 10 gives a return of 35 °C.
        const variant = { ...input, ...pipe, spacingMm, returnC: input.supplyC - dropC }
        const heated = auto.supply
          ? operations.fit(variant, targetSurfaceForLoad(loadWm2, input.airAboveC), true)
          : atFixedSupply(variant, loadWm2, operations)
        const outcome = withinLimits(variant, heated, selection)
        if (outcome.selected) return outcome
        // Issues are compared as strings. One that is not among the limits, such as a solver's
        // refusal, has index -1 and so displaces nothing; at equal rank the earlier reason stays.
        if (!reason || limits.indexOf(outcome.issue) > limits.indexOf(reason)) reason = outcome.issue
      }
    }
  }
  return { issue: noVariantFound(reason) }
}

function rippleIssue({ maxRippleC }: SelectionRequest): string {
  return `Температурная гребёнка превышает ${maxRippleC} °C.`
}

function atFixedSupply(variant: SectionInput, loadWm2: number, { calculate }: Operations): FitOutcome {
  const { result, issue } = calculate(variant)
  if (!result) return { issue }
  // The 0.05 W/m² lets a result that falls short by rounding pass: for a load of 100, 99.96 is
  // enough and 99.9 is not.
  if (heatPerArea(result.heatAboveWm, variant.spacingMm) + 0.05 < loadWm2)
    return { issue: SELECTION_MESSAGES[17] }
  return { fit: { supplyC: variant.supplyC, returnC: variant.returnC, result } }
}

function withinLimits(
  variant: SectionInput,
  { fit, issue }: FitOutcome,
  selection: SelectionRequest,
): SelectionOutcome {
  if (!fit) return { issue }
  const { maxRippleC, areaM2, layout } = selection
  const { result, supplyC, returnC } = fit
  if (maxRippleC !== 'unlimited' && surfaceRipple(result) > maxRippleC + 1e-6)
    return { issue: rippleIssue(selection) }
  if (isWaterTooCool({ ...variant, supplyC, returnC }, result, layout))
    return { issue: SELECTION_MESSAGES[20] }
  // Both temperatures come from the fit, since the variant still carries the supply that it was
  // started from.
  const selected = { ...pipeLoopOf(variant), supplyC, returnC }
  const hydraulics = contourHydraulics(
    areaM2,
    heatPerArea(result.pipeHeatWm, variant.spacingMm),
    selected,
    layout,
  )
  if (!hydraulics) return { issue: NO_HYDRAULICS }
  if (hydraulics.pressurePa > PRESSURE_LIMIT_PA) return { issue: SELECTION_MESSAGES[19] }
  return { result, selected }
}
