import { spawnSync } from 'node:child_process'
import { chromiumPath } from '@marlox/chromium-path'
import { hasDisplay } from '../apps/marlox-desktop/src/shell/dialogs.ts'
import { run } from './project.ts'

/** Makes sure that the machine has a Chromium. */
export async function ensureChromium(): Promise<void> {
  if (chromiumPath() || (await install('chromium'))) return
  console.error(
    'Chromium is missing: install your system’s package "chromium" or name one in MARLOX_CHROMIUM',
  )
  process.exit(1)
}

/** Makes sure that a window in Chromium can ask its questions, or says that it can't. */
export async function ensureDialogs(): Promise<void> {
  if (!hasDisplay() || hasProgram('zenity') || (await install('zenity'))) return
  console.error('No file can be saved and no question asked until you install your system’s package "zenity"')
}

function hasProgram(name: string): boolean {
  return !spawnSync(name, ['--version']).error
}

/** Installs one of the system's packages; false where that is not allowed. */
async function install(name: string): Promise<boolean> {
  if (process.getuid?.() !== 0 || !hasProgram('apt-get')) return false
  console.log(`Installing ${name} from the system’s packages`)
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
  await run('apt-get', ['-qq', 'update'], { env })
  await run('apt-get', ['-qq', '-y', '--no-install-recommends', 'install', name], {
    env,
    stdio: ['ignore', 'ignore', 'inherit'],
  })
  return true
}
