import { isOwnClimate } from '@marlox/climate-selector'
import { CONSTRUCTION_KINDS } from '@marlox/thermal-core'
import { Button, Field, NameInput, oncePerPress, Select } from '@marlox/ui'
import { CONSTRUCTION_KIND_LABELS } from '../reference/construction-kinds.ts'
import type { InputProps } from '../wall-calculation.ts'
import styles from './conditions.module.css'
import { withClimate, withOtherClimate } from './manual-climate.ts'
import { WallClimateSearch } from './wall-climate-search.tsx'

const KIND_OPTIONS = CONSTRUCTION_KINDS.map(value => ({ value, label: CONSTRUCTION_KIND_LABELS[value] }))

export function SettingsRow({ input, setInput }: InputProps) {
  const manual = isOwnClimate(input.climate)
  return (
    <div className={styles.settings}>
      <Field label="Тип конструкции">
        <Select
          label="Тип конструкции"
          value={input.kind}
          options={KIND_OPTIONS}
          onChange={kind => setInput(previous => ({ ...previous, kind }))}
        />
      </Field>
      <Field label="Название расчёта">
        <NameInput
          label="Название расчёта"
          value={input.name}
          onChange={name => setInput(previous => ({ ...previous, name }))}
        />
      </Field>
      <Field label="Населённый пункт" className={styles.place}>
        {manual ? (
          <NameInput
            label="Населённый пункт"
            value={input.climate.locality}
            onChange={locality => setInput(previous => withClimate(previous, { locality }))}
          />
        ) : (
          <WallClimateSearch input={input} setInput={setInput} />
        )}
        <Button {...oncePerPress(() => setInput(withOtherClimate))}>
          {manual ? 'Выбрать из справочника' : 'Ввести вручную'}
        </Button>
      </Field>
    </div>
  )
}
