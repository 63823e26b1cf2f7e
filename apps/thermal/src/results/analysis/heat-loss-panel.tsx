import { type EnvelopeInput, type EnvelopeResult, positionCoefficientText } from '@marlox/thermal-core'
import { classNames, counted, formatFixed, formatGiven, NumberField } from '@marlox/ui'
import { amountFault } from '../../texts/field-faults.ts'
import type { WoodSpecies } from '../../texts/wood-species.ts'
import { FuelEstimates } from './fuel-estimates.tsx'

interface HeatLossPanelProps {
  /** The construction that the result belongs to. */
  input: EnvelopeInput
  result: EnvelopeResult
  look: string | undefined
  /** Of the construction as it is edited now. */
  areaM2: number | undefined
  onArea: (areaM2: number) => void
  woodSpecies: WoodSpecies
  onWoodSpecies: (species: WoodSpecies) => void
}

/** The heat that leaves through the construction, and the fuel that makes up for it. */
export function HeatLossPanel({
  input,
  result,
  look,
  areaM2,
  onArea,
  woodSpecies,
  onWoodSpecies,
}: HeatLossPanelProps) {
  const { valid, heatLossWM2, totalHeatLossW, totalSeasonalEnergyKwh } = result
  const { heatingPeriodDays, heatingPeriodMeanC } = input.climate
  return (
    <div className="analysis-columns">
      <div className="analysis-explainer">
        <h3>Тепло через ограждение</h3>
        <p>Для заданной площади и температур. Без проёмов, мостиков холода и инфильтрации.</p>
        <p className="analysis-formula">Q = q × A</p>
        <NumberField
          label="Площадь ограждения"
          unit="м²"
          min={0}
          step={0.1}
          value={areaM2}
          fault={amountFault(areaM2)}
          onChange={onArea}
        />
      </div>
      <div className={classNames('analysis-losses', look)}>
        <dl className="ui-tiles">
          <div>
            <dt>При расчётной температуре</dt>
            <dd>
              <b>{formatFixed(valid ? totalHeatLossW : undefined, 0)}</b> Вт
              <small>
                {formatFixed(heatLossWM2, 1)} Вт/м² {positionCoefficientText(input.kind)}
              </small>
            </dd>
          </div>
          <div>
            <dt>За отопительный период</dt>
            <dd>
              <b>{formatFixed(valid ? totalSeasonalEnergyKwh : undefined, 0)}</b> кВт·ч
              <small>
                {counted(heatingPeriodDays, 'сутки', 'суток', 'суток')} · {formatGiven(heatingPeriodMeanC, 1)}{' '}
                °C в среднем
              </small>
            </dd>
          </div>
        </dl>
        <FuelEstimates
          seasonalEnergyKwh={valid ? totalSeasonalEnergyKwh : undefined}
          woodSpecies={woodSpecies}
          onWoodSpecies={onWoodSpecies}
        />
      </div>
    </div>
  )
}
