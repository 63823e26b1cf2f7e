import type { EnvelopeClimate, EnvelopeInput } from '@marlox/thermal-core'
import { Disclosure, Field, Select } from '@marlox/ui'
import { designColdC, TEMPERATURE_LIMITS } from '../engine/condition-checks.ts'
import type { InputProps } from '../wall-calculation.ts'
import { OptionalNumberField, WallNumberField } from '../wall-number-field.tsx'
import styles from './conditions.module.css'
import { withClimate } from './manual-climate.ts'
import { MonthlyClimate } from './monthly-climate.tsx'

const HUMIDITY_RANGE = { min: 1, max: 100 }

const AIR_FIELDS = [
  { name: 'insideTemperatureC', label: 'Внутри, °C', ...TEMPERATURE_LIMITS.insideTemperatureC },
  { name: 'insideHumidityPct', label: 'Влажность внутри, %', ...HUMIDITY_RANGE },
  { name: 'outsideTemperatureC', label: 'Снаружи, °C', ...TEMPERATURE_LIMITS.outsideTemperatureC },
  { name: 'outsideHumidityPct', label: 'Влажность снаружи, %', ...HUMIDITY_RANGE },
] as const

const OPERATION_CONDITIONS = [
  { value: 'A', label: 'А' },
  { value: 'B', label: 'Б' },
] as const

export function DesignConditions({ input, setInput, manual }: InputProps & { manual: boolean }) {
  const change = (patch: Partial<EnvelopeInput>) => setInput(previous => ({ ...previous, ...patch }))
  const changeClimate = (patch: Partial<EnvelopeClimate>) =>
    setInput(previous => withClimate(previous, { ...patch, manual: true }))

  return (
    // Anew at each switch: it opens and closes with the manual climate, whatever the user did with it between.
    <Disclosure key={String(manual)} title="Расчётные условия" open={manual}>
      <div className={styles.conditions}>
        {AIR_FIELDS.map(({ name, ...field }) => (
          <WallNumberField
            key={name}
            {...field}
            value={input[name]}
            invalid={name === 'outsideTemperatureC' && designColdC(input) >= input.insideTemperatureC}
            onChange={value => change({ [name]: value })}
          />
        ))}
        <WallNumberField
          label="Отопительный период, сут"
          min={0}
          max={366}
          value={input.climate.heatingPeriodDays}
          onChange={heatingPeriodDays => changeClimate({ heatingPeriodDays })}
        />
        <WallNumberField
          label="Средняя за период, °C"
          {...TEMPERATURE_LIMITS.heatingPeriodMeanC}
          value={input.climate.heatingPeriodMeanC}
          onChange={heatingPeriodMeanC => changeClimate({ heatingPeriodMeanC })}
        />
        <Field label="Условия эксплуатации">
          <Select
            label="Условия эксплуатации"
            value={input.operationCondition}
            options={OPERATION_CONDITIONS}
            onChange={operationCondition => change({ operationCondition })}
          />
        </Field>
        <OptionalNumberField
          label="Площадь, м²"
          min={0}
          value={input.areaM2}
          onChange={areaM2 => change({ areaM2 })}
        />
      </div>
      {manual && <MonthlyClimate input={input} setInput={setInput} />}
    </Disclosure>
  )
}
