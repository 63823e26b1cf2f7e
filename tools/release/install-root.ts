import { cpSync, existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { activate } from '../../apps/marlox-desktop/src/updater/launch-record.ts'
import { releaseFolder } from '../../apps/marlox-desktop/src/updater/release-files.ts'
import { EXECUTABLE } from '../../apps/marlox-desktop/src/updater/release-manifest.ts'
import { projectRoot } from '../project.ts'
import { buildExecutable, isForWindows } from './executable.ts'
import { layOutRelease } from './release-tree.ts'

interface Systems {
  /** The folder of Electron for Windows. */
  shell?: string
  /** The Node that the launcher is made of. */
  node?: string
}

/** Installs the built program in a folder and gives its version. The user's data there stay as they are. */
export async function layOutInstallRoot(
  root: string,
  { shell, node = process.execPath }: Systems = {},
): Promise<string> {
  if (shell && !existsSync(join(shell, 'electron.exe')))
    throw new Error(`There is no electron.exe in ${shell}`)
  if (shell && !isForWindows(readFileSync(node))) {
    throw new Error('A launcher for Windows is made of Node for Windows: name it with --node')
  }
  const { version } = JSON.parse(readFileSync(join(projectRoot, 'dist/app/desktop-config.json'), 'utf8'))
  await layOutRelease(releaseFolder(root, version), shell)
  cpSync(await buildExecutable('launcher', node), join(root, EXECUTABLE))
  // The first release has none before it to go back to.
  activate(root, version, version)
  return version
}
