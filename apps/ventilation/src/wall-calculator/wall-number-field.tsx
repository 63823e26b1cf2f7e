import { NumberField, type NumberFieldProps } from '@marlox/ui'

/** A number of the construction. It is taken as typed, and marked while it is none or outside its range. */
export function WallNumberField(props: NumberFieldProps) {
  const { value, min = Number.NEGATIVE_INFINITY, max = Number.POSITIVE_INFINITY, invalid = false } = props
  const fits = value == null || (value >= min && value <= max)
  return <NumberField {...props} invalid={invalid || !fits} />
}

interface OptionalNumberFieldProps extends Omit<NumberFieldProps, 'onChange'> {
  onChange: (value: number | undefined) => void
}

/** One that need not be given. */
export function OptionalNumberField({ onChange, ...props }: OptionalNumberFieldProps) {
  return (
    <WallNumberField
      {...props}
      optional
      onChange={value => onChange(Number.isNaN(value) ? undefined : value)}
    />
  )
}
