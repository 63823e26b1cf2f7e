import { type CuttingInput, type PartInput, type ResolvedStock, resolveStock } from '../order/input.ts'
import { toTenths } from '../order/lengths.ts'
import { capacityOf, type StockNumbers, stockNumbers } from '../order/stock-numbers.ts'
import { compareText } from '../order/text-order.ts'
import { assertValidInput } from '../order/validate-input.ts'
import { inCuttingOrder } from '../result/build-result.ts'

/** The parts of one material and one length. */
export interface SizeGroup {
  materialId: string
  size: number
  count: number
  rows: PartInput[]
}

/** A large order by counts. Group and stock indices stay the same in the problems cut out of another. */
export interface PatternProblem {
  input: CuttingInput
  /** The longest first. */
  groups: SizeGroup[]
  stocks: ResolvedStock[]
}

/** One pattern cut on several boards. */
export interface PlanEntry {
  stock: number
  counts: [group: number, pieces: number][]
  copies: number
}

export function buildPatternProblem(input: CuttingInput): PatternProblem {
  assertValidInput(input)
  const groups = new Map<string, SizeGroup>()
  for (const part of inCuttingOrder(input.parts)) {
    const size = toTenths(part.lengthMm)
    const key = `${size} ${part.materialId}`
    const group = groups.get(key) ?? { materialId: part.materialId, size, count: 0, rows: [] }
    groups.set(key, group)
    group.count += part.quantity
    group.rows.push(part)
  }
  return {
    input,
    groups: [...groups.values()].sort((a, b) => b.size - a.size || compareText(a.materialId, b.materialId)),
    stocks: input.stocks.map(stock => resolveStock(stock, input.materials)),
  }
}

/** A problem as rows of numbers. */
export interface PatternNumbers extends StockNumbers {
  sizes: Float64Array
  /** Pieces of each group; none of those that no board can hold. */
  initialCounts: Int32Array
  total: number
  groupMaterials: Int32Array
  rowMaterials: Int32Array
}

export function patternNumbers({ input, groups, stocks }: PatternProblem): PatternNumbers {
  const longest = new Map<string, number>()
  for (const stock of stocks) {
    const capacity = stock.quantity === 0 ? 0 : capacityOf(stock)
    longest.set(stock.materialId, Math.max(capacity, longest.get(stock.materialId) ?? 0))
  }
  const initialCounts = Int32Array.from(groups, group =>
    group.size <= (longest.get(group.materialId) ?? 0) ? group.count : 0,
  )
  const total = initialCounts.reduce((sum, count) => sum + count, 0)
  const materials = new Map(input.materials.map(({ id }, index) => [id, index]))
  return {
    sizes: Float64Array.from(groups, group => group.size),
    initialCounts,
    total,
    groupMaterials: Int32Array.from(groups, group => materials.get(group.materialId)!),
    ...stockNumbers(stocks, total),
    rowMaterials: Int32Array.from(stocks, stock => materials.get(stock.materialId)!),
  }
}

/** Some of the groups and rows of a problem, with the place of each in the whole. */
export interface ProblemPart {
  numbers: PatternNumbers
  groups: number[]
  rows: number[]
}

/** Cuts the given groups and rows out of a problem, with these many pieces and boards. */
export function partOfProblem(
  whole: PatternNumbers,
  counts: Map<number, number>,
  boards: Map<number, number>,
): ProblemPart {
  const groups = [...counts.keys()].sort((a, b) => a - b)
  const rows = [...boards.keys()].sort((a, b) => a - b)
  const ofGroups = <Values extends Float64Array | Int32Array>(values: Values) =>
    values.filter((_, group) => counts.has(group)) as Values
  const ofRows = <Values extends Float64Array | Int32Array | Uint8Array>(values: Values) =>
    values.filter((_, row) => boards.has(row)) as Values
  const total = groups.reduce((sum, group) => sum + counts.get(group)!, 0)
  const numbers: PatternNumbers = {
    sizes: ofGroups(whole.sizes),
    initialCounts: Int32Array.from(groups, group => counts.get(group)!),
    total,
    groupMaterials: ofGroups(whole.groupMaterials),
    lengths: ofRows(whole.lengths),
    trims: ofRows(whole.trims),
    capacities: ofRows(whole.capacities),
    kerfs: ofRows(whole.kerfs),
    thresholds: ofRows(whole.thresholds),
    isNew: ofRows(whole.isNew),
    initialStock: Int32Array.from(rows, row => Math.min(boards.get(row)!, total)),
    unlimited: Uint8Array.from(rows, row => (boards.get(row)! >= total ? 1 : 0)),
    rowMaterials: ofRows(whole.rowMaterials),
  }
  return { numbers, groups, rows }
}

/** A part's plan in the terms of the whole. */
export function planInWhole({ groups, rows }: ProblemPart, plan: PlanEntry[], times = 1): PlanEntry[] {
  return plan.map(({ stock, counts, copies }) => ({
    stock: rows[stock]!,
    counts: counts.map(([group, pieces]) => [groups[group]!, pieces]),
    copies: copies * times,
  }))
}
