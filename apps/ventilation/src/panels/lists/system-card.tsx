/*
 * Shows one system as a list item in which its visibility, colour and name can be changed. All
 * three go through updateSystem: a refused name waits in CommitInput until the field is left, the
 * other two refusals are reported at once. Dragging and deleting are left to the parent, which
 * supplies the handle and is told when the delete button is pressed.
 */
import { type AirSystem, isDefaultSystem, systemPalette } from '@marlox/ventilation-core'
import { Check, Eye, EyeOff, Trash2 } from 'lucide-react'
import { type KeyboardEvent, type ReactNode, useId, useRef } from 'react'
import { useEditor } from '../../editor-context.ts'
import { CommitInput } from '../controls/commit-input.tsx'
import { IconControl } from '../controls/icon-control.tsx'
import type { Notifying } from '../controls/panel-parts.tsx'
import { reportRefusal } from '../controls/report-refusal.ts'
import styles from './lists.module.css'

interface SystemCardProps extends Notifying {
  system: AirSystem
  dragged: boolean
  /** What the card is dragged by. */
  handle: ReactNode
  onDelete: () => void
}

export function SystemCard({ system, dragged, handle, onDelete, notify }: SystemCardProps) {
  const { id } = system
  // Also disables the eye button, so the active system can't be hidden from its card.
  const active = useEditor(state => state.project.activeSystemId === id)
  const updateSystem = useEditor(state => state.updateSystem)
  // The default system has a fixed name and gets neither handle nor delete button; its colour can
  // still be changed.
  const base = isDefaultSystem(id)
  // Only an explicit false hides a system, so one without the flag counts as shown.
  const shown = system.objectsVisible !== false

  return (
    <li className={styles.system} data-active={active} data-base={base} data-dragged={dragged}>
      <IconControl
        label={active ? 'Активная сеть всегда показана' : shown ? 'Скрыть сеть' : 'Показать сеть'}
        pressed={shown}
        disabled={active}
        onClick={() => reportRefusal(updateSystem(id, { objectsVisible: !shown }), notify)}
      >
        {shown ? <Eye size={15} aria-hidden /> : <EyeOff size={15} aria-hidden />}
      </IconControl>
      <ColorChoice system={system} onChange={color => reportRefusal(updateSystem(id, { color }), notify)} />
      <CommitInput
        label="Название сети"
        disabled={base}
        value={system.name}
        store={name => updateSystem(id, { name })}
        onRefused={notify}
      />
      {!base && (
        <>
          {handle}
          <IconControl label="Удалить сеть" destructive onClick={onDelete}>
            <Trash2 size={13} aria-hidden />
          </IconControl>
        </>
      )}
    </li>
  )
}

/**
 * The browser opens and closes the palette itself, through the popover whose id the button names.
 * The id comes from useId, so each card opens its own palette. Choosing a colour does not close
 * it; Escape or a press outside does.
 */
function ColorChoice({ system, onChange }: { system: AirSystem; onChange: (color: string) => void }) {
  const paletteId = useId()
  const palette = useRef<HTMLDivElement>(null)
  // Shared by the button that opens the palette and the colours inside it, so Escape is handled on
  // whichever of them has the focus.
  const swatch = (color: string) => ({
    className: styles.swatch,
    style: { background: color },
    // Only the propagation is stopped, not the default action, so the browser still closes the
    // popover. With the palette closed the key passes on to the outer handlers.
    onKeyDown(event: KeyboardEvent) {
      // Escape closes the palette and leaves the tool alone.
      if (event.key === 'Escape' && palette.current?.matches(':popover-open')) event.stopPropagation()
    },
  })
  return (
    <>
      <button
        type="button"
        aria-label={`Цвет сети ${system.name}`}
        popoverTarget={paletteId}
        {...swatch(system.color)}
      />
      <div ref={palette} id={paletteId} popover="auto" className={styles.palette}>
        <small>Цвет сети</small>
        <div>
          {systemPalette.map(color => {
            // Only the stored colour is put into upper case: «#237eaf» marks the entry «#237EAF»,
            // but a palette entry with small letters would never be marked.
            const chosen = color === system.color.toUpperCase()
            return (
              <button
                key={color}
                type="button"
                aria-label={`Выбрать ${color}`}
                aria-pressed={chosen}
                onClick={() => onChange(color)}
                {...swatch(color)}
              >
                {chosen && <Check size={16} strokeWidth={3} aria-hidden />}
              </button>
            )
          })}
        </div>
      </div>
    </>
  )
}
