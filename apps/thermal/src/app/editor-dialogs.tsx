/*
 * Picks the modal dialog that the editor's `dialog` value asks for and connects its controls to
 * `actions`. The value holds only a layer's id, and the layer itself is looked up in `input` at
 * every render, so a dialog shows the construction as it stands. Adding and replacing share the
 * catalogue and are settled first; the other kinds need a layer that is still there. The wizard
 * and the membrane editor hand over their values on applying, while the layer card changes the
 * layer directly.
 */
import type { EnvelopeInput, EnvelopeResult } from '@marlox/thermal-core'
import { Button, ModalDialog } from '@marlox/ui'
import { CatalogueDialog } from '../editor/catalogue/catalogue-dialog.tsx'
import { ExecutionWizard } from '../editor/execution/execution-wizard.tsx'
import type { LayerActions, PageDialog } from '../editor/layers/layer-actions.ts'
import { LayerCard } from '../editor/layers/layer-card.tsx'
import { layerFault } from '../editor/layers/layer-fault.ts'
import { MembraneEditor } from '../editor/layers/membrane-editor.tsx'
import { nextCustomMaterialName } from '../library/custom-material.ts'

interface EditorDialogsProps {
  dialog: PageDialog
  input: EnvelopeInput
  result: EnvelopeResult
  actions: LayerActions
}

/** The dialogs that edit one layer or add some. One that edits a layer is gone with its layer. */
export function EditorDialogs({ dialog, input, result, actions }: EditorDialogsProps) {
  // These two kinds are about no layer and draw nothing here.
  if (dialog.kind === 'method' || dialog.kind === 'climate') return null

  const onClose = actions.closeDialog
  const { layers, operationCondition } = input
  // Without a `layerId` the index is -1, and `layers[-1]` is undefined, just as for an id that is
  // no longer in the list.
  const index = 'layerId' in dialog ? layers.findIndex(({ id }) => id === dialog.layerId) : -1
  const layer = layers[index]
  // Stands before the check for a layer, because an addition has none.
  if (dialog.kind === 'add' || dialog.kind === 'replace') {
    return (
      <ModalDialog
        size="full"
        title={
          dialog.kind === 'add'
            ? 'Добавить материал или конструкцию'
            : `Заменить материал · ${layer?.name ?? 'Слой'}`
        }
        onClose={onClose}
      >
        <CatalogueDialog
          mode={dialog.kind}
          operationCondition={operationCondition}
          customMaterialName={nextCustomMaterialName(layers)}
          currentLayer={layer}
          onSelect={entry =>
            actions.applyCatalogueEntry(entry, 'layerId' in dialog ? dialog.layerId : undefined)
          }
          onConfigureCurrent={layer && (() => actions.openDialog({ kind: 'execution', layerId: layer.id }))}
        />
      </ModalDialog>
    )
  }
  // From here on a layer is certain, and `index + 1` in the titles is its place counted from one.
  if (!layer) return null
  if (dialog.kind === 'execution') {
    return (
      <ModalDialog size="work" holdsWork title={`Слой ${index + 1} · Исполнение`} onClose={onClose}>
        <ExecutionWizard
          layer={layer}
          layers={layers}
          operationCondition={operationCondition}
          onApply={applied => {
            // `replaceLayer` takes the whole layer from the wizard, not a patch.
            actions.replaceLayer(applied)
            onClose()
          }}
          onClose={onClose}
        />
      </ModalDialog>
    )
  }
  if (dialog.kind === 'membrane') {
    // The layer's own kind decides, not the dialog's alone: the editor below takes a membrane
    // only.
    if (layer.kind !== 'membrane') return null
    return (
      <ModalDialog holdsWork title="Сопротивление пару мембраны" onClose={onClose}>
        <MembraneEditor
          key={layer.id}
          layer={layer}
          onApply={({ fixedVaporResistance, surfaceMassKgM2 }) => {
            // Only these two values go into the patch.
            actions.updateLayer(layer.id, { fixedVaporResistance, surfaceMassKgM2 })
            onClose()
          }}
          onClose={onClose}
        />
      </ModalDialog>
    )
  }
  // What remains, such as 'details', is the plain card. Its edits go out as they are made, so the
  // button below has nothing to apply and only closes.
  return (
    <ModalDialog title={`Слой ${index + 1} · Параметры материала`} onClose={onClose}>
      <LayerCard
        layer={layer}
        index={index}
        total={layers.length}
        errorMessage={layerFault(result, layer.id)?.message}
        update={patch => actions.updateLayer(layer.id, patch)}
        remove={() => {
          // The card's layer is gone after this, so the dialog is closed with it.
          actions.removeLayer(layer.id)
          onClose()
        }}
        duplicate={() => actions.duplicateLayer(layer)}
        move={step => actions.moveLayerBy(index, step)}
      />
      <Button variant="primary" className="thermal-done" onClick={onClose}>
        Готово
      </Button>
    </ModalDialog>
  )
}
