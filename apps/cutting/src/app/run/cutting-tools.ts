/*
 * Offers the cutting page to a browser agent as two tools, one that reads the order and one that
 * starts its calculation. Both reject any argument and work on the same editor and calculation as
 * the page, so an agent's start goes through the same checks as a press of the button.
 */
import type { AgentTool } from '@marlox/product-shell/agent-tools'
import { orderMaterials } from '../../model/workspace.ts'
import type { WorkspaceEditor } from '../workspace/workspace-editor.ts'
import type { Calculation } from './calculation.ts'

const NO_ARGUMENTS = { type: 'object', properties: {}, additionalProperties: false }

function assertNoArguments(input: unknown): void {
  const empty =
    typeof input === 'object' && input !== null && !Array.isArray(input) && Object.keys(input).length === 0
  if (!empty) throw new Error('Ожидается пустой объект.')
}

/** What an AI agent in the browser may do once a workspace is shown. Failures go to the agent, not to the page. */
export function cuttingTools(editor: WorkspaceEditor, calculation: Calculation): AgentTool[] {
  // A run that has an id counts as running, also while it is paused; otherwise the caller's word
  // is used.
  const status = (otherwise: string) => {
    const { requestId } = calculation
    return requestId ? { status: 'running', requestId } : { status: otherwise }
  }
  return [
    {
      name: 'read_cutting_order',
      description: 'Read the current cutting input and calculated layouts.',
      inputSchema: NO_ARGUMENTS,
      annotations: { readOnlyHint: true, untrustedContentHint: true },
      async execute(input) {
        assertNoArguments(input)
        // Relies on the tools being registered only after a workspace has loaded.
        const workspace = editor.state.workspace!
        return { calculation: status('idle'), order: workspace.order, materials: orderMaterials(workspace) }
      },
    },
    {
      name: 'start_cutting_calculation',
      description: 'Start the current cutting calculation.',
      inputSchema: NO_ARGUMENTS,
      annotations: { readOnlyHint: false },
      async execute(input) {
        assertNoArguments(input)
        await calculation.runCalculation()
        // Without a run at this point the order had no parts and already has its empty result;
        // otherwise the answer carries the id of the new run.
        return status('completed')
      },
    },
  ]
}
