import type { EnvelopeLayer } from '@marlox/thermal-core'
import type { CatalogueEntry } from '../../library/entry.ts'
import type { InlineProperty } from './inline-material-value.tsx'

/** The dialog that is open over the page. */
export type PageDialog =
  | { kind: 'method' | 'climate' | 'add' }
  | { kind: 'replace' | 'execution' | 'membrane' | 'details'; layerId: string }

/** What the views of the construction ask of the page. */
export interface LayerActions {
  openDialog(dialog: PageDialog): void
  closeDialog(): void
  updateLayer(id: string, patch: Partial<EnvelopeLayer>): void
  /** Without a value the property is cleared. */
  editMaterialProperty(id: string, property: InlineProperty, value: number | undefined): void
  /** Puts the layer in place of the one with its id. */
  replaceLayer(layer: EnvelopeLayer): void
  removeLayer(id: string): void
  duplicateLayer(layer: EnvelopeLayer): void
  moveLayerBy(index: number, step: -1 | 1): void
  /** Takes the layers in another order. */
  reorderLayers(layers: EnvelopeLayer[]): void
  clearLayers(): void
  /** Adds the entry's layers, or puts them in place of one layer. */
  applyCatalogueEntry(entry: CatalogueEntry, replacedId?: string): void
}
