import { expect, test } from 'vitest'
import { boardOrder } from '../testing/orders.ts'
import type { CuttingInput } from './input.ts'
import { validateCuttingInput } from './validate-input.ts'

const anySize = 'Введите размер в мм с точностью до 0,1 мм, не меньше нуля.'
const positiveSize = 'Введите размер в мм с точностью до 0,1 мм, больше нуля.'

type Change = (input: CuttingInput) => void

test.each<[string, Change, [path: string, message: string][]]>([
  ['a sound order', () => {}, []],
  ['a length that is off only by rounding', input => (input.parts[0]!.lengthMm = 0.1 + 0.2), []],
  ['no parts', input => (input.parts = []), []],
  [
    'an unknown schema',
    input => Object.assign(input, { schemaVersion: 2 }),
    [['schemaVersion', 'Неизвестная версия расчёта.']],
  ],
  [
    'a material without a name, with a bad kerf, given twice',
    input => {
      Object.assign(input.materials[0]!, { name: ' ', kerfMm: -1 })
      input.materials.push({ id: 'board', name: 'Доска', kerfMm: 0, minRemnantMm: Number.NaN })
    },
    [
      ['materials.board', 'Укажите название материала.'],
      ['materials.board.kerfMm', anySize],
      ['materials', 'Повторяется идентификатор материала.'],
      ['materials.board.minRemnantMm', anySize],
    ],
  ],
  [
    'repeated rows and unknown materials',
    input => {
      input.parts.push({ ...input.parts[0]!, materialId: 'pipe' })
    },
    [
      ['parts.p1', 'Повторяется идентификатор строки.'],
      ['parts.p1', 'Выберите существующий тип материала.'],
    ],
  ],
  [
    'lengths that no board has',
    input => {
      input.stocks[0]!.lengthMm = 1000.05
      input.parts[0]!.lengthMm = 0.00000001
    },
    [
      ['stocks.s1.lengthMm', positiveSize],
      ['parts.p1.lengthMm', positiveSize],
    ],
  ],
  [
    'bad quantities',
    input => {
      input.stocks[0]!.quantity = -1
      input.parts[0]!.quantity = 0
      input.parts.push({ ...input.parts[0]!, id: 'p2', quantity: 1001 })
      input.parts.push({ ...input.parts[0]!, id: 'p3', quantity: null as unknown as number })
    },
    [
      ['stocks.s1', 'Количество должно быть целым числом, не меньше нуля.'],
      ['parts.p1', 'Количество должно быть целым числом, больше нуля.'],
      ['parts.p2', 'В строке допускается не более 1000 деталей.'],
      ['parts.p3', 'Укажите количество деталей.'],
    ],
  ],
  [
    'a trim as long as the board and offcuts without a number',
    input =>
      Object.assign(input.stocks[0]!, { trimMm: 6000, kerfMm: 0.05, minRemnantMm: null, origin: 'offcut' }),
    [
      ['stocks.s1.trimMm', 'Торцовка должна быть меньше длины заготовки.'],
      ['stocks.s1.kerfMm', anySize],
      ['stocks.s1.minRemnantMm', anySize],
      ['stocks.s1', 'Количество заготовок обязательно.'],
    ],
  ],
  [
    'too many rows',
    input => {
      input.parts = Array.from({ length: 1001 }, (_, index) => ({ ...input.parts[0]!, id: `p${index}` }))
    },
    [['parts', 'В таблице допускается не более 1000 заполненных строк.']],
  ],
  [
    'more length than can be counted exactly',
    input => {
      input.stocks[0]!.lengthMm = 500_000_000_000_000
    },
    [['stocks', 'Суммарная длина слишком велика для точного расчёта.']],
  ],
])('%s', (_, change, issues) => {
  const input = boardOrder([[1000, 4]], [{ lengthMm: 6000 }])
  change(input)
  expect(validateCuttingInput(input).map(({ path, message }) => [path, message])).toEqual(issues)
})
