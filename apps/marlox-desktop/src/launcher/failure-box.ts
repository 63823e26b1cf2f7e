import { spawnSync } from 'node:child_process'
import { desktopDialogs, ensureUnicodeLocale } from '../shell/dialogs.ts'

/** The texts come by the environment, where nothing in them can be taken for a command. */
const WINDOWS_BOX =
  'Add-Type -AssemblyName System.Windows.Forms; [Windows.Forms.MessageBox]::Show($env:TEXT, $env:TITLE, 0, 16)'

/** Shows an error where no window system of the program could be started. */
export function showFailure(title: string, text: string): void {
  if (process.platform !== 'win32') {
    ensureUnicodeLocale()
    return void desktopDialogs.error(title, text)
  }
  spawnSync('powershell', ['-NoProfile', '-Command', WINDOWS_BOX], {
    env: { ...process.env, TITLE: title, TEXT: text },
    windowsHide: true,
  })
}
