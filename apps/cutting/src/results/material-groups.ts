import {
  boardCopies,
  type CuttingBoard,
  type CuttingMaterial,
  materialDisplayName,
  type PlacedPart,
  partCopies,
  partRunEnd,
  summarizeBoards,
  toTenths,
} from '@marlox/cutting-core'

/** Boards that are cut in the same way. */
interface CuttingPattern {
  signature: string
  materialId: string
  exemplar: CuttingBoard
  boards: CuttingBoard[]
  boardNumbers: number[]
  /** Physical boards. */
  count: number
}

/** The boards of one material, with totals over the physical boards. */
export interface MaterialGroup {
  materialId: string
  materialName: string
  /** Warehouse boards first. */
  boards: CuttingBoard[]
  patterns: CuttingPattern[]
  boardCount: number
  inputLengthMm: number
  partLengthMm: number
  partCount: number
  reusableCount: number
  reusableMm: number
  /** Percent of the stock length that became parts. */
  utilization: number
}

export interface MaterialSection {
  key: string
  materialName: string
  boards: CuttingBoard[]
  patterns: CuttingPattern[]
  /** The longest stock: the scale that all diagrams of the section share. */
  maxLengthMm: number
}

export function materialName(materials: CuttingMaterial[], materialId: string): string {
  return materials.find(material => material.id === materialId)?.name || materialDisplayName('')
}

export function physicalCount(boards: CuttingBoard[]): number {
  return boards.reduce((count, board) => count + boardCopies(board), 0)
}

function continuesRun(board: CuttingBoard, run: PlacedPart, part: PlacedPart): boolean {
  return (
    part.label === run.label &&
    part.lengthMm === run.lengthMm &&
    toTenths(part.startMm) === toTenths(partRunEnd(board, run)) + toTenths(run.cutAfterMm)
  )
}

/** Equal for boards that look the same to the worker, whichever part rows their pieces came from. */
function patternSignature(board: CuttingBoard): string {
  const runs: PlacedPart[] = []
  for (const part of board.parts) {
    const run = runs.at(-1)
    if (run && continuesRun(board, run, part)) {
      run.copies = partCopies(run) + partCopies(part)
      run.cutAfterMm = part.cutAfterMm
    } else runs.push({ ...part, copies: partCopies(part) })
  }
  const { stock } = board
  return JSON.stringify([
    stock.origin,
    stock.materialId,
    stock.lengthMm,
    stock.kerfMm,
    stock.trimMm,
    runs.map(({ label, copies, lengthMm, startMm, endMm, cutAfterMm }) => ({
      label,
      copies,
      lengthMm,
      startMm,
      endMm,
      cutAfterMm,
    })),
    board.remnantMm,
    board.reusable,
    board.kerfLossMm,
    board.wasteMm,
  ])
}

function materialGroup(materialId: string, name: string, unsorted: CuttingBoard[]): MaterialGroup {
  const isNew = (board: CuttingBoard) => Number(board.stock.origin === 'new')
  const boards = unsorted.toSorted((a, b) => isNew(a) - isNew(b))
  const { boardCount, inputLengthMm, partLengthMm, partCount, reusableMm } = summarizeBoards(boards)
  return {
    materialId,
    materialName: name,
    boards,
    patterns: Array.from(Map.groupBy(boards, patternSignature), ([signature, alike]) => ({
      signature,
      materialId,
      exemplar: alike[0]!,
      boards: alike,
      boardNumbers: alike.map(board => board.number),
      count: physicalCount(alike),
    })),
    boardCount,
    inputLengthMm,
    partLengthMm,
    partCount,
    reusableCount: physicalCount(boards.filter(board => board.reusable)),
    reusableMm,
    utilization: inputLengthMm > 0 ? (partLengthMm / inputLengthMm) * 100 : 0,
  }
}

/** In the order of the materials; boards of a material that is not among them come last. */
export function groupBoardsByMaterial(boards: CuttingBoard[], materials: CuttingMaterial[]): MaterialGroup[] {
  const boardsOf = Map.groupBy(boards, board => board.stock.materialId)
  const ids = new Set([...materials.map(material => material.id), ...boardsOf.keys()])
  return [...ids]
    .filter(id => boardsOf.has(id))
    .map(id => materialGroup(id, materialName(materials, id), boardsOf.get(id)!))
}

export function toMaterialSections(groups: MaterialGroup[]): MaterialSection[] {
  return groups.map(group => ({
    key: group.materialId,
    materialName: group.materialName,
    boards: group.boards,
    patterns: group.patterns,
    maxLengthMm: group.boards.reduce((longest, board) => Math.max(longest, board.stock.lengthMm), 0),
  }))
}
