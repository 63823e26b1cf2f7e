/*
 * Edits the inside and outside air and the operation condition of the calculation. Each control
 * reads its value from the input and reports a change through patch as a partial input, so no
 * draft state lives here. Two of the selects write more than their own field: the operation
 * condition also sets the inside humidity, and the temperature source patches whatever set of
 * conditions the model returns. Unusable numbers are still passed on, and are marked on the field
 * through marks.
 */
import { type EnvelopeInput, isHumidity, type OperationCondition } from '@marlox/thermal-core'
import { NumberField, NumberInput, PanelHeading } from '@marlox/ui'
import {
  coldestMonth,
  defaultInsideHumidity,
  type OutsideTemperatureSource,
  outsideConditionsFor,
  outsideTemperatureSource,
} from '../model/outside-conditions.ts'

interface ThermalConditionsStripProps {
  input: EnvelopeInput
  patch: (fields: Partial<EnvelopeInput>) => void
}

/** The air on both sides of the construction. */
export function ThermalConditionsStrip({ input, patch }: ThermalConditionsStripProps) {
  return (
    <section className="ui-panel thermal-conditions" aria-label="Условия расчёта">
      <PanelHeading step="01" title="Условия расчёта" note="Параметры воздуха и конструкции" />
      <NumberField
        label="Температура внутри"
        unit="°C"
        value={input.insideTemperatureC}
        {...marks(Number.isFinite(input.insideTemperatureC), 'Укажите температуру воздуха.')}
        onChange={insideTemperatureC => patch({ insideTemperatureC })}
      />
      <NumberField
        label="Влажность внутри"
        unit="%"
        min={1}
        max={100}
        help="35–40% — рекомендуемая влажность внутри для зимнего периода при расчёте для частного дома."
        value={input.insideHumidityPct}
        {...marks(isHumidity(input.insideHumidityPct), 'Влажность — от 1 до 100 %.')}
        onChange={insideHumidityPct => patch({ insideHumidityPct })}
      />
      <OutsideTemperature input={input} patch={patch} />
      <NumberField
        label="Влажность снаружи"
        unit="%"
        min={1}
        max={100}
        hint={humidityNote(input)}
        value={input.outsideHumidityPct}
        {...marks(isHumidity(input.outsideHumidityPct), 'Влажность — от 1 до 100 %.')}
        onChange={outsideHumidityPct => patch({ outsideHumidityPct })}
      />
      <label className="ui-field">
        <span className="ui-field-caption">Условия эксплуатации</span>
        <select
          className="ui-input ui-select"
          value={input.operationCondition}
          onChange={event => {
            // The cast holds because the select offers only the values A and B.
            const operationCondition = event.target.value as OperationCondition
            // Both fields go out in one patch, so the input never holds the new condition with the
            // old humidity. An inside humidity typed earlier is replaced by the default of the
            // chosen condition.
            patch({ operationCondition, insideHumidityPct: defaultInsideHumidity(operationCondition) })
          }}
        >
          <option value="A">А · сухие условия</option>
          <option value="B">Б · нормальные / влажные условия</option>
        </select>
      </label>
    </section>
  )
}

function OutsideTemperature({ input, patch }: ThermalConditionsStripProps) {
  // The source is worked out from the input, not stored. The manual option is therefore listed
  // only while it describes the current state; the user gets there by typing a temperature, not by
  // choosing it.
  const source = outsideTemperatureSource(input)
  return (
    <div className="ui-field">
      <span className="ui-field-caption">Температура снаружи</span>
      <span className="ui-field-line">
        <NumberInput
          label="Температура снаружи"
          step={0.1}
          value={input.outsideTemperatureC}
          {...marks(Number.isFinite(input.outsideTemperatureC), 'Укажите температуру воздуха.')}
          onChange={outsideTemperatureC => patch({ outsideTemperatureC })}
        />
        <span className="ui-unit">°C</span>
        <select
          className="ui-input ui-select"
          aria-label="Источник наружной температуры"
          value={source}
          onChange={event => {
            // The model may have no conditions for the chosen source. Then nothing is patched, and
            // the select, being controlled, stays on the source it showed before.
            const conditions = outsideConditionsFor(input, event.target.value as OutsideTemperatureSource)
            if (conditions) patch(conditions)
          }}
        >
          <option value="five-day" disabled={!Number.isFinite(input.climate.coldFiveDayC)}>
            Холодная пятидневка
          </option>
          <option value="cold-month" disabled={!coldestMonth(input.climate)}>
            Самый холодный месяц
          </option>
          {source === 'manual' && <option value="manual">Заданная температура</option>}
        </select>
      </span>
    </div>
  )
}

/** Without either of them nothing is calculated, so the field at fault stands out and says why. */
function marks(sound: boolean, title: string): { invalid?: boolean; title?: string } {
  // The result is spread into the field's props, so a sound value must yield an empty object to
  // leave the field unmarked.
  return sound ? {} : { invalid: true, title }
}

function humidityNote({ climate, outsideHumidityPct }: EnvelopeInput): string {
  const { coldMonthHumidityPct, manual, sourceKind } = climate
  // This check comes first because NaN or a missing value would differ from every humidity and end
  // up in the next branch.
  if (!Number.isFinite(coldMonthHumidityPct)) return 'задайте влажность для введённой температуры'
  // The comparison is exact: with 84 in the climate, an outside humidity of 85 is described as the
  // user's own value and 84 as the cold month's mean.
  if (coldMonthHumidityPct !== outsideHumidityPct) return 'относительная влажность текущего расчёта'
  // The manual flag is tested before sourceKind, so a climate edited by hand is not credited to
  // the dataset it may have started from.
  const origin = manual ? ' · ручные данные' : sourceKind?.startsWith('era5') ? ' по ERA5-Land' : ' по СП'
  return `средняя влажность холодного месяца${origin}`
}
