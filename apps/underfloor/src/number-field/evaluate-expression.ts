const LONGEST_TEXT = 1024

/** An operator, which only the first factor lacks, then at most one sign and a number. */
const STEP = /(^|(?!^)[-+*/])\s*(?:([-+])\s*)?(\d+(?:\.\d+)?|\.\d+)\s*/gy

/** Reads a number or a sum of products such as "50+20" or "4,35×100"; nothing for any other text. */
export function evaluateExpression(text: string): number | undefined {
  if (text.length > LONGEST_TEXT) return undefined
  const plain = text.trim().replaceAll(',', '.').replaceAll('×', '*').replaceAll('−', '-')
  const steps = [...plain.matchAll(STEP)]
  if (steps.length === 0 || steps.map(([whole]) => whole).join('') !== plain) return undefined

  let sum = 0
  let term = 0
  for (const [, operator, sign = '', digits] of steps) {
    const factor = Number(sign + digits)
    if (operator === '*') term *= factor
    else if (operator === '/') term /= factor
    else {
      sum += term
      term = operator === '-' ? -factor : factor
    }
    if (!Number.isFinite(factor) || !Number.isFinite(term)) return undefined
  }
  const result = sum + term
  if (!Number.isFinite(result)) return undefined
  return steps.length > 1 ? snapped(result) : result
}

/** 4.35 × 100 is 434.99999999999994 to the machine and 435 to the user. */
function snapped(value: number): number {
  const whole = Math.round(value)
  return Number.isSafeInteger(whole) && Math.abs(value - whole) <= 4 * Number.EPSILON * Math.abs(value)
    ? whole
    : value
}
