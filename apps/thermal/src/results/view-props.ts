import type { EnvelopeInput, EnvelopeResult } from '@marlox/thermal-core'
import type { ReactNode, Ref } from 'react'
import type { SetInput } from '../editor/thermal-climate-search.tsx'
import type { EnvelopeCalculationState } from '../model/calculation-state.ts'
import type { WoodSpecies } from '../texts/wood-species.ts'

/** The tabs of the analysis panel. */
export type AnalysisTab = 'thermal' | 'moisture' | 'loss' | 'mass'

/** The panel beside the layer table: `DiagramPanel`. */
export interface DiagramPanelProps {
  calculation: EnvelopeCalculationState
  /** Tells the layer under the pointer or the focus, for the table to mark. */
  onHighlight: (layerId: string | undefined) => void
  /** Opens the editor of a layer. */
  onChooseLayer: (layerId: string) => void
  onOpenAnalysis: (tab: AnalysisTab) => void
  /** The buttons for reports and the link, which close the panel. */
  children: ReactNode
}

/** The panel below the workspace: `AnalysisPanel`. */
export interface AnalysisPanelProps {
  /** The panel takes the focus when the diagram opens one of its tabs. */
  ref: Ref<HTMLElement>
  calculation: EnvelopeCalculationState
  tab: AnalysisTab
  onTab: (tab: AnalysisTab) => void
  /** Of the construction as it is edited now. */
  areaM2: number | undefined
  onArea: (areaM2: number) => void
  woodSpecies: WoodSpecies
  onWoodSpecies: (species: WoodSpecies) => void
}

/** `CalculationNotes` */
export interface CalculationNotesProps {
  result: EnvelopeResult
}

/** `ThermalMethodDialog` */
export interface MethodDialogProps {
  /** The climate source is that of the construction edited now. */
  input: EnvelopeInput
  result: EnvelopeResult
  onClose: () => void
}

/** `ClimateParametersDialog` */
export interface ClimateDialogProps {
  input: EnvelopeInput
  setInput: SetInput
  patchInput: (fields: Partial<EnvelopeInput>) => void
  onClose: () => void
}
