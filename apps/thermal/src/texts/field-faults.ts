import {
  CONDITION_LIMITS,
  type EnvelopeInput,
  impossibleConditions,
  type LimitedCondition,
} from '@marlox/thermal-core'
import { formatUpTo } from '@marlox/ui'

/** Why a temperature or the heating period cannot be that of a heated building. */
export function conditionFault(input: EnvelopeInput, condition: LimitedCondition): string | undefined {
  if (!impossibleConditions(input).has(condition)) return undefined
  const { min, max } = CONDITION_LIMITS[condition]
  return `Укажите от ${formatUpTo(min, 0)} до ${max}${condition === 'heatingPeriodDays' ? ' суток' : ' °C'}.`
}

/** For a value that may be left out, but not be negative or unreadable. */
export function amountFault(value: number | undefined): string | undefined {
  return value === undefined || value >= 0 ? undefined : 'Укажите число не меньше 0.'
}
