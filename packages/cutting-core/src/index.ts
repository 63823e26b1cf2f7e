export { parseCellNumber } from './order/buffer-fields.ts'
export {
  type BufferIssue,
  parsePartBuffer,
  parseStockBuffer,
  splitBufferLines,
} from './order/buffer-text.ts'
export {
  assertRowLimit,
  type CuttingDraft,
  draftToInput,
  emptyPartRow,
  emptyStockRow,
  isBlankPartRow,
  isBlankStockRow,
  MAX_ROW_PIECES,
  MAX_TABLE_ROWS,
  normalizeDraft,
  normalizePartRows,
  normalizeStockRows,
  type PartRow,
  ROW_LIMIT_MESSAGE,
  type StockRow,
} from './order/draft.ts'
export type { CuttingInput, CuttingMaterial, PartInput, ResolvedStock } from './order/input.ts'
export { fromTenths, toTenths } from './order/lengths.ts'
export {
  DEFAULT_KERF_MM,
  DEFAULT_MATERIAL_ID,
  DEFAULT_MIN_REMNANT_MM,
  materialDisplayName,
  materialIdOf,
  mergeMaterials,
} from './order/materials.ts'
export { validateCuttingInput } from './order/validate-input.ts'
export {
  boardCopies,
  boardPieceCount,
  expandPartCopies,
  partCopies,
  partRunEnd,
  physicalBoard,
  physicalBoardId,
  summarizeBoards,
} from './result/boards.ts'
export { compareResults, newBoardCount } from './result/compare-results.ts'
export { packForStorage, packResult, unpackResult } from './result/packed-result.ts'
export type { CuttingBoard, CuttingResult, PlacedPart } from './result/result.ts'
export type { SearchTermination } from './result/search-report.ts'
export type { SearchPhase, SearchProgress } from './search/records.ts'
