import { COMPONENT_KINDS, type InlineComponentKind } from '@marlox/ventilation-core'
import type { LucideIcon } from 'lucide-react'
import type { ComponentProps } from 'react'
import { ventilationDiscipline } from '../../discipline.ts'
import { useEditor } from '../../editor-context.ts'
import { toolIcons } from '../../tool-icons.ts'
import { useShortcutLabel } from '../studio-context.ts'
import styles from './tool-rail.module.css'

export const toolButtons = ventilationDiscipline.tools.map(({ id, label, shortcut, icon }) => ({
  id,
  label,
  shortcutAction: shortcut,
  icon: toolIcons[icon],
}))

export const componentKindOptions = Object.entries(COMPONENT_KINDS).map(([kind, { name }]) => ({
  value: kind as InlineComponentKind,
  label: kind === 'ahu' ? 'Вентустановка' : name,
}))

export function ToolButton({ id, label, shortcutAction, icon }: (typeof toolButtons)[number]) {
  const active = useEditor(state => state.tool === id)
  const setTool = useEditor(state => state.setTool)
  const shortcut = useShortcutLabel(shortcutAction)
  return (
    <RailButton
      icon={icon}
      label={label}
      shortcut={shortcut}
      aria-pressed={active}
      onClick={() => setTool(id)}
    />
  )
}

interface RailButtonProps extends ComponentProps<'button'> {
  icon: LucideIcon
  label: string
  shortcut?: string
}

export function RailButton({ icon: Icon, label, shortcut, ...button }: RailButtonProps) {
  return (
    <button type="button" className={styles.button} title={`${label} · ${shortcut}`} {...button}>
      <span>
        <Icon size={19} strokeWidth={1.7} aria-hidden />
        {shortcut && <kbd aria-hidden>{shortcut}</kbd>}
      </span>
      {label}
    </button>
  )
}
