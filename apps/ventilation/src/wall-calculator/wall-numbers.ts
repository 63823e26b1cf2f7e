import { formatFixed } from '@marlox/ui'

/** With a decimal comma, a plain hyphen and no groups of digits; a dash for what is absent or no number. */
export function formatWallNumber(value: number | undefined, digits = 2): string {
  return formatFixed(value, digits).replace(/\s/g, '').replace('−', '-')
}
