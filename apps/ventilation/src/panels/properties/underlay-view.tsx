/*
 * Shows one underlay's size, opacity and lock state and writes each change to the editor store as
 * a partial update for its id. The store holds metres while the length fields work in millimetres,
 * so values are converted on the way in and on the way out. What the controls display comes from
 * the `underlay` prop.
 */
import { SwitchButtons } from '@marlox/ui'
import { type Underlay, wholeMm } from '@marlox/ventilation-core'
import { useEditorStore } from '../../editor-context.ts'
import { toolIcons } from '../../tool-icons.ts'
import { useFieldVisit } from '../controls/field-visit.ts'
import { LengthProperty } from '../controls/number-property.tsx'
import styles from '../controls/panel.module.css'
import { FieldRow, PanelNotice } from '../controls/panel-parts.tsx'
import { PropertyField } from '../controls/property-field.tsx'
import { ObjectPanel } from './object-panel.tsx'

/**
 * The values are real booleans, so the chosen one goes into the update as it is.
 */
const LOCK = [
  { value: true, label: 'Заблокирована' },
  { value: false, label: 'Редактируется' },
]

export function UnderlayView({ underlay }: { underlay: Underlay }) {
  // `getState` takes the actions without subscribing to the state behind them.
  const { updateUnderlay, removeUnderlay } = useEditorStore().getState()
  const { id } = underlay
  const fading = useFieldVisit()
  return (
    <ObjectPanel caption="ПОДЛОЖКА" title={underlay.name} onDelete={() => removeUnderlay(id)}>
      <PanelNotice icon={toolIcons.measure}>
        Для калибровки нажмите ПКМ на подложке и выберите «Задать масштаб», укажите две точки, затем введите
        известное расстояние.
      </PanelNotice>
      <FieldRow>
        <LengthProperty
          label="Ширина"
          value={wholeMm(underlay.widthM)}
          onChange={mm => updateUnderlay(id, { widthM: mm / 1000 })}
        />
        <LengthProperty
          label="Высота"
          value={wholeMm(underlay.heightM)}
          onChange={mm => updateUnderlay(id, { heightM: mm / 1000 })}
        />
      </FieldRow>
      <PropertyField label="Прозрачность">
        <input
          type="range"
          className={styles.slider}
          min={0.05}
          max={1}
          step={0.05}
          value={underlay.opacity}
          onChange={event => {
            // Read before the callback is made, so that the update holds a number and not the
            // event. The slider gives 0.05 to 1, so it cannot fade a plan out completely.
            const opacity = event.target.valueAsNumber
            fading.edit(() => updateUnderlay(id, { opacity }))
          }}
          onBlur={fading.leave}
        />
      </PropertyField>
      <SwitchButtons
        label="Блокировка"
        options={LOCK}
        value={underlay.locked}
        onChange={locked => updateUnderlay(id, { locked })}
      />
    </ObjectPanel>
  )
}
