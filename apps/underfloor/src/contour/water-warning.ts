/*
 * Gives the first warning that applies to the water of a calculated section, or nothing.
 */
import { formatUpTo } from '@marlox/ui'
import {
  HIGHEST_SUPPLY_C,
  isWaterTooCool,
  type LayingPattern,
  type SectionInput,
  type SectionResult,
} from '@marlox/underfloor-core'

/** Nothing for water that a heated floor can take, and that can heat it as calculated. */
export function waterWarning(
  input: SectionInput,
  result: SectionResult,
  layout: LayingPattern,
): string | undefined {
  const { supplyC, returnC } = input
  const degrees = (temperatureC: number) => `${formatUpTo(temperatureC, 2)}\u00a0°C`
  // The limit itself is still accepted; only a hotter supply is warned of.
  if (supplyC > HIGHEST_SUPPLY_C)
    return `Подача ${degrees(supplyC)} слишком горяча для тёплого пола: обычно не выше ${HIGHEST_SUPPLY_C}\u00a0°C.`
  // Equal temperatures count too: 40 °C in and 40 °C out leave no drop to give heat. The check
  // below therefore only meets water that cools on its way.
  if (supplyC <= returnC) return 'Подача должна быть выше обратки.'
  // The only check that needs the result and the laying pattern, beyond the two temperatures.
  if (isWaterTooCool(input, result, layout))
    return `Обратка ${degrees(returnC)} слишком холодна: вода остынет в контуре, и помещение получит заметно меньше тепла, чем показано.`
  return undefined
}
