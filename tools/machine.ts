import { spawnSync } from 'node:child_process'
import { chromiumPath } from '../apps/marlox-desktop/src/shell/chromium-path.ts'
import { run } from './project.ts'

/** Makes sure that the machine has a Chromium, from the system's packages where they may be installed. */
export async function ensureChromium(): Promise<void> {
  if (chromiumPath()) return
  const mayInstall = process.getuid?.() === 0 && spawnSync('apt-get', ['--version']).status === 0
  if (!mayInstall) {
    throw new Error(
      'Chromium is missing: install your system’s package "chromium" or name one in MARLOX_CHROMIUM',
    )
  }
  console.log('Installing Chromium from the system’s packages')
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
  await run('apt-get', ['-qq', 'update'], { env })
  await run('apt-get', ['-qq', '-y', '--no-install-recommends', 'install', 'chromium'], {
    env,
    stdio: 'ignore',
  })
}
