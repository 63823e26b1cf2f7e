import { Button } from '@marlox/ui'
import type { OpeningKind } from '@marlox/ventilation-core'
import { AppWindow, DoorOpen, House, type LucideIcon, RectangleHorizontal } from 'lucide-react'
import type { ComponentProps } from 'react'
import { useEditor } from '../../editor-context.ts'
import { toolIcons } from '../../tool-icons.ts'
import { missingWalls } from '../studio.ts'
import { useScreen, useShortcutLabel, useStudio } from '../studio-context.ts'
import styles from './building-picker.module.css'

const COMING_LATER = 'Построение появится позже'

export function BuildingPicker() {
  const studio = useStudio()
  const open = useScreen(state => state.buildingPickerOpen)
  const missing = useEditor(state => missingWalls(state.project))
  if (!open) return null

  const opening = (tool: OpeningKind, title: string) => ({
    tool,
    title: missing ?? title,
    disabled: missing !== undefined,
    onClick: () => studio.editor.getState().setTool(tool),
  })
  const comingLater = {
    title: missing ?? COMING_LATER,
    disabled: missing !== undefined,
    onClick: () => studio.notify(COMING_LATER),
  }
  return (
    <section className={styles.picker} aria-label="Геометрия здания">
      <small>Геометрия здания</small>
      <BuildingTool icon={toolIcons.wall} label="Стена" tool="wall" onClick={() => studio.startWalls()} />
      <BuildingTool icon={AppWindow} label="Окно" {...opening('window', 'Разместить окно на стене')} />
      <BuildingTool icon={DoorOpen} label="Проём" {...opening('opening', 'Разместить проём в стене')} />
      <Button {...comingLater}>
        <RectangleHorizontal size={16} aria-hidden />
        Перекрытие
      </Button>
      <Button {...comingLater}>
        <House size={16} aria-hidden />
        Крыша
      </Button>
    </section>
  )
}

interface BuildingToolProps extends ComponentProps<'button'> {
  icon: LucideIcon
  label: string
  tool: 'wall' | OpeningKind
}

function BuildingTool({ icon: Icon, label, tool, ...button }: BuildingToolProps) {
  const active = useEditor(state => state.tool === tool)
  const shortcut = useShortcutLabel(tool)
  return (
    <Button aria-label={label} aria-pressed={active} {...button}>
      <Icon size={16} aria-hidden />
      {label}
      <kbd>{shortcut}</kbd>
    </Button>
  )
}
