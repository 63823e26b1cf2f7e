import { climateOf, settlement } from '@marlox/testing'
import { expect, test, vi } from 'vitest'
import { loadClimate } from './chosen-settlement.ts'

// The service's own check refuses such an answer today; the floor must not depend on that.
vi.mock('@marlox/climate-selector/settlement-climate', () => ({
  fetchOptionClimate: async () => ({ ...climateOf(settlement(1, 'Аксень')), coldFiveDayC: Number.NaN }),
}))

test('a climate without its cold five days is a failed choice', async () => {
  await expect(loadClimate(settlement(1, 'Аксень'))).rejects.toThrow(
    'Нет расчётной температуры выбранного населённого пункта',
  )
})
