import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'

const NAMES = ['chromium', 'chromium-browser', 'google-chrome-stable', 'google-chrome', 'microsoft-edge']

/** Windows keeps its browsers off the search path, in the folders that these variables name. */
const WINDOWS_FOLDERS = ['ProgramFiles', 'ProgramFiles(x86)', 'LOCALAPPDATA']
const WINDOWS_BROWSERS = ['Google/Chrome/Application/chrome.exe', 'Microsoft/Edge/Application/msedge.exe']

/** The machine's Chromium: the one that `MARLOX_CHROMIUM` names, the first on the search path, or an installed one. */
export function chromiumPath(): string | null {
  return process.env.MARLOX_CHROMIUM || ([...onSearchPath(), ...installed()].find(isExecutable) ?? null)
}

function onSearchPath(): string[] {
  const ending = process.platform === 'win32' ? '.exe' : ''
  const folders = (process.env.PATH ?? '').split(delimiter)
  return folders.flatMap(folder => NAMES.map(name => join(folder, name + ending)))
}

function installed(): string[] {
  const folders = WINDOWS_FOLDERS.flatMap(name => process.env[name] ?? [])
  return WINDOWS_BROWSERS.flatMap(browser => folders.map(folder => join(folder, browser)))
}

function isExecutable(path: string): boolean {
  try {
    accessSync(path, constants.X_OK)
    return true
  } catch {
    return false
  }
}
