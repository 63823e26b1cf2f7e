/*
 * Draws the input side of the contour: the mode tabs, required power, allowed ripple, area, laying
 * pattern, pipe and water. It keeps no state of its own. Values come from `state` and the two text
 * inputs, and edits go back as patches, through `apply` for the whole state and `change` for the
 * settings within it. In automatic mode two more fields appear and the water fields are locked,
 * since supply and drop are then found by the selection.
 */
import { Field, formatUpTo, Select, Tabs, TextInput } from '@marlox/ui'
import { type LayingPattern, type RippleLimit, TEMPERATURE_DROPS } from '@marlox/underfloor-core'
import type { ReactNode } from 'react'
import { NumberField } from '../number-field/number-field.tsx'
import {
  changeSupplyTemperature,
  changeTemperatureDrop,
  temperatureDrop,
  type UnderfloorSettings,
} from '../state/underfloor-settings.ts'
import type { UnderfloorState } from '../state/underfloor-state.ts'
import type { FreedParameter } from './boxes-to-tick.ts'
import styles from './contour-controls.module.css'
import { numberOptions } from './loop-options.ts'
import { PipeFields } from './pipe-fields.tsx'
import type { PositiveText } from './use-positive-text.ts'

interface ContourControlsProps {
  state: UnderfloorState
  /**
   * The required power in W/m²; its input is shown in automatic mode only.
   */
  load: PositiveText
  area: PositiveText
  /**
   * Patches the outer state: the ripple limit, the laying pattern and the automatic flags.
   */
  apply: (patch: Partial<UnderfloorState>) => void
  /**
   * Patches the settings only: the mode, pipe, spacing and water temperatures.
   */
  change: (patch: Partial<UnderfloorSettings>) => void
  /**
   * Shows the user a text, such as the reason why a typed value was refused.
   */
  notify: (text: string) => void
  /**
   * Handed on to `PipeFields`, which highlights these boxes.
   */
  toTick: FreedParameter[]
  /** The last line. */
  status: ReactNode
}

/**
 * The ids are what `onSelect` receives; one other than `automatic` means manual.
 */
const MODES = [
  { id: 'automatic', title: 'Автоматический подбор' },
  { id: 'manual', title: 'Ручной подбор' },
]

/**
 * The values go into the state as they are, so a limit is either a number of degrees or the word
 * `unlimited`. The chosen label is also given as the title of the select.
 */
const RIPPLE_LIMITS: { value: RippleLimit; label: string }[] = [
  { value: 2, label: 'До 2 °C — повышенная комфортность' },
  { value: 4, label: 'До 4 °C — стандартная комфортность' },
  { value: 'unlimited', label: 'Без ограничения — технические помещения' },
]

const LAYING_PATTERNS: { value: LayingPattern; label: string }[] = [
  { value: 'spiral', label: 'Улитка' },
  { value: 'serpentine', label: 'Змейка' },
]

/** The heating contour: what it must give, how it is laid, and its pipe and water. */
export function ContourControls({
  state,
  load,
  area,
  apply,
  change,
  notify,
  toTick,
  status,
}: ContourControlsProps) {
  const { settings, auto, layout, maxRippleC } = state
  // Compared with `true`, so settings without the flag count as manual.
  const isAutomatic = settings.automaticCalculation === true
  // Both tabs share one set of fields, so switching the mode changes only that flag and leaves the
  // entered values alone. The status line takes no room when there is none.
  return (
    <Tabs
      label="Режим подбора"
      items={MODES}
      selected={isAutomatic ? 'automatic' : 'manual'}
      onSelect={mode => change({ automaticCalculation: mode === 'automatic' })}
      className={styles.modes}
    >
      <div className={styles.fields}>
        {isAutomatic && (
          <>
            <Field label="Требуемая мощность P" unit="Вт/м²">
              <TextInput numeric label="Требуемая мощность пола" {...load.input} />
            </Field>
            <Field label="Допустимая температурная гребёнка">
              <Select
                label="Допустимая температурная гребёнка"
                title={RIPPLE_LIMITS.find(limit => limit.value === maxRippleC)?.label}
                value={maxRippleC}
                options={RIPPLE_LIMITS}
                onChange={maxRippleC => apply({ maxRippleC })}
              />
            </Field>
          </>
        )}
        <Field label="Площадь контура тёплого пола" unit="м²">
          <TextInput numeric label="Площадь контура тёплого пола" {...area.input} />
        </Field>
        <Field label="Метод укладки">
          <Select
            label="Метод укладки"
            value={layout}
            options={LAYING_PATTERNS}
            onChange={layout => apply({ layout })}
          />
        </Field>
        <PipeFields
          settings={settings}
          auto={auto}
          change={change}
          onAuto={auto => apply({ auto })}
          toTick={toTick}
        />
        <WaterFields settings={settings} change={change} notify={notify} />
        {isAutomatic && (
          <small className={styles.wide}>
            Подача и ΔT подбираются автоматически. Труба и шаг — если отмечены.
          </small>
        )}
        {status && <div className={styles.wide}>{status}</div>}
      </div>
    </Tabs>
  )
}

/**
 * Takes the settings alone, as the water fields need nothing else of the state.
 */
type WaterFieldsProps = Pick<ContourControlsProps, 'change' | 'notify'> & { settings: UnderfloorSettings }

/**
 * Edits the water by supply and drop. The return temperature is shown below them but has no input
 * of its own.
 */
function WaterFields({ settings, change, notify }: WaterFieldsProps) {
  // Worked out from the settings, so it may be a drop that is not on offer. `numberOptions` then
  // puts it first: with 5 and 10 offered, a drop of 7 gives the list 7, 5, 10.
  const dropC = temperatureDrop(settings)

  function changeSupply(supplyC: number) {
    // Gives a patch, or nothing for a supply that cannot be used; the settings then stay as they
    // were and the user is told.
    const next = changeSupplyTemperature(settings, supplyC)
    if (next) change(next)
    else notify('Введите конечную температуру подачи')
  }

  function changeDrop(nextDropC: number) {
    // Without a patch the settings stay as they were, and no notice is given.
    const next = changeTemperatureDrop(settings, nextDropC)
    if (next) change(next)
  }

  return (
    <>
      <NumberField
        label="Подача"
        title="Температура подачи"
        unit="°C"
        value={settings.supplyC}
        disabled={settings.automaticCalculation}
        apply={changeSupply}
        notify={notify}
      />
      <Field label="ΔT">
        <Select
          label="Перепад температур ΔT"
          value={dropC}
          options={numberOptions(TEMPERATURE_DROPS, dropC, '°C')}
          disabled={settings.automaticCalculation}
          onChange={changeDrop}
        />
      </Field>
      <small className={styles.wide}>
        Обратка: <b>{formatUpTo(settings.returnC, 2)} °C</b>
      </small>
    </>
  )
}
