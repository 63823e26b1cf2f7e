import { PIPE_SIZES, PIPE_SPACINGS, type PipeLoop, TEMPERATURE_DROPS } from '../contour/pipe-loop.ts'
import type { AutoFlags } from '../contract.ts'

/** What a selection may try, spacings and drops rising: the whole range where free, else the loop's own value. */
export function selectionCandidates(loop: PipeLoop, auto: AutoFlags) {
  const { pipeDiameterMm, pipeWallMm } = loop
  return {
    pipes: auto.pipe ? PIPE_SIZES : [{ pipeDiameterMm, pipeWallMm }],
    spacings: auto.spacing ? PIPE_SPACINGS : [loop.spacingMm],
    drops: auto.delta ? TEMPERATURE_DROPS : [loop.supplyC - loop.returnC],
  }
}
