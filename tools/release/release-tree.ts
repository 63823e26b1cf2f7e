import { cpSync, renameSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { EXECUTABLE } from '../../apps/marlox-desktop/src/updater/release-manifest.ts'
import { projectRoot } from '../project.ts'
import { buildExecutable } from './executable.ts'

/**
 * Lays out the built program with all that it needs to start. `shell` is the folder of Electron for Windows; without
 * it the machine's Chromium stands in, and the tree runs on systems like this one.
 */
export async function layOutRelease(tree: string, shell?: string): Promise<void> {
  const application = join(tree, 'resources/app')
  rmSync(tree, { recursive: true, force: true })
  cpSync(join(projectRoot, 'dist/app'), application, { recursive: true })
  if (shell) {
    cpSync(shell, tree, { recursive: true })
    renameSync(join(tree, 'electron.exe'), join(tree, EXECUTABLE))
    rmSync(join(application, 'main-chromium.js'))
  } else {
    cpSync(await buildExecutable('stand-in'), join(tree, EXECUTABLE))
    const driver = 'node_modules/playwright-core'
    cpSync(join(projectRoot, driver), join(application, driver), { recursive: true })
  }
}
