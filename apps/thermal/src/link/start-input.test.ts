import { expect, test } from 'vitest'
import { defaultEnvelopeInput } from '../model/default-input.ts'
import { loadStartInput } from './start-input.ts'

test('an older region name in a draft is replaced', async () => {
  const input = defaultEnvelopeInput()
  const text = JSON.stringify({ ...input, climate: { ...input.climate, region: 'Прежнее название' } })
  expect(await loadStartInput('', text, defaultEnvelopeInput())).toEqual({ input, source: 'draft' })
})
