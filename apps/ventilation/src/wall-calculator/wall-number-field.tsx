import { NumberField, type NumberFieldProps } from '@marlox/ui'
import { parseCommaNumber } from './wall-numbers.ts'

/** A number of the construction. It is taken as typed, and marked when it is none or outside its range. */
export function WallNumberField(props: NumberFieldProps) {
  const { value, min = Number.NEGATIVE_INFINITY, max = Number.POSITIVE_INFINITY } = props
  const fits = value == null || (value >= min && value <= max)
  return <NumberField {...props} read={parseCommaNumber} invalid={!fits} />
}
