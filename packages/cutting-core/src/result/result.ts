import type { PartInput, ResolvedStock } from '../order/input.ts'
import type { SearchReport } from './search-report.ts'

/** One part on a board, or a run of equal parts, each separated from the next by one kerf. */
export interface PlacedPart {
  /** `<partId>#<k>`; for a run, that of its first piece. */
  instanceId: string
  partId: string
  label: string
  lengthMm: number
  /** Measured from the stock's end that carries the trim. */
  startMm: number
  /** End of the run's first piece. */
  endMm: number
  /** Width of the cut after the last piece: the kerf, or what is left of the stock. */
  cutAfterMm: number
  copies?: number
  sourceRef?: unknown
}

/** One stock board with its cuts; in a packed result, one layout that is cut `copies` times. */
export interface CuttingBoard {
  id: string
  /** Running number from 1, that of the first physical copy. */
  number: number
  stock: ResolvedStock
  parts: PlacedPart[]
  remnantMm: number
  reusable: boolean
  kerfLossMm: number
  wasteMm: number
  copies?: number
  physicalIds?: string[]
  physicalNumbers?: number[]
  physicalParts?: PlacedPart[][]
  /** Pieces of each part that lie on earlier boards. */
  partOffsets?: Record<string, number>
}

/** Totals over all physical boards. */
export interface CuttingSummary {
  boardCount: number
  partCount: number
  inputLengthMm: number
  partLengthMm: number
  newLengthMm: number
  offcutPartLengthMm: number
  wasteMm: number
  reusableMm: number
}

export interface CuttingResult {
  schemaVersion: 1
  engineVersion: '1.0.0'
  /** Present when equal boards are stored once. */
  packing?: 1
  boards: CuttingBoard[]
  /** Part rows that are not placed in full, with the number of pieces missing. */
  unmet: PartInput[]
  summary: CuttingSummary
  quality: 'proven' | 'searched'
  stopped: boolean
  elapsedMs: number
  iterations: number
  search?: SearchReport
}
