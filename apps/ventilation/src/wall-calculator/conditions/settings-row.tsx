import { CONSTRUCTION_KINDS, type ConstructionKind } from '@marlox/thermal-core'
import { Button, Field, oncePerPress, Select, TextInput } from '@marlox/ui'
import type { InputProps } from '../wall-calculation.ts'
import styles from './conditions.module.css'
import { withClimate, withManualClimate } from './manual-climate.ts'
import { WallClimateSearch } from './wall-climate-search.tsx'

const constructionKindLabels: Readonly<Record<ConstructionKind, string>> = {
  wall: 'Наружная стена',
  roof: 'Утеплённая кровля',
  'attic-floor': 'Чердачное перекрытие',
  'floor-over-passage': 'Перекрытие над проездом',
  'floor-over-ventilated-basement': 'Над холодным проветриваемым подвалом',
  'floor-over-unheated-basement-openings': 'Над неотапливаемым подвалом с проёмами',
  'floor-over-unheated-basement-closed': 'Над неотапливаемым подвалом без проёмов',
}

const KIND_OPTIONS = CONSTRUCTION_KINDS.map(value => ({ value, label: constructionKindLabels[value] }))

interface SettingsRowProps extends InputProps {
  manual: boolean
  onManual: (manual: boolean) => void
}

export function SettingsRow({ input, setInput, manual, onManual }: SettingsRowProps) {
  function switchClimate() {
    setInput(manual ? previous => withClimate(previous, { manual: false }) : withManualClimate)
    onManual(!manual)
  }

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
        <TextInput
          label="Название расчёта"
          value={input.name}
          onChange={name => setInput(previous => ({ ...previous, name }))}
        />
      </Field>
      <Field label="Населённый пункт" className={styles.place}>
        {manual ? (
          <TextInput
            label="Населённый пункт"
            value={input.climate.locality}
            onChange={locality => setInput(previous => withClimate(previous, { locality }))}
          />
        ) : (
          <WallClimateSearch input={input} setInput={setInput} />
        )}
        <Button {...oncePerPress(switchClimate)}>
          {manual ? 'Выбрать из справочника' : 'Ввести вручную'}
        </Button>
      </Field>
    </div>
  )
}
