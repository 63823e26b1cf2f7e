import { expect, test } from 'vitest'
import { parsePartBuffer, parseStockBuffer } from './buffer-text.ts'

const plainStock = { material: '', kerfMm: null, trimMm: null, minRemnantMm: null }
const plainPart = { material: '', description: '' }

test.each([
  [
    '6000 0 Доска_50×150 3 0 300',
    { lengthMm: 6000, quantity: 0, material: 'Доска_50×150', kerfMm: 3, trimMm: 0, minRemnantMm: 300 },
  ],
  ['6000,5 8 Брус_100×100 3 5 300', { lengthMm: 6000.5, quantity: 8, trimMm: 5 }],
  ['12:30', { ...plainStock, lengthMm: 12, quantity: 30 }],
  ['6000;5;Доска 50×150', { ...plainStock, lengthMm: 6000, quantity: 5, material: 'Доска 50×150' }],
  ['6000\t5\t\tдоска', { ...plainStock, lengthMm: 6000, quantity: 5, material: 'доска' }],
  ['6000; 5\t доска;;', { lengthMm: 6000, quantity: 5, material: 'доска', kerfMm: null }],
  ['6000;;доска', 'Укажите количество.'],
  [';5', 'Укажите длину.'],
  ['6000.25 1', 'Некорректное поле «Длина».'],
  ['1e3 1', 'Некорректное поле «Длина».'],
  ['-5 1', 'Некорректное поле «Длина».'],
  ['0 1', 'Длина должна быть больше нуля.'],
  ['6000;x;доска;3;6000', 'Торцевание должно быть меньше длины заготовки.'],
  ['6000 1,5', 'Количество должно быть целым числом не меньше нуля.'],
  ['6000 -1', 'Количество должно быть целым числом не меньше нуля.'],
  ['6000 1 доска x 0 y', 'Некорректное поле «Ширина реза».'],
  ['1 2 3 4 0 6 7', 'Ожидается не более шести полей.'],
])('stock line %j', (line, expected) => {
  const { rows, issues } = parseStockBuffer(line)
  if (typeof expected === 'string') expect([rows, issues]).toEqual([[], [{ line: 1, message: expected }]])
  else expect([rows, issues]).toMatchObject([[expected], []])
})

test.each([
  ['1000 12 Доска_50×150 Стойка', { material: 'Доска_50×150', description: 'Стойка' }],
  ['850,5 4', { ...plainPart, lengthMm: 850.5, quantity: 4 }],
  ['850 0', { ...plainPart, quantity: 0 }],
  ['850', 'Укажите количество.'],
  ['850 -1', 'Некорректное поле «Количество».'],
  ['850 1,5', 'Количество должно быть целым числом не меньше нуля.'],
  ['850 1001', 'В строке допускается не более 1000 деталей.'],
  ['1 2 3 4 5', 'Ожидается не более четырёх полей.'],
])('part line %j', (line, expected) => {
  const { rows, issues } = parsePartBuffer(line)
  if (typeof expected === 'string') expect([rows, issues]).toEqual([[], [{ line: 1, message: expected }]])
  else expect([rows, issues]).toMatchObject([[expected], []])
})

test('lines are numbered as they stand, whatever ends them', () => {
  const { rows, issues } = parsePartBuffer('\uFEFF\r100 1\r\n\n200 x\r300 1\n')
  expect(rows.map(row => row.lengthMm)).toEqual([100, 300])
  expect(issues.map(issue => issue.line)).toEqual([4])
  expect(new Set(rows.map(row => row.id)).size).toBe(2)
})
