import { expect, test } from 'vitest'
import { calculationState, emptyAnalysis } from './calculation-state.ts'
import { defaultEnvelopeInput } from './default-input.ts'

test('keeps an older analysis until the new one is there', () => {
  const older = defaultEnvelopeInput()
  const input = { ...older }
  const data = { ...emptyAnalysis, moistureHistory: { available: true, layers: [], totalKgM2: [1] } }
  expect(calculationState(input, true, { input: older, data })).toMatchObject({
    input: older,
    hasData: true,
    pending: true,
    moistureHistory: data.moistureHistory,
  })
  const failed = calculationState(input, true, { input, error: 'нет данных' })
  expect(failed).toEqual({ ...emptyAnalysis, input, hasData: false, pending: false, error: 'нет данных' })
  expect(calculationState(input, true, { input: older, error: 'нет данных' })).toEqual({
    ...emptyAnalysis,
    input,
    hasData: false,
    pending: true,
  })
  expect(calculationState(input, false, { input, data })).toMatchObject({ hasData: false, pending: false })
})
