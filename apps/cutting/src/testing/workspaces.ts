/*
 * Builds workspaces for tests from buffer text, parsed as the calculator's own input is.
 * `calculate` changes the workspace it is given and returns the same object, so the two calls can
 * be nested.
 */
import { parsePartBuffer, parseStockBuffer } from '@marlox/cutting-core'
import { quickPlan } from '@marlox/cutting-core/optimiser'
import { applyResult, refreshOrderInput } from '../model/order.ts'
import { type CuttingWorkspace, createWorkspace } from '../model/workspace.ts'
import { prepareCalculationInput } from '../warehouse/calculation-input.ts'

export const SESSION = 'this tab'

/** A workspace whose tables hold the given buffer lines. */
export function workspaceOf(stocks: string, parts = ''): CuttingWorkspace {
  // With a session set, stock rows claimed under `SESSION` pass the check in
  // `prepareCalculationInput`.
  const workspace = { ...createWorkspace(), warehouseSession: SESSION }
  workspace.order.draft.stocks = parseStockBuffer(stocks).rows
  workspace.order.draft.parts = parsePartBuffer(parts).rows
  refreshOrderInput(workspace.order)
  return workspace
}

/** Gives the order its quick layout. */
export function calculate(workspace: CuttingWorkspace): CuttingWorkspace {
  applyResult(
    workspace.order,
    quickPlan(prepareCalculationInput(workspace), () => 0),
  )
  return workspace
}
