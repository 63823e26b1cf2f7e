import { type CuttingResult, summarizeBoards } from '@marlox/cutting-core'
import { afterEach, expect, test } from 'vitest'
import { switchLanguage } from '../language/switch-language.ts'
import { localizeOrder } from './localize-order.ts'
import { groupBoardsByMaterial, toMaterialSections } from './material-groups.ts'
import { qualityText } from './quality-text.ts'
import { calculatedOrder, cutBoard } from './testing/sample-results.ts'

afterEach(() => switchLanguage('ru'))

const material = (id: string, name: string) => ({ id, name, kerfMm: 3, minRemnantMm: 300 })

test('boards that are cut alike are one pattern, and those of the warehouse come first', () => {
  const [group] = groupBoardsByMaterial(
    [
      cutBoard([{ lengthMm: 600, copies: 3 }], {}, 2),
      cutBoard([600, { lengthMm: 600, copies: 2, partId: 'another row' }]),
      cutBoard([600, 600, { lengthMm: 600, label: 'Ригель' }]),
      cutBoard([600, 600, 600], { origin: 'offcut' }),
    ],
    [],
  )
  expect(group!.patterns.map(({ exemplar, count }) => [exemplar.stock.origin, count])).toEqual([
    ['offcut', 1],
    ['new', 3],
    ['new', 1],
  ])
})

test('materials keep their order, each with its own totals and scale', () => {
  const boards = [
    cutBoard([500], { materialId: 'gone', lengthMm: 1000 }),
    cutBoard([{ lengthMm: 1000, copies: 2 }], { lengthMm: 3000 }, 2),
    cutBoard([5900]),
    cutBoard([1000], { materialId: 'steel', lengthMm: 2000 }),
  ]
  const groups = groupBoardsByMaterial(boards, [
    material('steel', 'Сталь'),
    material('unused', 'Брус'),
    material('wood', 'Доска'),
  ])
  expect(toMaterialSections(groups).map(section => [section.materialName, section.maxLengthMm])).toEqual([
    ['Сталь', 2000],
    ['Доска', 6000],
    ['По умолчанию', 1000],
  ])
  expect(groups[1]).toMatchObject({
    boardCount: 3,
    partCount: 5,
    reusableCount: 2,
    reusableMm: 1988,
    utilization: 82.5,
  })
})

test('default names are translated, and what the user typed is not', async () => {
  const order = calculatedOrder('6000;0', '900;1\n800;1;;Деталь\n700;1\n7000;1')
  order.draft.parts.splice(2, 1)
  await switchLanguage('en')
  const { name, boards, result } = localizeOrder(order)
  expect([name, boards[0]!.stock.label, result!.unmet[0]!.label]).toEqual([
    'Linear cutting',
    'Default',
    'Part',
  ])
  expect(boards[0]!.parts.map(part => part.label)).toEqual(['Part', 'Деталь', 'Part'])
  expect(order.boards[0]!.parts[0]!.label).toBe('Деталь')
})

const NEW = [cutBoard([600], {}, 3)]
const MIXED = [...NEW, cutBoard([600], { origin: 'offcut' }, 2)]

test.each([
  [MIXED, 'proven', {}, 'Proven optimal on all criteria'],
  [NEW, 'searched', { boardCountProven: true }, 'Proven minimum of boards: 3'],
  [NEW, 'searched', undefined, 'Best plan found: 3 boards, minimum not proven'],
  [MIXED, 'searched', { newBoardCountProven: true }, 'Proven minimum of new boards: 3. Boards in total: 5'],
  [
    MIXED,
    'searched',
    { boardCountProven: true },
    'Best plan: 3 new boards, 5 boards in total. Minimum of new boards not proven',
  ],
])('a result claims no more than was proven %#', async (boards, quality, search, text) => {
  await switchLanguage('en')
  expect(qualityText({ boards, quality, search, summary: summarizeBoards(boards) } as CuttingResult)).toBe(
    text,
  )
})
