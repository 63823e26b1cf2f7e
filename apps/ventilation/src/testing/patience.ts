import { vi } from 'vitest'

/**
 * For the tests that follow in a file. They take ten times as long on a busy machine as on a calm one, and a limit
 * is only there to end one that hangs.
 */
export function allowForBusyMachine(): void {
  vi.setConfig({ testTimeout: 300_000, expect: { poll: { timeout: 60_000 } } })
}
