import type { EnvelopeInput, EnvelopeResult } from '@marlox/thermal-core'
import { formatFixed, formatGiven } from '@marlox/ui'

/** The moisture that the construction gains and can lose over the climate's year. */
export function MoistureBalance({ input, result }: { input: EnvelopeInput; result: EnvelopeResult }) {
  const lines = [
    ['Конденсат по месяцам за год', result.annualCondensationKgM2],
    ['Потенциал высыхания', result.annualDryingPotentialKgM2],
    ['Сезонный максимум влаги', result.maxAccumulatedMoistureKgM2],
    ['Допустимое сезонное увлажнение', result.allowableAccumulatedMoistureKgM2],
  ] as const
  return (
    <div className="analysis-explainer">
      <h3>Баланс влаги за расчётный год</h3>
      <p>
        Помесячная оценка по климату: {input.climate.locality}. Используются 12 среднемесячных значений, а не
        температура {formatGiven(input.outsideTemperatureC, 1)} °C из условий графика.
      </p>
      <dl className="analysis-lines">
        {lines.map(([caption, value]) => (
          <div key={caption}>
            <dt>{caption}</dt>
            <dd>
              {formatFixed(result.valid ? value : undefined, 3)} <small>кг/м²</small>
            </dd>
          </div>
        ))}
      </dl>
    </div>
  )
}
