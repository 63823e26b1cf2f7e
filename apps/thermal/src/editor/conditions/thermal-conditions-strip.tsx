/*
 * Edits the air conditions on both sides of the construction and the operation condition. The
 * component keeps no copy of the fields: each handler sends a partial input through patch, and the
 * new values come back as props. The one thing it remembers is a humidity that a change of the
 * operation condition left alone, which it hands to the next such change. Faults and hints are
 * worked out from the current input on each drawing.
 */
import { type EnvelopeInput, isHumidity, type OperationCondition } from '@marlox/thermal-core'
import { Field, NumberField, NumberInput, PanelHeading, Select, type SelectOption } from '@marlox/ui'
import { memo, useId, useRef } from 'react'
import {
  coldestMonth,
  type OutsideTemperatureSource,
  outsideConditionsFor,
  outsideTemperatureSource,
  withOperationCondition,
} from '../../model/outside-conditions.ts'
import { conditionFault } from '../../texts/field-faults.ts'
import { goToNextNumber } from '../go-to-next-number.ts'

const OPERATION_CONDITIONS: readonly SelectOption<OperationCondition>[] = [
  { value: 'A', label: 'А · сухие условия' },
  { value: 'B', label: 'Б · нормальные / влажные условия' },
]

interface ThermalConditionsStripProps {
  input: EnvelopeInput
  patch: (fields: Partial<EnvelopeInput>) => void
}

/** The air on both sides of the construction. */
export const ThermalConditionsStrip = memo(function ThermalConditionsStrip({
  input,
  patch,
}: ThermalConditionsStripProps) {
  // The humidity that the last change of the condition left alone.
  const ownHumidityPct = useRef<number>(undefined)

  // Changing the condition may also change the inside humidity, so both go out in one patch. If
  // the humidity is 47 and a change leaves it at 47, then 47 is remembered and given to
  // withOperationCondition next time; if that change sets another figure, the memory is cleared.
  function changeCondition(condition: OperationCondition) {
    const changed = withOperationCondition(input, condition, ownHumidityPct.current)
    // Compared with the input from before the patch; afterwards there would be nothing left to
    // tell the two apart.
    const isOwn = changed.insideHumidityPct === input.insideHumidityPct
    ownHumidityPct.current = isOwn ? input.insideHumidityPct : undefined
    patch(changed)
  }

  return (
    <section className="ui-panel thermal-conditions" aria-label="Условия расчёта" onKeyDown={goToNextNumber}>
      <PanelHeading step="01" title="Условия расчёта" note="Параметры воздуха и конструкции" />
      <NumberField
        label="Температура внутри"
        unit="°C"
        value={input.insideTemperatureC}
        fault={conditionFault(input, 'insideTemperatureC')}
        onChange={insideTemperatureC => patch({ insideTemperatureC })}
      />
      <NumberField
        label="Влажность внутри"
        unit="%"
        min={1}
        max={100}
        help="35–40% — рекомендуемая влажность внутри для зимнего периода при расчёте для частного дома."
        value={input.insideHumidityPct}
        fault={humidityFault(input.insideHumidityPct)}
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
        fault={humidityFault(input.outsideHumidityPct)}
        onChange={outsideHumidityPct => patch({ outsideHumidityPct })}
      />
      <Field label="Условия эксплуатации">
        <Select
          label="Условия эксплуатации"
          value={input.operationCondition}
          options={OPERATION_CONDITIONS}
          onChange={changeCondition}
        />
      </Field>
    </section>
  )
})

/**
 * The temperature can be typed or taken from the climate. The source shown in the list is derived
 * from the input, not stored here, so typing a temperature can change the selection too.
 */
function OutsideTemperature({ input, patch }: ThermalConditionsStripProps) {
  const source = outsideTemperatureSource(input)
  const fault = conditionFault(input, 'outsideTemperatureC')
  // Ties the fault text to the number input for screen readers; the input refers to it only while
  // there is a fault.
  const faultId = useId()
  // A source whose figure the climate lacks stays in the list but is disabled.
  const sources: SelectOption<OutsideTemperatureSource>[] = [
    {
      value: 'five-day',
      label: 'Холодная пятидневка',
      disabled: !Number.isFinite(input.climate.coldFiveDayC),
    },
    { value: 'cold-month', label: 'Самый холодный месяц', disabled: !coldestMonth(input.climate) },
  ]
  // Offered only while it is the current source, so that the list can show its own value. To get
  // there, the user types a temperature.
  if (source === 'manual') sources.push({ value: 'manual', label: 'Заданная температура' })
  return (
    <Field label="Температура снаружи" fault={fault} faultId={faultId}>
      <NumberInput
        label="Температура снаружи"
        step={0.1}
        value={input.outsideTemperatureC}
        invalid={fault !== undefined}
        aria-describedby={fault && faultId}
        onChange={outsideTemperatureC => patch({ outsideTemperatureC })}
      />
      <span className="ui-unit">°C</span>
      <Select
        label="Источник наружной температуры"
        value={source}
        options={sources}
        onChange={next => {
          // May come back empty, and then the input stays as it is.
          const conditions = outsideConditionsFor(input, next)
          if (conditions) patch(conditions)
        }}
      />
    </Field>
  )
}

function humidityFault(humidityPct: number): string | undefined {
  return isHumidity(humidityPct) ? undefined : 'Влажность — от 1 до 100 %.'
}

/**
 * Tells where the outside humidity comes from. With 84 in the climate and 80 in the input, the
 * note speaks of the current calculation; with 84 in both, it names the cold month and the origin
 * of the data.
 */
function humidityNote({ climate, outsideHumidityPct }: EnvelopeInput): string {
  const { coldMonthHumidityPct, manual, sourceKind } = climate
  // Has to come first: NaN differs from every number, so the next check would otherwise catch a
  // missing humidity.
  if (!Number.isFinite(coldMonthHumidityPct)) return 'задайте влажность для введённой температуры'
  if (coldMonthHumidityPct !== outsideHumidityPct) return 'относительная влажность текущего расчёта'
  // Manual data outranks the source kind, and a climate without a source kind counts as one from
  // the SP.
  const origin = manual ? ' · ручные данные' : sourceKind?.startsWith('era5') ? ' по ERA5-Land' : ' по СП'
  return `средняя влажность холодного месяца${origin}`
}
