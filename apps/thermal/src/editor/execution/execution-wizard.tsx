import {
  catalogueScope,
  type EnvelopeLayer,
  type OperationCondition,
  validateExecution,
} from '@marlox/thermal-core'
import { Button, ModalDialog, Tabs } from '@marlox/ui'
import { Check, TriangleAlert } from 'lucide-react'
import { useState } from 'react'
import { nextCustomMaterialName } from '../../library/custom-material.ts'
import { type CatalogueEntry, OWN_GROUP } from '../../library/entry.ts'
import { entryForLayer } from '../../library/entry-for-layer.ts'
import { ExecutionModeIcon } from '../../texts/icons.tsx'
import { executionModes } from '../../texts/layer-kinds.ts'
import { CatalogueDialog } from '../catalogue/catalogue-dialog.tsx'
import { ExecutionDiagram } from './execution-diagram.tsx'
import { ExecutionFields } from './execution-fields.tsx'
import {
  applyExecutionState,
  type ExecutionWizardState,
  executionStateFromLayer,
  type MaterialSlot,
  slotMaterial,
  withPickedMaterial,
} from './execution-state.ts'

interface ExecutionWizardProps {
  layer: EnvelopeLayer
  /** All layers of the construction. */
  layers: readonly EnvelopeLayer[]
  operationCondition: OperationCondition
  onApply: (layer: EnvelopeLayer) => void
  onClose: () => void
}

const modes = executionModes.map(({ mode, label }) => ({
  id: mode,
  title: label,
  icon: <ExecutionModeIcon mode={mode} />,
}))

const SLOTS: readonly MaterialSlot[] = ['fill', 'stud', 'cross', 'unit', 'mortar', 'log']

/** Edits what a layer is made of; nothing of it reaches the construction before it is applied. */
export function ExecutionWizard({
  layer,
  layers,
  operationCondition,
  onApply,
  onClose,
}: ExecutionWizardProps) {
  const [state, setState] = useState(() => executionStateFromLayer(layer))
  const [picking, setPicking] = useState<MaterialSlot>()
  const candidate = applyExecutionState(layer, state)
  const faults = validateExecution(candidate)

  function pickExecutionMaterial(entry: CatalogueEntry) {
    const slot = picking!
    if (entry.type !== 'material' || entry.membrane) return
    if (entry.group !== OWN_GROUP && !catalogueScope(entry, scopeOf(slot))) return
    // Who confirms the material in use keeps the values given to it.
    if (entry.id !== entryForLayer(layerForPicker(layer, state, slot))?.id)
      setState(previous => withPickedMaterial(previous, slot, entry.material!))
    setPicking(undefined)
  }

  return (
    <>
      {/* No form: Enter confirms the number that is typed, not all the others. */}
      <div className="thermal-execution">
        <p>Выберите схему слоя. Расчёт обновится после применения настроек.</p>
        <Tabs
          label="Схема исполнения слоя"
          items={modes}
          selected={state.mode}
          onSelect={mode => setState(previous => ({ ...previous, mode }))}
          beside={<ExecutionDiagram layer={candidate} />}
        >
          <ExecutionFields
            state={state}
            thicknessMm={layer.thicknessMm}
            onChange={setState}
            onPick={setPicking}
          />
        </Tabs>
        <footer className="ui-dialog-actions">
          {faults.length > 0 && (
            <div role="alert" className="ui-message is-warning thermal-execution-faults">
              {faults.map(fault => (
                <p key={fault}>
                  <TriangleAlert size={14} aria-hidden /> {fault}
                </p>
              ))}
            </div>
          )}
          <Button onClick={onClose}>Отмена</Button>
          <Button variant="primary" disabled={faults.length > 0} onClick={() => onApply(candidate)}>
            <Check size={15} aria-hidden /> Применить
          </Button>
        </footer>
      </div>
      {picking && (
        <ModalDialog title="Выбрать однородный материал" size="full" onClose={() => setPicking(undefined)}>
          <CatalogueDialog
            mode="pick"
            operationCondition={operationCondition}
            currentLayer={layerForPicker(layer, state, picking)}
            selectionScope={scopeOf(picking)}
            customMaterialName={nextCustomMaterialName(
              layers,
              SLOTS.map(slot => slotMaterial(state, slot)),
            )}
            onSelect={pickExecutionMaterial}
          />
        </ModalDialog>
      )}
    </>
  )
}

function scopeOf(slot: MaterialSlot): 'wood' | 'structural' {
  return slot === 'log' ? 'wood' : 'structural'
}

/** The catalogue opens at the entry of a layer: this one is made of the slot's material alone. */
function layerForPicker(
  { id, thicknessMm }: EnvelopeLayer,
  state: ExecutionWizardState,
  slot: MaterialSlot,
): EnvelopeLayer | undefined {
  const material = slotMaterial(state, slot)
  return (
    material && {
      id: `${id}:${slot}`,
      name: material.name,
      kind: 'solid',
      thicknessMm,
      enabled: true,
      material,
    }
  )
}
