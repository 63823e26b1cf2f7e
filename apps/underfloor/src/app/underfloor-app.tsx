/*
 * Puts the calculator page together from the state and actions of useUnderfloor. The climate strip
 * and the controls report changes through the hook's callbacks; its state and calculation then
 * flow down to the fields, drawing, estimate and method dialog. The component keeps no state
 * itself, so values derived here, such as the water warning and the hydraulics, are worked out
 * anew on each render.
 */
import { UsageCounters } from '@marlox/product-analytics'
import { ToolTopBar } from '@marlox/product-shell'
import { PageFrame } from '@marlox/ui'
import { contourHydraulics, heatPerArea, surfaceRipple } from '@marlox/underfloor-core'
import type { ReactNode } from 'react'
import { BuildUpConnectors } from '../build-up/build-up-connectors.tsx'
import { SectionFields } from '../build-up/section-fields.tsx'
import type { SectionCalculation } from '../calculation/use-section-calculation.ts'
import type { TemperatureStore } from '../climate/temperature-store.ts'
import { UnderfloorClimateStrip } from '../climate/underfloor-climate-strip.tsx'
import { ContourControls } from '../contour/contour-controls.tsx'
import { ContourEstimate } from '../contour/contour-estimate.tsx'
import { SelectionStatus } from '../contour/selection-status.tsx'
import { waterWarning } from '../contour/water-warning.ts'
import { SectionView } from '../drawing/section-view.tsx'
import { MethodDialog } from '../method/method-dialog.tsx'
import { sectionOf } from '../state/underfloor-settings.ts'
import { FloorSettingsPanel } from './floor-settings-panel.tsx'
import { statistics } from './statistics.ts'
import styles from './underfloor-app.module.css'
import { useUnderfloor } from './use-underfloor.ts'

interface UnderfloorAppProps {
  /**
   * Created by the caller, so that a host page and the app work on the same store.
   */
  temperatureStore: TemperatureStore
  /** Stands in place of the climate strip; the outdoor temperature then comes only from what a host connects. */
  temperatureControl?: ReactNode
}

/**
 * The state passed to the controls and the input passed to the drawing come from the same hook
 * call, so they belong to one render.
 */
export function UnderfloorApp({ temperatureStore, temperatureControl }: UnderfloorAppProps) {
  const {
    state,
    input,
    load,
    area,
    calculation,
    toTick,
    notice,
    notify,
    apply,
    changeSettings,
    changeSection,
    followClimate,
    countClimateChoice,
  } = useUnderfloor(temperatureStore)
  const { settings, areaM2, loadWm2, layout, auto } = state
  // The result may be absent, and what is derived from it below is guarded for that. The
  // calculation is also spread whole into the header, the selection status and the drawing, so a
  // field added to it reaches them as a prop.
  const { result, busy, selected } = calculation
  const section = sectionOf(settings)
  // Worked out once and given to both the selection status and the drawing, so that they cannot
  // disagree.
  const warning = result && waterWarning(input, result, layout)

  // The strip gives way only to a control that is neither null nor undefined; followClimate and
  // countClimateChoice are then not connected to anything here. The hydraulics combine the latest
  // result with the present area, so a new area needs no new section. The connectors get the
  // section as a string, which changes with its content and stays equal when only the object is
  // new.
  return (
    <PageFrame header={<UnderfloorHeader {...calculation} />} footer={<UnderfloorUsageFooter />}>
      <div className={styles.page}>
        <h1 className="ui-hidden">Калькулятор тёплого пола</h1>
        {temperatureControl ?? (
          <UnderfloorClimateStrip
            insideTemperatureC={section.airAboveC}
            onStateChange={followClimate}
            onUserSelection={countClimateChoice}
          />
        )}
        <div className={styles.workspace}>
          <FloorSettingsPanel
            primaryControl={
              <ContourControls
                state={state}
                load={load}
                area={area}
                apply={apply}
                change={changeSettings}
                notify={notify}
                toTick={toTick}
                status={
                  settings.automaticCalculation && (
                    <SelectionStatus
                      {...calculation}
                      waterWarning={warning}
                      loadWm2={loadWm2}
                      airAboveC={section.airAboveC}
                    />
                  )
                }
              />
            }
            sectionTitle="Пирог пола"
            sectionFields={<SectionFields section={section} apply={changeSection} notify={notify} />}
            sectionView={<SectionView input={input} waterWarning={warning} {...calculation} />}
            sectionFooter={
              <ContourEstimate
                hydraulic={
                  result &&
                  contourHydraulics(
                    areaM2,
                    heatPerArea(result.pipeHeatWm, settings.spacingMm),
                    settings,
                    layout,
                  )
                }
                rippleC={result && surfaceRipple(result)}
                busy={busy}
                areaM2={areaM2}
                parameters={settings}
                automaticPipe={auto.pipe && selected !== undefined}
              />
            }
          />
          <BuildUpConnectors revision={JSON.stringify(section)} />
        </div>
        {notice && (
          <p role="status" className={`ui-message is-warning ${styles.notice}`}>
            {notice}
          </p>
        )}
      </div>
    </PageFrame>
  )
}

/**
 * Takes the whole calculation as its props, so that the method dialog can tell of the floor as it
 * now stands.
 */
function UnderfloorHeader(calculation: SectionCalculation) {
  return (
    <ToolTopBar product="underfloor-heating" language="ru" edition="FLOOR / 01">
      <MethodDialog {...calculation} />
    </ToolTopBar>
  )
}

/**
 * The counters read from the same statistics object that the app's module exports for its one
 * product, so no second connection is set up for the footer.
 */
function UnderfloorUsageFooter() {
  return <UsageCounters source={statistics} label="Посещения / посещения с изменением параметров" />
}
