import { type EnvelopeInput, type EnvelopeLayer, migrateInput, newLayerId } from '@marlox/thermal-core'
import { useMemo } from 'react'
import type { SetInput } from '../editor/conditions/thermal-climate-search.tsx'
import type { LayerActions, PageDialog } from '../editor/layers/layer-actions.ts'
import { placeEntry } from '../library/place-entry.ts'
import { moveLayerBy, withDuplicate, withLayerPatch, withMaterialValue } from './layer-edits.ts'
import { recordLayerAction } from './statistics.ts'

/** The edits of the layers. Each counts as a use of the calculator. */
export function useLayerActions(
  setInput: SetInput,
  setDialog: (dialog: PageDialog | undefined) => void,
  clearHighlight: () => void,
): LayerActions {
  return useMemo(() => {
    function edit(change: (layers: EnvelopeLayer[], input: EnvelopeInput) => EnvelopeLayer[]) {
      recordLayerAction()
      setInput(previous => ({ ...previous, layers: change(previous.layers, previous) }))
    }
    return {
      openDialog: setDialog,
      closeDialog: () => setDialog(undefined),
      updateLayer: (id, patch) => edit(layers => withLayerPatch(layers, id, patch)),
      editMaterialProperty: (id, property, value) =>
        edit(layers => withMaterialValue(layers, id, property, value)),
      replaceLayer: layer => edit(layers => layers.map(old => (old.id === layer.id ? layer : old))),
      removeLayer: id => edit(layers => layers.filter(layer => layer.id !== id)),
      duplicateLayer: layer => edit(layers => withDuplicate(layers, layer, newLayerId())),
      moveLayerBy: (index, step) => edit(layers => moveLayerBy(layers, index, step)),
      reorderLayers: moved => edit(() => moved),
      clearLayers: () => {
        clearHighlight()
        edit(() => [])
      },
      applyCatalogueEntry: (entry, replacedId) => {
        edit((layers, input) => {
          const placed = placeEntry(layers, entry, newLayerId, replacedId)
          return migrateInput({ ...input, layers: placed }).input.layers
        })
        setDialog(undefined)
      },
    }
  }, [setInput, setDialog, clearHighlight])
}
