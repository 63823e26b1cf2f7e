// What the page asks of the section engine and what it is answered.
import type { LayingPattern } from './contour/contour-layout.ts'
import type { PipeLoop } from './contour/pipe-loop.ts'
import type { FloorSection } from './floor/floor-section.ts'
import type { SectionResult } from './section/section-result.ts'

export interface SectionInput extends PipeLoop, FloorSection {
  /** The design outdoor temperature, for a floor on ground. */
  outdoorC?: number
}

/** Supply and return, moved together until the mean surface met a target, and the section at that pair. */
interface SectionFit {
  supplyC: number
  returnC: number
  result: SectionResult
}

/** What the selection may choose. */
export interface AutoFlags {
  pipe: boolean
  spacing: boolean
  supply: boolean
  delta: boolean
}

export type RippleLimit = 2 | 4 | 'unlimited'

export interface SelectionRequest {
  auto: AutoFlags
  layout: LayingPattern
  maxRippleC: RippleLimit
  areaM2?: number
  loadWm2?: number
}

type SelectedParameters = PipeLoop

interface SelectionStats {
  variants: number
  /** Inverse calculations: one for each pipe and spacing. */
  thermalFits: number
  /** Full calculations of single variants. */
  verifications: number
  meshBuilds: number
}

/** Either what was asked for, or a text that tells the user why there is none. */
export type Outcome<Success> =
  (Success & { issue?: undefined }) | ({ [Field in keyof Success]?: undefined } & { issue: string })

export type CalculationOutcome = Outcome<{ result: SectionResult }>
export type FitOutcome = Outcome<{ fit: SectionFit }>
export type SelectionOutcome = Outcome<{ selected: SelectedParameters; result: SectionResult }> & {
  stats?: SelectionStats
}

export interface SectionBackend {
  calculate(input: SectionInput): CalculationOutcome
  fit(input: SectionInput, targetSurfaceC?: number, freeSupply?: boolean): FitOutcome
  select(input: SectionInput, selection: SelectionRequest): SelectionOutcome
}

export interface SectionAnswer {
  result?: SectionResult
  fit?: SectionFit
  issue?: string
  selected?: SelectedParameters
  stats?: SelectionStats
  backend: 'module' | 'built-in'
}

export interface SectionRequest {
  /** The page's own; comes back unread. */
  key: string
  input: SectionInput
  targetSurfaceC?: number
  /** Wins over the target. */
  selection?: SelectionRequest
}

/** After a fault in the worker, only the key and an issue. */
export interface SectionReply extends Partial<SectionAnswer> {
  key: string
  elapsedMs?: number
}
