import { classNames, Select, Tabs } from '@marlox/ui'
import { useEditor } from '../../editor-context.ts'
import { CalculationPanel } from '../../panels/calculation/calculation-panel.tsx'
import { NetworkResultsPanel } from '../../panels/calculation/network-results-panel.tsx'
import { PanelPlaceholder } from '../../panels/controls/placeholders.tsx'
import { PropertyField } from '../../panels/controls/property-field.tsx'
import { LevelsPanel } from '../../panels/lists/levels-panel.tsx'
import { SystemsPanel } from '../../panels/lists/systems-panel.tsx'
import { TERMINAL_KINDS } from '../../panels/properties/network-views.tsx'
import { PropertiesPanel } from '../../panels/properties/properties-panel.tsx'
import type { PropertiesTab } from '../studio.ts'
import { useScreen, useStudio } from '../studio-context.ts'
import styles from './side-panel.module.css'

const TABS: { id: PropertiesTab; title: string }[] = [
  { id: 'properties', title: 'Свойства' },
  { id: 'layers', title: 'Уровни' },
  { id: 'systems', title: 'Сети' },
  { id: 'scenes', title: 'Сцены' },
]

export function SidePanel() {
  const { notify, inspect } = useStudio()
  const panel = useScreen(state => state.sidePanel)
  if (panel === 'closed') return null
  return (
    <aside key={panel} className={classNames('surface-panel', styles.panel)} aria-label="Боковая панель">
      {panel === 'properties' && <PropertiesTabs />}
      {panel === 'calculation' && <CalculationPanel notify={notify} />}
      {panel === 'results' && <NetworkResultsPanel notify={notify} onInspect={inspect} />}
    </aside>
  )
}

function PropertiesTabs() {
  const studio = useStudio()
  const tab = useScreen(state => state.propertiesTab)
  const { notify, deleteSelected } = studio
  return (
    <Tabs label="Разделы панели" items={TABS} selected={tab} onSelect={id => studio.showTab(id)}>
      {tab === 'properties' && (
        <>
          <TerminalKindStrip />
          <PropertiesPanel
            notify={notify}
            onDeleteSelected={deleteSelected}
            onOpenWallCalculator={studio.openWallCalculator}
          />
        </>
      )}
      {tab === 'layers' && <LevelsPanel notify={notify} />}
      {tab === 'systems' && <SystemsPanel notify={notify} />}
      {tab === 'scenes' && (
        <PanelPlaceholder
          title="Сцены пока не добавлены"
          description="Здесь появятся сохранённые виды, камеры и представления модели."
        />
      )}
    </Tabs>
  )
}

/** What the point tool places. */
function TerminalKindStrip() {
  const shown = useEditor(state => state.tool === 'point')
  const kind = useEditor(state => (state.activeTerminalKind === 'exhaust' ? 'exhaust' : 'supply'))
  const setTerminalKind = useEditor(state => state.setTerminalKind)
  if (!shown) return null
  return (
    <div className={styles.strip}>
      <PropertyField label="Тип точки">
        <Select label="Тип точки" value={kind} options={TERMINAL_KINDS} onChange={setTerminalKind} />
      </PropertyField>
    </div>
  )
}
