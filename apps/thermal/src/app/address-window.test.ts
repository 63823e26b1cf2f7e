/*
 * Checks that publicAddress turns an address of the program's window into a portal one, path and
 * query kept, and leaves other addresses alone.
 */
import { afterEach, expect, test, vi } from 'vitest'

afterEach(() => {
  vi.unstubAllEnvs()
  vi.unstubAllGlobals()
})

test('a link of the program’s window is given out as one of the public portal', async () => {
  vi.stubEnv('VITE_PORTAL_HOST', 'portal.example')
  vi.stubGlobal('location', new URL('marlox://app/calculators/heat-loss'))
  // Imported after the stubs, so anything the module reads on loading already sees them.
  const { publicAddress } = await import('./address-window.ts')
  expect(publicAddress('marlox://app/calculators/heat-loss?c=AB')).toBe(
    'https://portal.example/calculators/heat-loss?c=AB',
  )
  expect(publicAddress('https://other.example/heat-loss?c=AB')).toBe('https://other.example/heat-loss?c=AB')
})
