/*
 * Builds the strip of tool buttons from the shared toolButtons list and slips in two extras by
 * tool id: the building geometry switch after 'move' and the picker of component kinds after
 * 'component'. Editor and screen state come in through hooks, while clicks write to the screen
 * store or call the studio, so the components here hold no state of their own. If either id
 * changed in that list, its extra would vanish without an error.
 */
import { IconButton, Select } from '@marlox/ui'
import { Keyboard, Layers, Redo2, Undo2 } from 'lucide-react'
import { Fragment } from 'react'
import { useEditor } from '../../editor-context.ts'
import { toolIcons } from '../../tool-icons.ts'
import { useScreen, useShortcutLabel, useStudio } from '../studio-context.ts'
import { componentKindOptions, RailButton, ToolButton, toolButtons } from './tool-buttons.tsx'
import styles from './tool-rail.module.css'

export function ToolRail() {
  const studio = useStudio()
  // The click handler flips the value seen at the last render, so aria-expanded and the next click
  // start from the same flag.
  const pickerOpen = useScreen(state => state.buildingPickerOpen)
  const underlayKey = useShortcutLabel('underlay')
  return (
    <nav className={styles.rail} aria-label="Инструменты">
      {toolButtons.map(tool => (
        <Fragment key={tool.id}>
          <ToolButton {...tool} />
          {tool.id === 'move' && (
            <RailButton
              icon={toolIcons.wall}
              label="Геометрия здания"
              title="Геометрия здания"
              aria-expanded={pickerOpen}
              onClick={() => studio.screen.setState({ buildingPickerOpen: !pickerOpen })}
            />
          )}
          {tool.id === 'component' && <ComponentPicker />}
        </Fragment>
      ))}
      <hr />
      <RailButton
        icon={Layers}
        label="Подложка"
        shortcut={underlayKey}
        onClick={() => studio.chooseUnderlay()}
      />
      <div className={styles.spacer} />
      <RailButton
        icon={Keyboard}
        label="Клавиши"
        title="Назначение клавиш"
        onClick={() => studio.screen.setState({ shortcutsDialog: {} })}
      />
      <HistoryButtons />
    </nav>
  )
}

/**
 * Stays mounted beside its tool button and renders nothing until the component tool is active.
 */
function ComponentPicker() {
  const shown = useEditor(state => state.tool === 'component')
  const kind = useEditor(state => state.activeComponentKind)
  const setComponentKind = useEditor(state => state.setComponentKind)
  // This return must stay below the hooks: React needs the same hooks in the same order at each
  // render.
  if (!shown) return null
  return (
    <div className={styles.pickerPlace}>
      <div className={styles.picker}>
        <small>Врезной элемент</small>
        <Select
          label="Тип врезного элемента"
          value={kind}
          options={componentKindOptions}
          onChange={setComponentKind}
        />
      </div>
    </div>
  )
}

function HistoryButtons() {
  const studio = useStudio()
  // A running move enables both buttons even with empty stacks: with no history and moveActive
  // true, undo is on, and travelling back then cancels the move.
  const canUndo = useEditor(state => state.history.length > 0 || state.moveActive)
  const canRedo = useEditor(state => state.future.length > 0 || state.moveActive)
  return (
    <div className={styles.history}>
      <IconButton
        label="Отменить"
        tooltip="Отменить · Ctrl+Z"
        disabled={!canUndo}
        onClick={() => studio.travelInHistory('undo')}
      >
        <Undo2 size={16} aria-hidden />
      </IconButton>
      <IconButton
        label="Повторить"
        tooltip="Повторить · Ctrl+Y"
        disabled={!canRedo}
        onClick={() => studio.travelInHistory('redo')}
      >
        <Redo2 size={16} aria-hidden />
      </IconButton>
    </div>
  )
}
