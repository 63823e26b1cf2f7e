import { expect, test } from 'vitest'
import { GET } from './route.ts'

test.each([
  [{ 'cf-ipcountry': 'us' }, 'US'],
  [{ 'cf-ipcountry': 'T1' }, null],
  [{ 'cf-ipcountry': '', 'x-vercel-ip-country': 'DE' }, null],
  [{ 'x-vercel-ip-country': 'de' }, 'DE'],
  [{}, null],
])('a request with %o comes from %s', async (headers, country) => {
  const response = GET(new Request('https://site.test/api/locale', { headers }))
  expect(await response.json()).toEqual({ country })
  expect(response.headers.get('cache-control')).toBe('private, no-store')
})
