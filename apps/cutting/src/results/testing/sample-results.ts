import type { CuttingBoard, PlacedPart, ResolvedStock } from '@marlox/cutting-core'
import { quickPlan } from '@marlox/cutting-core/optimiser'
import { applyResult, type CuttingOrder } from '../../model/order.ts'
import { workspaceOf } from '../../testing/workspaces.ts'

type Piece = number | (Pick<PlacedPart, 'lengthMm'> & Partial<PlacedPart>)

/** A board of 6000 mm with a kerf of 3 mm, unless `stock` says otherwise, cut into these pieces from its trim on. */
export function cutBoard(
  pieces: Piece[],
  stockFields: Partial<ResolvedStock> = {},
  copies = 1,
): CuttingBoard {
  const stock: ResolvedStock = {
    id: 'stock',
    label: 'Доска',
    materialId: 'wood',
    origin: 'new',
    lengthMm: 6000,
    quantity: null,
    kerfMm: 3,
    trimMm: 0,
    minRemnantMm: 300,
    ...stockFields,
  }
  let startMm = stock.trimMm
  const parts = pieces.map((piece, index): PlacedPart => {
    const fields = typeof piece === 'number' ? { lengthMm: piece } : piece
    const runEndMm = startMm + (fields.copies ?? 1) * (fields.lengthMm + stock.kerfMm) - stock.kerfMm
    const cutAfterMm = Math.min(stock.kerfMm, stock.lengthMm - runEndMm)
    const part = {
      instanceId: `part#${index}`,
      partId: 'part',
      label: 'Стойка',
      startMm,
      endMm: startMm + fields.lengthMm,
      cutAfterMm,
      ...fields,
    }
    startMm = runEndMm + cutAfterMm
    return part
  })
  const remnantMm = stock.lengthMm - startMm
  const reusable = remnantMm >= stock.minRemnantMm
  return {
    id: 'board',
    number: 1,
    copies,
    stock,
    parts,
    remnantMm,
    reusable,
    kerfLossMm: 0,
    wasteMm: reusable ? 0 : remnantMm,
  }
}

/** The order of two buffer texts, with its quick plan applied, however short its parts are. */
export function calculatedOrder(stocks: string, parts: string): CuttingOrder {
  const { order } = workspaceOf(stocks, parts)
  applyResult(
    order,
    quickPlan(order.input, () => 0),
  )
  return order
}

/** The buffer text of parts that fill exactly this many boards of 6000 mm, five pieces to each, and leave no choice. */
export function partsForBoards(boards: number): string {
  const rows = Array.from({ length: Math.ceil(boards / 200) }, (_, row) => Math.min(200, boards - row * 200))
  return rows.map(count => `1150;${count * 5};Доска;Стойка`).join('\n')
}

/** Three materials, a trim, a part without a name, and one that is longer than its stock. */
export const HOUSE_STOCKS =
  '6000;0;Доска 50×150;3;10\n3000;4;Доска 50×150\n4000;0;Брус <100> & "Ко";4\n2000;0'
export const HOUSE_PARTS = [
  '2650;14;Доска 50×150;Стойка',
  '1180,5;9;Доска 50×150;Ригель',
  '545;12;Доска 50×150;Перемычка',
  '95;6;Доска 50×150;Бобышка',
  '1800;3;Брус <100> & "Ко";Опора <А&"Б">',
  '4500;2;Брус <100> & "Ко";Прогон',
  '600;5',
].join('\n')
