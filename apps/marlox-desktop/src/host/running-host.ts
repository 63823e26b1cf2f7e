import type { AccessStore } from '../core.ts'
import type { Shell, ShellWindow } from '../shell/shell.ts'
import type { Updater } from '../updater/updater.ts'
import type { openServices } from './services.ts'

/** The running program. */
export interface Host {
  shell: Shell
  /** The install root, and the folder of the user's data in it. */
  root: string
  data: string
  log(message: unknown): void
  services: ReturnType<typeof openServices>
  access: AccessStore
  /** The internet requests that are under way. */
  controllers: Set<AbortController>
  window?: ShellWindow
  updater?: Updater
}
