import { Button, Disclosure, SwitchButtons } from '@marlox/ui'
import { activeScenario, type CalculationScenario, isNonNegative, isPositive } from '@marlox/ventilation-core'
import { Calculator, Play } from 'lucide-react'
import { useState } from 'react'
import { useEditor, useEditorStore } from '../../editor-context.ts'
import { NumberProperty } from '../controls/number-property.tsx'
import { FieldRow, type Notifying, Panel, PanelNotice, PanelTitle } from '../controls/panel-parts.tsx'
import { ChoiceField } from '../controls/property-field.tsx'
import { runCalculation } from './run-calculation.ts'

const MODES = [
  { value: 'sizing', label: 'Подбор' },
  { value: 'verification', label: 'Поверка' },
] as const
const PROFILES = [
  { value: 'pressure', label: 'Снижение давления' },
  { value: 'material', label: 'Экономия материала' },
  { value: 'custom', label: 'Пользовательский' },
] as const
const SECTION_MODES = [
  { value: 'standard', label: 'Стандартный ряд' },
  { value: 'continuous', label: 'Непрерывный оптимум' },
] as const
const FAN_CRITERIA = [
  { value: 'power', label: 'Минимум мощности' },
  { value: 'price', label: 'Минимум цены' },
  { value: 'best-efficiency', label: 'Оптимальная рабочая зона' },
] as const

export function CalculationPanel({ notify }: Notifying) {
  const editor = useEditorStore()
  const scenario = useEditor(state => activeScenario(state.project))
  const [busy, setBusy] = useState(false)

  async function run() {
    setBusy(true)
    await runCalculation(editor).catch(() => notify('Не удалось выполнить расчёт'))
    setBusy(false)
  }

  return (
    <Panel>
      <PanelTitle icon={Calculator} title="Сценарий расчёта" note="Рабочий режим" />
      <ScenarioFields scenario={scenario} />
      <PanelNotice warning>
        Каталог вентиляторов демонстрационный. Рабочие кривые производителя ещё не подключены.
      </PanelNotice>
      <Disclosure title="Настройки проекта">
        <SettingsFields />
      </Disclosure>
      <Button variant="primary" disabled={busy} onClick={run}>
        <Play size={15} aria-hidden />
        {busy ? 'Выполняем расчёт…' : 'Рассчитать и подобрать'}
      </Button>
    </Panel>
  )
}

function ScenarioFields({ scenario }: { scenario: CalculationScenario }) {
  const update = useEditor(state => state.updateScenario)
  return (
    <>
      <SwitchButtons
        label="Режим расчёта"
        options={MODES}
        value={scenario.mode}
        onChange={mode => update({ mode })}
      />
      <ChoiceField
        label="Профиль"
        options={PROFILES}
        value={scenario.profile}
        onChange={profile => update({ profile })}
      />
      <ChoiceField
        label="Ряд сечений"
        options={SECTION_MODES}
        value={scenario.sectionMode}
        onChange={sectionMode => update({ sectionMode })}
      />
      <FieldRow>
        <NumberProperty
          label="Максимальная скорость"
          unit="м/с"
          min={0.5}
          step={0.5}
          accepts={isPositive}
          value={scenario.maxVelocityMs}
          onChange={maxVelocityMs => update({ maxVelocityMs })}
        />
        <NumberProperty
          label="Макс. удельные потери"
          unit="Па/м"
          min={0}
          step={0.1}
          accepts={isNonNegative}
          value={scenario.maxFrictionPaM}
          onChange={maxFrictionPaM => update({ maxFrictionPaM })}
        />
      </FieldRow>
      <ChoiceField
        label="Критерий вентилятора"
        options={FAN_CRITERIA}
        value={scenario.fanCriterion}
        onChange={fanCriterion => update({ fanCriterion })}
      />
    </>
  )
}

function SettingsFields() {
  const settings = useEditor(state => state.project.settings)
  const update = useEditor(state => state.updateSettings)
  return (
    <FieldRow>
      <NumberProperty
        label="Порог микроугла"
        unit="°"
        min={0}
        max={30}
        value={settings.microAngleDeg}
        onChange={microAngleDeg => update({ microAngleDeg })}
      />
      <NumberProperty
        label="Монтажный зазор"
        unit="мм"
        min={0}
        value={settings.mountingClearanceMm}
        onChange={mountingClearanceMm => update({ mountingClearanceMm })}
      />
    </FieldRow>
  )
}
