import { expect, test } from 'vitest'
import { monthlyClimateBars } from './climate-bars.ts'

test('the climate chart always has twelve months, heated up to +8 °C', () => {
  expect(monthlyClimateBars()).toHaveLength(12)
  expect(monthlyClimateBars().some(bar => bar.isHeatingMonth)).toBe(false)
  const bars = monthlyClimateBars([8, 8.1, Number.NaN])
  expect(bars.slice(0, 3)).toEqual([
    { label: 'Янв', temperatureC: 8, isHeatingMonth: true },
    { label: 'Фев', temperatureC: 8.1, isHeatingMonth: false },
    { label: 'Мар', temperatureC: undefined, isHeatingMonth: false },
  ])
})
