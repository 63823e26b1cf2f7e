/*
 * Lays out the header: project menu, choice of the active system, project name with its save
 * state, and the buttons of the side panel. The parts share no props; each reads what it needs
 * from the editor store or the screen store. Project changes go through editor actions, while the
 * open panel is a single name in the screen store, so opening one panel replaces another.
 */
import { Button, IconButton, NameInput, Select } from '@marlox/ui'
import { Calculator, ChartNoAxesColumn, Network, PanelRightClose, PanelRightOpen } from 'lucide-react'
import { useEditor } from '../../editor-context.ts'
import type { SidePanelName } from '../studio.ts'
import { useScreen, useStudio } from '../studio-context.ts'
import { ProjectMenu } from './project-menu.tsx'
import styles from './top-bar.module.css'

/**
 * Looked up by the state that ProjectTitle works out, so a new save state needs a text here. The
 * key 'opened' comes from the screen's freshFromFile flag, not from the editor.
 */
const SAVE_TEXTS = {
  saved: 'Сохранено локально',
  saving: 'Сохраняем…',
  unsaved: 'Черновик не сохранён',
  opened: 'Открыт из файла',
}

export function TopBar() {
  return (
    <header className={styles.bar}>
      <ProjectMenu />
      <SystemSwitcher />
      <ProjectTitle />
      <PanelButtons />
    </header>
  )
}

function SystemSwitcher() {
  const studio = useStudio()
  // Only an explicit false in objectsVisible marks a system as hidden in the list; a system
  // without the field keeps its plain name.
  const systems = useEditor(state => state.project.systems)
  const activeSystemId = useEditor(state => state.project.activeSystemId)
  return (
    <div className={styles.systems}>
      <Select
        label="Активная сеть"
        title="Активная сеть"
        value={activeSystemId}
        options={systems.map(({ id, name, objectsVisible }) => ({
          value: id,
          label: objectsVisible === false ? `${name} · скрыта` : name,
        }))}
        onChange={studio.editor.getState().setActiveSystem}
      />
      <IconButton label="Управление сетями" onClick={() => studio.showTab('systems')}>
        <Network size={16} aria-hidden />
      </IconButton>
    </div>
  )
}

function ProjectTitle() {
  const name = useEditor(state => state.project.name)
  const freshFromFile = useScreen(state => state.freshFromFile)
  // The file flag outranks the editor's state: a project just opened with the state 'saved' reads
  // as 'opened', since the local draft does not hold it yet.
  const saveState = useEditor(state => (freshFromFile ? 'opened' : state.saveState))
  const renameProject = useEditor(state => state.renameProject)
  return (
    <div className={styles.title}>
      <NameInput label="Название проекта" value={name} onChange={renameProject} />
      <span
        className={styles.saveState}
        data-state={saveState}
        title={freshFromFile ? 'Проект заменит локальный черновик при первом изменении' : undefined}
      >
        {SAVE_TEXTS[saveState]}
      </span>
    </div>
  )
}

function PanelButtons() {
  const { screen } = useStudio()
  const sidePanel = useScreen(state => state.sidePanel)
  // Only adds a style to the results button, which can be pressed without a result too.
  const hasResult = useEditor(state => state.project.result !== undefined)
  // Gives a button its pressed state and its click. With 'results' open, the results button sets
  // 'closed', while the calculation button sets 'calculation' directly.
  const toggleOf = (panel: SidePanelName) => ({
    'aria-pressed': sidePanel === panel,
    onClick: () => screen.setState({ sidePanel: sidePanel === panel ? 'closed' : panel }),
  })
  // Follows the properties panel alone: while 'results' is open the icon still offers to open, as
  // a click would switch to the properties.
  const PanelIcon = sidePanel === 'properties' ? PanelRightClose : PanelRightOpen
  return (
    <div className={styles.panels}>
      <Button {...toggleOf('calculation')}>
        <Calculator size={16} aria-hidden />
        Расчёт
      </Button>
      <Button {...toggleOf('results')} className={hasResult ? styles.hasResult : undefined}>
        <ChartNoAxesColumn size={16} aria-hidden />
        Результат
      </Button>
      <Button
        {...toggleOf('properties')}
        className={styles.properties}
        title="Свойства, уровни, сети и сцены"
        aria-label="Открыть панель свойств, уровней, сетей и сцен"
      >
        <PanelIcon size={16} aria-hidden />
      </Button>
    </div>
  )
}
