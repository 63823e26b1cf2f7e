import { Button, ModalDialog } from '@marlox/ui'
import { useScreen, useStudio } from '../studio-context.ts'
import { adoptShortcuts } from './shortcut-capture.ts'
import { DEFAULT_SHORTCUTS, keyTakenMessage, SHORTCUT_ACTIONS, shortcutKeyLabel } from './shortcuts.ts'
import styles from './shortcuts-dialog.module.css'

export function ShortcutsDialog() {
  const studio = useStudio()
  const dialog = useScreen(state => state.shortcutsDialog)
  const shortcuts = useScreen(state => state.shortcuts)
  if (!dialog) return null

  const close = () => studio.screen.setState({ shortcutsDialog: undefined })
  const error = dialog.error ?? (shortcuts.sectionPlaneSettings ? '' : keyTakenMessage(shortcuts, 'KeyK'))
  return (
    <ModalDialog title="Назначение клавиш" size="wide" onClose={close}>
      <div className={styles.content}>
        <p>Нажмите строку и затем одну физическую клавишу. Раскладка и Caps Lock не влияют на работу.</p>
        <div className={styles.rows}>
          {SHORTCUT_ACTIONS.map(({ action, label }) => (
            <Button
              key={action}
              aria-pressed={dialog.capturing === action}
              onClick={() => studio.screen.setState({ shortcutsDialog: { capturing: action } })}
            >
              {label}
              {dialog.capturing === action ? (
                <b>Нажмите клавишу</b>
              ) : (
                <kbd>{shortcutKeyLabel(shortcuts[action])}</kbd>
              )}
            </Button>
          ))}
        </div>
        <section className="ui-message">
          <h3>Фиксированные команды</h3>
          <p>Esc — отмена · Enter — применить · Shift+Enter — калибровка по оси · Delete — удалить</p>
          <p>Ctrl+Z / Ctrl+Y — Undo / Redo · Shift / Alt — выбор · ↑ — ось Z при Move</p>
          <p>← / → — оси Y / X при построении стены</p>
        </section>
        <div className="ui-dialog-actions">
          {error && (
            <p role="alert" className={styles.error}>
              {error}
            </p>
          )}
          <Button onClick={() => adoptShortcuts(studio, DEFAULT_SHORTCUTS)}>Сбросить</Button>
          <Button variant="primary" onClick={close}>
            Готово
          </Button>
        </div>
      </div>
    </ModalDialog>
  )
}
