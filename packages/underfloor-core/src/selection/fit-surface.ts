/*
 * Finds the water temperatures that bring the mean floor surface to a target while the drop
 * between supply and return stays as given. One number, the shift added to both, is searched by
 * secants with a full section calculation at each step. A shift that meets the target goes to
 * checkSupplyShift, which rounds it, applies the supply limits and calculates once more, so the
 * returned result belongs to the returned temperatures.
 */
import type { FitOutcome, SectionBackend, SectionInput } from '../contract.ts'
import { cleaned, russianNumber } from '../numbers.ts'
import { SECTION_MESSAGES } from '../section/messages.ts'

type Calculate = SectionBackend['calculate']

export const DEFAULT_TARGET_SURFACE_C = 31
export const NO_TARGET = 'Не задана расчётная температура поверхности'

const LOWEST_SUPPLY_C = 35
/** The warmest water that is usual in a heated floor. */
export const HIGHEST_SUPPLY_C = 60
const MOST_SECANT_STEPS = 24
const FIRST_SHIFT_C = 10

/** Moves supply and return together, by secants, until the mean floor surface meets the target. */
export function fitSurface(
  input: SectionInput,
  calculate: Calculate,
  targetSurfaceC = DEFAULT_TARGET_SURFACE_C,
  freeSupply = false,
): FitOutcome {
  if (!Number.isFinite(targetSurfaceC)) return { issue: NO_TARGET }
  const { supplyC, returnC } = input
  // The difference is tested because it is finite only if both temperatures are.
  if (!Number.isFinite(supplyC - returnC) || supplyC <= returnC) return { issue: SECTION_MESSAGES[9] }

  let shift = 0
  let previous: { shift: number; error: number } | undefined
  for (let step = 0; step <= MOST_SECANT_STEPS; step++) {
    const { result, issue } = calculate({ ...input, supplyC: supplyC + shift, returnC: returnC + shift })
    if (!result) return { issue }
    const error = result.meanSurfaceAboveC - targetSurfaceC
    // Much tighter than the final 0.01, which leaves room for rounding the shift by up to 0.005
    // °C.
    if (Math.abs(error) < 0.0001) return checkSupplyShift(input, shift, calculate, targetSurfaceC, freeSupply)
    // One point gives no slope, so the second trial is 10 °C warmer whatever the sign of the
    // error.
    let next = FIRST_SHIFT_C
    if (previous) {
      // With errors of -4 at shift 0 and 1 at shift 10 the slope is 0.5, and the next shift is 10
      // - 1 / 0.5 = 8.
      const slope = (error - previous.error) / (shift - previous.shift)
      next = shift - error / slope
      // Warmer water must warm the surface; a flat, falling or undefined slope ends the search
      // without a fit.
      if (!(slope > 0 && Number.isFinite(slope) && Number.isFinite(next))) break
    }
    previous = { shift, error }
    shift = next
  }
  return { issue: SECTION_MESSAGES[10] }
}

/** Applies a found shift, taken to 0.01 °C, and verifies it by one more calculation. */
export function checkSupplyShift(
  input: SectionInput,
  shift: number,
  calculate: Calculate,
  targetSurfaceC = DEFAULT_TARGET_SURFACE_C,
  freeSupply = false,
): FitOutcome {
  // Repeated here because this function can also be called with a shift found elsewhere.
  if (!Number.isFinite(targetSurfaceC)) return { issue: NO_TARGET }
  // Halves go up for either sign: 0.125 becomes 0.13 and -0.125 becomes -0.12.
  const rounded = Math.floor(shift * 100 + 0.5) / 100
  const supplyC = cleaned(input.supplyC + rounded)
  const returnC = cleaned(input.returnC + rounded)
  if (!Number.isFinite(supplyC) || !Number.isFinite(returnC) || supplyC <= returnC) {
    return { issue: 'Не удалось подобрать подачу и обратку с заданной разницей температур' }
  }
  // Both limits are themselves allowed, and a refusal here saves the calculation.
  if (!freeSupply && (supplyC < LOWEST_SUPPLY_C || supplyC > HIGHEST_SUPPLY_C)) {
    return {
      issue: `Для средней поверхности ${russianNumber(targetSurfaceC, 2)} °C требуется подача ${russianNumber(supplyC, 2)} °C вне диапазона 35–60 °C. Текущие температуры сохранены`,
    }
  }
  const { result, issue } = calculate({ ...input, supplyC, returnC })
  if (!result) return { issue }
  if (Math.abs(result.meanSurfaceAboveC - targetSurfaceC) > 0.01) {
    return { issue: 'Подбор температуры поверхности не достиг точности 0,01 °C' }
  }
  return { fit: { supplyC, returnC, result } }
}
