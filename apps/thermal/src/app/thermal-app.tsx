import { UsageCounters } from '@marlox/product-analytics'
import {
  type ConstructionKind,
  DEFAULT_CONSTRUCTION_NAMES,
  type EnvelopeLayer,
  hasVentilatedGap,
  newLayerId,
  surfaceCoefficients,
} from '@marlox/thermal-core'
import { Notice, PageFrame } from '@marlox/ui'
import { useCallback, useState } from 'react'
import { ThermalClimateStrip } from '../editor/conditions/thermal-climate-strip.tsx'
import { ThermalConditionsStrip } from '../editor/conditions/thermal-conditions-strip.tsx'
import { ConstructionBar } from '../editor/construction-bar.tsx'
import { copyConstructionLayers } from '../editor/construction-kinds.ts'
import type { PageDialog } from '../editor/layers/layer-actions.ts'
import { LayerTable } from '../editor/layers/layer-table.tsx'
import { resultLook } from '../model/calculation-state.ts'
import { AnalysisPanel } from '../results/analysis/analysis-panel.tsx'
import { useAnalysisView } from '../results/analysis/use-analysis-view.ts'
import { CalculationNotes } from '../results/calculation-notes.tsx'
import { DiagramPanel } from '../results/diagram-panel.tsx'
import { ClimateParametersDialog } from '../results/dialogs/climate-parameters-dialog.tsx'
import { ThermalMethodDialog } from '../results/dialogs/thermal-method-dialog.tsx'
import { useEnvelopeCalculation } from '../results/use-envelope-calculation.ts'
import type { WoodSpecies } from '../texts/wood-species.ts'
import { EditorDialogs } from './editor-dialogs.tsx'
import { ExportRow } from './export-row.tsx'
import { layerDialog } from './layer-dialog.ts'
import { statistics } from './statistics.ts'
import { ThermalTopBar } from './thermal-top-bar.tsx'
import { useLayerActions } from './use-layer-actions.ts'
import { useStoredInput } from './use-stored-input.ts'

/** The thermal calculator's page. It owns the construction that is edited and hands it to the views. */
export function ThermalApp() {
  const [notice, setNotice] = useState('')
  const { input, setInput, patchInput, showConstruction, loaded, unsaved, dismissUnsaved } =
    useStoredInput(setNotice)
  const calculation = useEnvelopeCalculation(input, loaded)
  const [woodSpecies, setWoodSpecies] = useState<WoodSpecies>('birch')
  const [isChoosingPlace, setChoosingPlace] = useState(false)
  const [dialog, setDialog] = useState<PageDialog>()
  const [highlightedLayerId, setHighlightedLayerId] = useState<string>()
  const clearHighlight = useCallback(() => setHighlightedLayerId(undefined), [])
  const chooseLayer = useCallback((layer: EnvelopeLayer) => setDialog(layerDialog(layer)), [])
  const openClimate = useCallback(() => setDialog({ kind: 'climate' }), [])
  const actions = useLayerActions(setInput, setDialog, clearHighlight)
  const analysis = useAnalysisView()

  function closeLayerDialogs() {
    setDialog(undefined)
    clearHighlight()
  }

  function selectConstructionKind(kind: ConstructionKind) {
    if (kind === input.kind) return
    closeLayerDialogs()
    showConstruction(kind)
  }

  function dropConstructionCopy(source: ConstructionKind, target: ConstructionKind) {
    if (target === input.kind) closeLayerDialogs()
    setInput(previous => copyConstructionLayers(previous, source, target, newLayerId))
    setNotice(
      `Состав «${DEFAULT_CONSTRUCTION_NAMES[source]}» скопирован в «${DEFAULT_CONSTRUCTION_NAMES[target]}».`,
    )
  }

  return (
    <PageFrame
      header={<ThermalTopBar onOpenMethod={() => setDialog({ kind: 'method' })} />}
      footer={
        <UsageCounters
          source={statistics}
          label="Посещения / посещения с изменением слоя"
          explanation="Посещения / посещения, в которых пользователь задал или изменил хотя бы один слой. Повторные открытия в пределах 30 минут активности объединяются."
        />
      }
      notice={
        <>
          <Notice text={unsaved ? 'Не удалось сохранить на устройстве' : ''} onClose={dismissUnsaved} />
          <Notice text={notice} onClose={() => setNotice('')} />
        </>
      }
    >
      <h1 className="ui-hidden">Теплотехнический калькулятор</h1>
      {/* An edit made before the stored construction has arrived would be lost. */}
      <div className="thermal-page" inert={!loaded}>
        <div className="thermal-desk">
          <ThermalClimateStrip
            climate={input.climate}
            outsideTemperatureC={input.outsideTemperatureC}
            outsideHumidityPct={input.outsideHumidityPct}
            insideTemperatureC={input.insideTemperatureC}
            setInput={setInput}
            onChoosingPlace={setChoosingPlace}
            onOpenClimate={openClimate}
          />
          <ThermalConditionsStrip input={input} patch={patchInput} />
          <div className="thermal-workspace">
            <ConstructionBar input={input} onSelect={selectConstructionKind} onCopy={dropConstructionCopy} />
            <LayerTable
              kind={input.kind}
              layers={input.layers}
              operationCondition={input.operationCondition}
              result={calculation.result}
              look={resultLook(calculation)}
              surface={surfaceCoefficients(calculation.input.kind, hasVentilatedGap(calculation.input))}
              highlightedLayerId={highlightedLayerId}
              onHighlight={setHighlightedLayerId}
              actions={actions}
            />
            <DiagramPanel
              calculation={calculation}
              onChooseLayer={chooseLayer}
              onHighlight={setHighlightedLayerId}
              onOpenAnalysis={analysis.open}
            >
              <ExportRow
                input={input}
                calculation={calculation}
                isChoosingPlace={isChoosingPlace}
                woodSpecies={woodSpecies}
                onNotice={setNotice}
              />
            </DiagramPanel>
          </div>
        </div>
        <AnalysisPanel
          ref={analysis.panel}
          tab={analysis.tab}
          onTab={analysis.select}
          calculation={calculation}
          areaM2={input.areaM2}
          onArea={areaM2 => patchInput({ areaM2 })}
          woodSpecies={woodSpecies}
          onWoodSpecies={setWoodSpecies}
        />
        <CalculationNotes result={calculation.result} />
      </div>
      {dialog?.kind === 'method' && (
        <ThermalMethodDialog input={input} result={calculation.result} onClose={actions.closeDialog} />
      )}
      {dialog?.kind === 'climate' && (
        <ClimateParametersDialog input={input} setInput={setInput} onClose={actions.closeDialog} />
      )}
      {dialog && (
        <EditorDialogs dialog={dialog} input={input} result={calculation.result} actions={actions} />
      )}
    </PageFrame>
  )
}
