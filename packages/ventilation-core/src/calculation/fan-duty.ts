import { otherNodeId } from '../document/lookup.ts'
import type { NetworkNode } from '../document/types.ts'
import { resultsBySegment } from './duct-measures.ts'
import { ownFlowM3s, type Step } from './flows.ts'
import type { SegmentResult } from './types.ts'

const PRESSURE_RESERVE_PA = 80

/** What one system asks of its fan. */
export interface FanDuty {
  flowM3s: number
  pressurePa: number
}

export const NO_DUTY: FanDuty = { flowM3s: 0, pressurePa: PRESSURE_RESERVE_PA }

/** All air of the system, against the losses between its source and the terminal where they are greatest. */
export function fanDuty(
  nodes: readonly NetworkNode[],
  steps: readonly Step[],
  segmentResults: readonly SegmentResult[],
): FanDuty {
  const results = resultsBySegment(segmentResults)
  const lossPa = new Map<string, number>()
  for (const { nodeId, via } of steps) {
    const beforePa = via ? lossPa.get(otherNodeId(via, nodeId))! + results.get(via.id)!.pressureLossPa : 0
    lossPa.set(nodeId, beforePa)
  }
  const duty = { ...NO_DUTY }
  for (const node of nodes) {
    const flowM3s = ownFlowM3s(node)
    if (flowM3s === 0) continue
    duty.flowM3s += flowM3s
    duty.pressurePa = Math.max(duty.pressurePa, (lossPa.get(node.id) ?? 0) + PRESSURE_RESERVE_PA)
  }
  return duty
}
