/*
 * Edits a thermal resistance either as typed text or through a list of ready values. Both ways end
 * in the same `store`. A refusal by the parser has the shape of an ActionResult, so CommitInput
 * can hold it back until the field is left, just like one from the store; a refused preset is
 * reported at once.
 */
import { formatFixed, numberFieldText, parseNumberField, Select } from '@marlox/ui'
import type { ActionResult } from '@marlox/ventilation-core'
import { CommitInput } from './commit-input.tsx'
import styles from './panel.module.css'
import type { Notifying } from './panel-parts.tsx'
import { PropertyField } from './property-field.tsx'
import { reportRefusal } from './report-refusal.ts'

interface ResistancePreset {
  label: string
  /** m²·K/W */
  value: number
}

/**
 * Values within one list must differ, because the editor finds the current preset by its value and
 * would show the first of two equal ones.
 */
export const windowResistancePresets: ResistancePreset[] = [
  { label: 'Однокамерный стеклопакет', value: 0.35 },
  { label: 'Двухкамерный стеклопакет', value: 0.55 },
  { label: 'Энергоэффективное окно', value: 0.75 },
]

export const doorResistancePresets: ResistancePreset[] = [
  { label: 'Стальная дверь', value: 0.35 },
  { label: 'Утеплённая дверь', value: 0.65 },
  { label: 'Дверь с терморазрывом', value: 1 },
]

/** A blank text clears the resistance. */
function parseResistanceText(text: string): { ok: true; value?: number } | { ok: false; message: string } {
  // Comes before the number check, which would refuse a blank text; this way `store` is called
  // with undefined.
  if (text.trim() === '') return { ok: true }
  const value = parseNumberField(text)
  // NaN fails this comparison too, so it gets the same message as 0 or a negative number.
  return value > 0 ? { ok: true, value } : { ok: false, message: 'R указывается положительным числом' }
}

interface ThermalResistanceEditorProps extends Notifying {
  value: number | undefined
  templates: ResistancePreset[]
  store: (value: number | undefined) => ActionResult
}

/**
 * The select follows the value, however it was entered: among the window presets 0.55 shows the
 * second one, while 0.6 matches none and shows the heading option. Choosing that option stores
 * nothing.
 */
export function ThermalResistanceEditor({ value, templates, store, notify }: ThermalResistanceEditorProps) {
  function storeText(text: string): ActionResult {
    const parsed = parseResistanceText(text)
    return parsed.ok ? store(parsed.value) : parsed
  }

  return (
    <div className={styles.resistance}>
      <PropertyField label="R" unit="м²·К/Вт">
        <CommitInput
          label="R"
          numeric
          placeholder="Не задано"
          value={numberFieldText(value)}
          store={storeText}
          onRefused={notify}
        />
      </PropertyField>
      <Select<number | ''>
        label="Готовый вариант R"
        value={templates.find(preset => preset.value === value)?.value ?? ''}
        options={[
          { value: '', label: 'Готовый вариант R' },
          ...templates.map(preset => ({
            ...preset,
            label: `${preset.label} · R ${formatFixed(preset.value)}`,
          })),
        ]}
        onChange={chosen => chosen !== '' && reportRefusal(store(chosen), notify)}
      />
    </div>
  )
}
