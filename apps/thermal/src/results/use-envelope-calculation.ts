import type { EnvelopeInput } from '@marlox/thermal-core'
import { useEffect, useRef, useState } from 'react'
import {
  type CalculationReply,
  calculationState,
  type EnvelopeCalculationState,
} from '../model/calculation-state.ts'
import { EnvelopeWorkerClient } from './envelope-worker-client.ts'

/** Merges a burst of edits into one calculation. */
const settleMs = 60

/** Calculates the construction after each change of it and tells what to show meanwhile. */
export function useEnvelopeCalculation(input: EnvelopeInput, enabled: boolean): EnvelopeCalculationState {
  const client = useRef<EnvelopeWorkerClient>(undefined)
  const [reply, setReply] = useState<CalculationReply>()

  useEffect(() => {
    if (!enabled) return
    client.current ??= new EnvelopeWorkerClient()
    const worker = client.current
    worker.prepare(input)
    let current = true
    const timer = setTimeout(() => {
      worker.request(input).then(
        data => current && setReply({ input, data }),
        (failure: Error) => current && setReply({ input, error: failure.message }),
      )
    }, settleMs)
    return () => {
      current = false
      clearTimeout(timer)
      worker.cancel()
    }
  }, [input, enabled])

  // While the user reads the answer, the worker of the next change gets ready.
  useEffect(() => {
    if (reply && 'data' in reply) client.current?.prepare(reply.input)
  }, [reply])

  useEffect(() => () => client.current?.close(), [])

  return calculationState(input, enabled, reply)
}
