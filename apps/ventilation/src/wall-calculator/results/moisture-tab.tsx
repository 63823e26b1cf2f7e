/*
 * Shows whether vapour condenses in the construction, first at the layer faces for the given
 * conditions and then over the year. `MoistureTab` turns the layer results into table rows and
 * hands the same props on to `AnnualCheck`, which adds the monthly balance. The verdicts come from
 * the engine and are drawn by `VerdictMessage`. `stale` holds back verdicts while the figures
 * beside them stay.
 */
import { isOwnClimate } from '@marlox/climate-selector'
import { classNames } from '@marlox/ui'
import { innerSurface } from '../engine/layer-results.ts'
import { annualVerdict, condensationVerdict, type Verdict } from '../engine/verdicts.ts'
import type { Calculated } from '../wall-calculation.ts'
import { formatWallNumber } from '../wall-numbers.ts'
import { FigureLines, LayerTable } from './figures.tsx'
import styles from './results.module.css'

interface MoistureTabProps extends Calculated {
  /** The figures are those of an earlier input, and no verdict on the present one. */
  stale: boolean
}

/**
 * The table follows the wall from the inside: the inner surface, if there is one, and then the
 * outer face of the layers. Both sources are brought to the same fields, `vaporPa`, `saturationPa`
 * and `isWet`, so that one `map` can format them.
 */
export function MoistureTab({ input, result, stale }: MoistureTabProps) {
  const pressure = (value?: number) => `${formatWallNumber(value, 0)} Па`
  // Can be missing, in which case the table starts with the first layer face. Its row takes the id
  // `inside`, which no layer may have, since ids serve as React keys.
  const surface = innerSurface(input, result.layers)
  // Layers outside the thermal calculation have no place in a comparison of vapour and saturation
  // pressure, so they get no row.
  const faces = result.layers
    .filter(layer => !layer.excludedFromThermalCalculation)
    .map(layer => ({
      id: layer.layerId,
      name: layer.name,
      vaporPa: layer.vaporPressureOutsidePa,
      saturationPa: layer.saturationPressureOutsidePa,
      isWet: layer.condensationRisk,
    }))
  return (
    <>
      {!stale && <VerdictMessage {...condensationVerdict(result)} />}
      <LayerTable
        head={['Граница слоя', 'Пар', 'Насыщение']}
        rows={[
          ...(surface ? [{ id: 'inside', name: 'Внутренняя поверхность', ...surface }] : []),
          ...faces,
        ].map(({ id, name, vaporPa, saturationPa, isWet }) => ({
          id,
          name: (
            <>
              {name} {isWet && <small className="ui-tone-risk">конденсация</small>}
            </>
          ),
          figures: [pressure(vaporPa), pressure(saturationPa)],
          marked: isWet,
        }))}
      />
      <AnnualCheck input={input} result={result} stale={stale} />
    </>
  )
}

function AnnualCheck({ input, result, stale }: MoistureTabProps) {
  const verdict = annualVerdict(result)
  // Without enough data there is no balance to list, so the message stands alone. The check has to
  // come before the lines below, where the missing number of months would be printed as 0.
  if (result.annualMoistureAssessment === 'insufficient-data') return <VerdictMessage {...verdict} />
  const amount = (value?: number) => `${formatWallNumber(value, 3)} кг/м²`
  // `note` is written after the spread and so replaces the verdict's own note with the source of
  // the climate data. The verdict's note is not lost: it follows the figures as a paragraph,
  // styled as a risk when the moisture capacity is at risk.
  return (
    <>
      {!stale && (
        <VerdictMessage
          {...verdict}
          note={
            isOwnClimate(input.climate)
              ? 'Помесячный баланс по данным пользователя.'
              : 'Помесячный баланс по таблицам 7.1 и 11.1 СП 131.13330.2025.'
          }
        />
      )}
      <FigureLines
        lines={[
          ['Конденсация за цикл', amount(result.annualCondensationKgM2)],
          ['Потенциал высыхания', amount(result.annualDryingPotentialKgM2)],
          ['Максимум в конструкции', amount(result.maxAccumulatedMoistureKgM2)],
          ['Допустимо по Δw', amount(result.allowableAccumulatedMoistureKgM2)],
          ['Месяцев конденсации', String(result.annualCondensationMonths ?? 0)],
        ]}
      />
      {!stale && (
        <p className={result.moistureCapacityAssessment === 'risk' ? 'ui-message is-risk' : 'ui-note'}>
          {verdict.note}
        </p>
      )}
    </>
  )
}

/**
 * `tone` becomes part of a class name, `is-risk` for instance, so its values have to match the
 * shared styles.
 */
function VerdictMessage({ tone, title, note }: Verdict) {
  return (
    <p className={classNames('ui-message', `is-${tone}`, styles.verdict)}>
      <strong>{title}</strong>
      <span>{note}</span>
    </p>
  )
}
