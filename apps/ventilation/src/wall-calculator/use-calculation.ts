import type { EnvelopeInput } from '@marlox/thermal-core'
import { useEffect, useMemo, useState } from 'react'
import { calculateWallEnvelope } from './engine/calculate-wall-envelope.ts'
import type { Calculated } from './wall-calculation.ts'

/** The calculation of the input, and the one to show: the last valid one while the input has errors. */
export function useCalculation(input: EnvelopeInput): { current: Calculated; shown: Calculated } {
  const current = useMemo(() => ({ input, result: calculateWallEnvelope(input) }), [input])
  const [lastValid, setLastValid] = useState(current)

  useEffect(() => {
    if (!current.result.valid) return
    const frame = requestAnimationFrame(() => setLastValid(current))
    return () => cancelAnimationFrame(frame)
  }, [current])

  return { current, shown: current.result.valid ? current : lastValid }
}
