import { formatUpTo } from '@marlox/ui'
import { HIGHEST_SUPPLY_C } from '@marlox/underfloor-core'

/** Nothing for a supply that a heated floor can take. */
export function supplyWarning(supplyC: number): string | undefined {
  if (supplyC <= HIGHEST_SUPPLY_C) return undefined
  return `Подача ${formatUpTo(supplyC, 2)}\u00a0°C слишком горяча для тёплого пола: обычно не выше ${HIGHEST_SUPPLY_C}\u00a0°C.`
}
