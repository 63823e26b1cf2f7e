import { MONTH_LABELS } from '@marlox/climate-selector'
import { classNames, NumberInput } from '@marlox/ui'
import type { InputProps } from '../wall-calculation.ts'
import styles from './conditions.module.css'
import { type MonthlySeries, withMonth } from './manual-climate.ts'

export function MonthlyClimate({ input, setInput }: InputProps) {
  const cell = (series: MonthlySeries, month: number) => ({
    step: 0.1,
    value: input.climate[series]?.[month],
    onChange: (value: number) => setInput(previous => withMonth(previous, series, month, value)),
  })

  return (
    <table className={classNames('ui-table', styles.months)}>
      <thead>
        <tr>
          <th>Месяц</th>
          <th className="is-number">Температура, °C</th>
          <th className="is-number">Парциальное давление, гПа</th>
        </tr>
      </thead>
      <tbody>
        {MONTH_LABELS.map((name, month) => (
          <tr key={name}>
            <th scope="row">{name}</th>
            <td>
              <NumberInput
                label={`${name}, средняя температура`}
                {...cell('monthlyMeanTemperatureC', month)}
              />
            </td>
            <td>
              <NumberInput
                label={`${name}, парциальное давление`}
                min={0}
                invalid={(input.climate.monthlyVaporPressureHpa?.[month] ?? 0) < 0}
                {...cell('monthlyVaporPressureHpa', month)}
              />
            </td>
          </tr>
        ))}
      </tbody>
    </table>
  )
}
