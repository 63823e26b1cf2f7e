/*
 * Turns the order's draft tables into the optimiser's input, or throws the first problem it meets.
 * The checks run from row counts and warehouse claims through part lengths to the converted input,
 * which is only built once the rows have passed. The order's derived input is refreshed on the
 * way, so the workspace passed in does not stay untouched.
 */
import {
  assertRowLimit,
  type CuttingInput,
  DEFAULT_MATERIAL_ID,
  draftToInput,
  materialDisplayName,
  validateCuttingInput,
} from '@marlox/cutting-core'
import { refreshOrderInput } from '../model/order.ts'
import { isLength, ShortPartError, shortPartLimits } from '../model/short-parts.ts'
import { type CuttingWorkspace, orderMaterials } from '../model/workspace.ts'

function materialName(workspace: CuttingWorkspace, id: string): string {
  if (id === DEFAULT_MATERIAL_ID) return materialDisplayName('')
  // An empty name falls back to the id, as does a material the order does not list.
  return orderMaterials(workspace).find(material => material.id === id)?.name || id
}

/**
 * Checks the order and gives what the optimiser receives. An unchanged order gives the same JSON text, by which a
 * result is matched with the order it was calculated for.
 */
export function prepareCalculationInput(workspace: CuttingWorkspace): CuttingInput {
  const { order, warehouseSession } = workspace
  const { stocks: stockRows, parts: partRows } = order.draft
  assertRowLimit(stockRows, 'stocks')
  assertRowLimit(partRows, 'parts')
  // A row taken in another session is refused like one never taken.
  if (
    stockRows.some(
      ({ warehouse }) => warehouse && (!warehouse.sessionId || warehouse.sessionId !== warehouseSession),
    )
  ) {
    throw new Error(
      'Складские позиции не взяты или уже отсутствуют. Нажмите «Со склада» либо удалите незанятые строки перед расчётом.',
    )
  }
  // A null length passes here; only a length that was entered and is wrong stops the calculation.
  if (partRows.some(row => row.lengthMm !== null && !isLength(row.lengthMm))) {
    throw new Error('Введите длину детали — число больше нуля.')
  }

  refreshOrderInput(order)
  const input = draftToInput(order.draft)
  // A part of 900 mm with quantity 0 is enough to pass here, even though the input then holds no
  // parts.
  if (input.parts.length === 0 && !partRows.some(row => isLength(row.lengthMm) && row.quantity === 0)) {
    throw new Error('Добавьте хотя бы одну деталь с длиной и количеством.')
  }
  const stocked = new Set(input.stocks.map(stock => stock.materialId))
  const unstocked = input.parts.find(part => !stocked.has(part.materialId))
  if (unstocked) {
    throw new Error(`Отсутствуют заготовки для материала «${materialName(workspace, unstocked.materialId)}».`)
  }
  const issues = validateCuttingInput(input)
  if (issues.length > 0) throw new Error(issues.map(issue => issue.message).join('\n'))
  const shortParts = shortPartLimits(order.draft, warehouseSession)
  if (shortParts.size > 0) throw new ShortPartError(shortParts)
  return input
}
