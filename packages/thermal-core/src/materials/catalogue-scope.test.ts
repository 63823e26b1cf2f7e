import { expect, test } from 'vitest'
import { catalogueScope } from './catalogue-scope.ts'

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
