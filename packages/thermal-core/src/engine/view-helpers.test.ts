import { expect, test } from 'vitest'
import { catalogueScope, monthlyClimateBars, resistanceTone } from './view-helpers.ts'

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

test.each([
  [3, 1.3, 3, 'pass'],
  [2, 1.3, 3, 'warning'],
  [1, 1.3, 3, 'risk'],
  [3, 0, 3, 'muted'],
  [Number.NaN, 1.3, 3, 'muted'],
])('a resistance of %s against %s and %s is %s', (actual, sanitary, required, tone) => {
  expect(resistanceTone(actual, sanitary, required)).toBe(tone)
})

test('the picker offers only what fits its purpose', () => {
  const pine = { type: 'material', group: 'Древесина' } as const
  const film = { type: 'material', group: 'Мембраны', membrane: {} } as const
  const gap = { type: 'special', group: 'Прослойки' } as const
  const brick = { type: 'material', group: 'Кирпич' } as const
  const offered = (scope: 'all' | 'structural' | 'wood') =>
    [pine, film, gap, brick].filter(entry => catalogueScope(entry, scope))
  expect(offered('all')).toEqual([pine, film, gap, brick])
  expect(offered('structural')).toEqual([pine, brick])
  expect(offered('wood')).toEqual([pine])
})
