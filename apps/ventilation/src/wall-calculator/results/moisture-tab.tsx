import { OWN_CLIMATE_SOURCE } from '@marlox/climate-selector'
import type { MoistureAssessment } from '@marlox/thermal-core'
import { classNames } from '@marlox/ui'
import { condensationVerdict } from '../engine/verdicts.ts'
import type { Calculated } from '../wall-calculation.ts'
import { formatWallNumber } from '../wall-numbers.ts'
import { FigureLines, LayerTable } from './figures.tsx'
import styles from './results.module.css'

const STEADY_NOTE = 'Стационарная проверка для заданных температур и влажности.'

const CONDENSATION_VERDICTS = {
  risk: { tone: 'is-risk', title: 'Есть риск конденсации', note: STEADY_NOTE },
  pass: { tone: 'is-pass', title: 'Конденсация не обнаружена', note: STEADY_NOTE },
  unchecked: { title: 'Конденсация не проверена', note: 'Задайте паропроницаемость всех слоёв.' },
}

const CAPACITY_NOTES: Readonly<Record<MoistureAssessment, string>> = {
  'insufficient-data':
    'Баланс высыхания рассчитан, но проверка допустимого прироста влажности требует Δw материала у расчётной границы.',
  risk: 'Максимальное увлажнение превышает предел таблицы 11 СП 50.13330.2024.',
  passes: 'Максимальное увлажнение не превышает предел таблицы 11 СП 50.13330.2024.',
}

interface MoistureTabProps extends Calculated {
  /** The figures are those of an earlier input, and no verdict on the present one. */
  stale: boolean
}

export function MoistureTab({ input, result, stale }: MoistureTabProps) {
  const pressure = (value?: number) => `${formatWallNumber(value, 0)} Па`
  return (
    <>
      {!stale && <Verdict {...CONDENSATION_VERDICTS[condensationVerdict(result)]} />}
      <LayerTable
        head={['Граница слоя', 'Пар', 'Насыщение']}
        rows={result.layers
          .filter(layer => !layer.excludedFromThermalCalculation)
          .map(layer => ({
            id: layer.layerId,
            name: (
              <>
                {layer.name} {layer.condensationRisk && <small className="ui-tone-risk">конденсация</small>}
              </>
            ),
            figures: [pressure(layer.vaporPressureOutsidePa), pressure(layer.saturationPressureOutsidePa)],
            marked: layer.condensationRisk,
          }))}
      />
      <AnnualCheck input={input} result={result} stale={stale} />
    </>
  )
}

function AnnualCheck({ input, result, stale }: MoistureTabProps) {
  const { annualMoistureAssessment: annual, moistureCapacityAssessment: capacity } = result
  if (annual === 'insufficient-data')
    return (
      <p className="ui-message">
        Годовую проверку нельзя выполнить: нужны 12 среднемесячных температур и значений парциального давления
        для выбранного климата.
      </p>
    )
  const amount = (value?: number) => `${formatWallNumber(value, 3)} кг/м²`
  return (
    <>
      {!stale && (
        <Verdict
          // Green only when both halves of the check were made.
          tone={annual === 'risk' ? 'is-risk' : capacity === 'passes' ? 'is-pass' : undefined}
          title={annual === 'risk' ? 'Годовая проверка не пройдена' : 'Годовая проверка пройдена'}
          note={
            input.climate.source === OWN_CLIMATE_SOURCE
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
        <p className={capacity === 'risk' ? 'ui-message is-risk' : 'ui-note'}>{CAPACITY_NOTES[capacity]}</p>
      )}
    </>
  )
}

function Verdict({ tone, title, note }: { tone?: string; title: string; note: string }) {
  return (
    <p className={classNames('ui-message', tone, styles.verdict)}>
      <strong>{title}</strong>
      <span>{note}</span>
    </p>
  )
}
