/*
 * Draws the pipe and spacing lists, each with a box that leaves the value to the automatic
 * selection. A list is locked only when the mode is automatic and its own box is ticked. The
 * chosen values go out through `change`, the boxes through `onAuto`.
 */
import { Checkbox, Field, Select } from '@marlox/ui'
import { type AutoFlags, PIPE_SPACINGS } from '@marlox/underfloor-core'
import type { UnderfloorSettings } from '../state/underfloor-settings.ts'
import type { FreedParameter } from './boxes-to-tick.ts'
import styles from './contour-controls.module.css'
import { numberOptions, pipeOfValue, pipeOptions, pipeValue } from './loop-options.ts'

interface PipeFieldsProps {
  settings: UnderfloorSettings
  /**
   * Kept apart from the settings, and without effect on these lists in manual mode.
   */
  auto: AutoFlags
  change: (patch: Partial<UnderfloorSettings>) => void
  /**
   * Takes the complete flags, not a patch, so the caller replaces the old ones.
   */
  onAuto: (auto: AutoFlags) => void
  /** The boxes that are pointed out. */
  toTick: FreedParameter[]
}

/** The pipe and its spacing; in automatic mode either can be left to the selection. */
export function PipeFields({ settings, auto, change, onAuto, toTick }: PipeFieldsProps) {
  const isAutomatic = settings.automaticCalculation === true
  // Gives `false` in manual mode, which React renders as nothing. The other flag is copied along,
  // so ticking one box leaves the other as it was.
  const freeingBox = (flag: FreedParameter, subject: string) =>
    isAutomatic && (
      <Checkbox
        aria-label={`Автоматический подбор: ${subject}`}
        className={toTick.includes(flag) ? styles.toTick : undefined}
        checked={auto[flag]}
        onChange={isFree => onAuto({ ...auto, [flag]: isFree })}
      >
        Автоматический подбор
      </Checkbox>
    )
  // The pipe list works with text such as "16x2", which `pipeOfValue` splits back into diameter 16
  // and wall 2, so both change in one patch.
  return (
    <>
      <div className={styles.wide}>
        <Field label="Труба">
          <Select
            label="Труба"
            value={pipeValue(settings)}
            options={pipeOptions(settings)}
            disabled={isAutomatic && auto.pipe}
            onChange={value => change(pipeOfValue(value))}
          />
        </Field>
        {freeingBox('pipe', 'труба')}
      </div>
      <div className={styles.wide}>
        <Field label="Основной шаг">
          <Select
            label="Основной шаг тёплого пола"
            value={settings.spacingMm}
            options={numberOptions(PIPE_SPACINGS, settings.spacingMm, 'мм')}
            disabled={isAutomatic && auto.spacing}
            onChange={spacingMm => change({ spacingMm })}
          />
        </Field>
        {freeingBox('spacing', 'основной шаг')}
      </div>
    </>
  )
}
