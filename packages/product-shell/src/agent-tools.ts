/** A tool that an AI agent working in the browser may call. */
export interface AgentTool {
  name: string
  title?: string
  description: string
  /** JSON Schema of the arguments. Nothing checks them against it: `execute` does that itself. */
  inputSchema: object
  annotations: { readOnlyHint: boolean; untrustedContentHint?: boolean }
  /** Its answer, or its failure, goes to the agent. */
  execute: (input: unknown) => unknown
}

interface ModelContextOwner {
  modelContext?: { registerTool?: (tool: AgentTool, options: { signal: AbortSignal }) => unknown }
}

/**
 * Offers the tools through the browser's model-context interface until the returned function is called.
 * A page works without them, so a missing interface and a refused tool pass unnoticed.
 */
export function registerAgentTools(tools: AgentTool[]): () => void {
  const context =
    (document as ModelContextOwner).modelContext ?? (navigator as ModelContextOwner).modelContext
  const registration = new AbortController()
  for (const tool of tools) {
    const register = async () => context?.registerTool?.(tool, { signal: registration.signal })
    register().catch(() => {})
  }
  return () => registration.abort()
}
