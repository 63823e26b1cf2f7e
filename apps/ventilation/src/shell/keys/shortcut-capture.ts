import type { Studio } from '../studio.ts'
import { assignShortcut, type ShortcutMap, saveShortcuts } from './shortcuts.ts'

/** Takes the key for the action whose row in the dialog waits for one. False when none waits. */
export function captureShortcut(studio: Studio, { key, code }: KeyboardEvent): boolean {
  const { shortcuts, shortcutsDialog } = studio.screen.getState()
  const capturing = shortcutsDialog?.capturing
  if (!capturing) return false
  if (key === 'Escape') {
    studio.screen.setState({ shortcutsDialog: {} })
    return true
  }
  const assigned = assignShortcut(shortcuts, capturing, code)
  if (assigned.ok) adoptShortcuts(studio, assigned.shortcuts)
  else studio.screen.setState({ shortcutsDialog: { capturing, error: assigned.message } })
  return true
}

export function adoptShortcuts({ screen }: Studio, shortcuts: ShortcutMap): void {
  const error = saveShortcuts(shortcuts)
    ? undefined
    : 'Не удалось сохранить клавиши: они действуют до закрытия страницы'
  screen.setState({ shortcuts, shortcutsDialog: { error } })
}
