import { MAX_ROW_PIECES, MAX_TABLE_ROWS, ROW_LIMIT_MESSAGE } from './draft.ts'
import { type CuttingInput, type PartInput, pieceTotal, type StockInput } from './input.ts'
import { toTenths } from './lengths.ts'

export interface InputIssue {
  /** Names the offending field: `stocks.<id>.lengthMm`. */
  path: string
  message: string
}

const POSITIVE_SIZE = 'Введите размер в мм с точностью до 0,1 мм, больше нуля.'
const ANY_SIZE = 'Введите размер в мм с точностью до 0,1 мм, не меньше нуля.'

function isSize(value: number): boolean {
  const tenths = toTenths(value)
  return (
    Number.isFinite(value) &&
    value >= 0 &&
    Math.abs(value * 10 - tenths) <= 0.000001 &&
    Number.isSafeInteger(tenths)
  )
}

/** Every reason why the order cannot be calculated, in table order; none for a sound one. */
export function validateCuttingInput(input: CuttingInput): InputIssue[] {
  const issues: InputIssue[] = []
  const report = (path: string, message: string) => issues.push({ path, message })
  const checkSize = (path: string, value: number) => {
    if (!isSize(value)) report(path, ANY_SIZE)
  }

  if (input.schemaVersion !== 1) report('schemaVersion', 'Неизвестная версия расчёта.')

  const materialIds = new Set<string>()
  for (const material of input.materials) {
    const path = `materials.${material.id}`
    if (!material.id || materialIds.has(material.id)) {
      report('materials', 'Повторяется идентификатор материала.')
    }
    materialIds.add(material.id)
    if (!material.name.trim()) report(path, 'Укажите название материала.')
    checkSize(`${path}.kerfMm`, material.kerfMm)
    checkSize(`${path}.minRemnantMm`, material.minRemnantMm)
  }

  const checkRows = (table: 'stocks' | 'parts', rows: (StockInput | PartInput)[]) => {
    if (rows.length > MAX_TABLE_ROWS) report(table, ROW_LIMIT_MESSAGE)
    const ids = new Set<string>()
    for (const { id, materialId, lengthMm, quantity } of rows) {
      const path = `${table}.${id}`
      if (!id || ids.has(id)) report(path, 'Повторяется идентификатор строки.')
      ids.add(id)
      if (!materialIds.has(materialId)) report(path, 'Выберите существующий тип материала.')
      if (!isSize(lengthMm) || toTenths(lengthMm) === 0) report(`${path}.lengthMm`, POSITIVE_SIZE)
      if (quantity === null) {
        if (table === 'parts') report(path, 'Укажите количество деталей.')
      } else if (!Number.isSafeInteger(quantity) || quantity < (table === 'parts' ? 1 : 0)) {
        const least = table === 'parts' ? 'больше нуля' : 'не меньше нуля'
        report(path, `Количество должно быть целым числом, ${least}.`)
      }
      if (table === 'parts' && quantity !== null && quantity > MAX_ROW_PIECES) {
        report(path, 'В строке допускается не более 1000 деталей.')
      }
    }
  }
  checkRows('stocks', input.stocks)
  checkRows('parts', input.parts)

  for (const stock of input.stocks) {
    const path = `stocks.${stock.id}`
    checkSize(`${path}.trimMm`, stock.trimMm)
    if (stock.trimMm >= stock.lengthMm) {
      report(`${path}.trimMm`, 'Торцовка должна быть меньше длины заготовки.')
    }
    if (stock.kerfMm !== undefined) checkSize(`${path}.kerfMm`, stock.kerfMm)
    if (stock.minRemnantMm !== undefined) checkSize(`${path}.minRemnantMm`, stock.minRemnantMm)
    if (stock.quantity === null && stock.origin !== 'new') {
      report(path, 'Количество заготовок обязательно.')
    }
  }

  const pieces = pieceTotal(input)
  const longestUse = input.stocks.reduce(
    (sum, stock) => sum + toTenths(stock.lengthMm) * Math.min(stock.quantity ?? pieces, pieces),
    0,
  )
  if (!Number.isSafeInteger(longestUse)) {
    report('stocks', 'Суммарная длина слишком велика для точного расчёта.')
  }
  return issues
}

/** Stops a calculation of an unsound order with all its issues, one a line. */
export function assertValidInput(input: CuttingInput): void {
  const issues = validateCuttingInput(input)
  if (issues.length > 0) throw new Error(issues.map(issue => issue.message).join('\n'))
}
