import { afterEach, expect, test, vi } from 'vitest'

afterEach(() => vi.unstubAllEnvs())

test('an ordinary build never takes the dataset of a frozen one for its own', async () => {
  const settings = async (frozen: string) => {
    vi.stubEnv('MARLOX_FROZEN_RUNTIME', frozen)
    vi.resetModules()
    return (await import('./pieces.ts')).referencePiece.settings
  }
  expect(await settings('1')).not.toBe(await settings(''))
})
