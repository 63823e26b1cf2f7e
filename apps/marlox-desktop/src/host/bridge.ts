import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { ORIGIN } from '../core.ts'
import type { Shell, ShellFrame, ShellWindow } from '../shell/shell.ts'
import { runnableExecutable } from '../updater/release-files.ts'
import { EXECUTABLE } from '../updater/release-manifest.ts'
import { abortRequests } from './gateway.ts'
import { tell } from './notice.ts'
import type { Host } from './running-host.ts'

/** Time for the pages' delayed writes to settle before they are asked whether their work is saved. */
const SETTLING = 1_500
/** The longest that a page may take to answer that question. */
const SAVING = 30_000

const CONFIRM_SAVE = 'globalThis.marloxSaveBeforeRestart ? globalThis.marloxSaveBeforeRestart() : true'

/** Sends a value to every frame of the window. */
export function broadcast(window: ShellWindow | undefined, channel: string, value: unknown): void {
  for (const frame of window?.frames() ?? []) {
    try {
      frame.send(channel, value)
    } catch {}
  }
}

/** Answers what the pages may ask of the host, and keeps them informed of the permissions. */
export function openBridge(host: Host): void {
  const { shell, access, controllers } = host

  access.listeners.add(value => {
    if (!value.updatesStatistics) {
      abortRequests(controllers)
      void shell.online.closeAllConnections()
    }
    broadcast(host.window, 'desktop:access-change', value)
    if (value.updatesStatistics) void host.updater?.check()
  })

  const answer = (channel: string, f: (value: unknown) => unknown) => {
    shell.answer(channel, (sender, value) => {
      validSender(sender)
      return f(value)
    })
  }
  answer('desktop:access', () => access.value)
  answer('desktop:set-access', value => access.set(value))
  answer('desktop:updates', () => host.updater?.state)
  answer('desktop:install', () => confirmAndInstall(host))
}

/** Refuses a caller whose frame shows no page of the program. */
function validSender(sender: string | null): void {
  if (!sender?.startsWith(`${ORIGIN}/`)) throw new Error('Untrusted caller')
}

async function confirmAndInstall({ shell, root, window, updater }: Host): Promise<boolean> {
  const choice = await shell.ask({
    type: 'question',
    message: 'Установить скачанное обновление?',
    detail:
      'Перед перезапуском проверим сохранение текущих черновиков. Экспортируйте нужные результаты, если хотите сохранить отдельные файлы.',
    buttons: ['Установить и перезапустить', 'Отмена'],
    cancel: 1,
  })
  if (choice !== 0) return false

  await new Promise(resolve => setTimeout(resolve, SETTLING))
  const saved = await Promise.all((window?.frames() ?? []).map(confirmsSave))
  if (!saved.every(Boolean)) {
    await tell(
      shell,
      'warning',
      'Перезапуск отменён: сохранение расчётов не подтверждено.',
      'Завершите текущую операцию, проверьте сохранение или экспортируйте расчёт и повторите установку.',
    )
    return false
  }

  await updater!.install()
  await arrangeRestart(shell, root, updater!.state.version!)
  shell.quit()
  return true
}

/** Only the launcher starts a new release. Without one, the user hears what will happen instead. */
async function arrangeRestart(shell: Shell, root: string, version: string): Promise<void> {
  const launcher = join(root, EXECUTABLE)
  if (shell.packaged && existsSync(launcher)) return shell.relaunch({ executable: launcher, args: [] })
  const outcome = shell.packaged
    ? `Файл запуска ${launcher} не найден. Программа закроется и сама не откроется.`
    : 'Программа запущена не из папки установки, поэтому снова откроется прежняя версия.'
  await tell(
    shell,
    'warning',
    'Новая версия не запустится автоматически.',
    `${outcome} Чтобы работать в новой, откройте ${runnableExecutable(root, version)}.`,
  )
  if (!shell.packaged) shell.relaunch()
}

async function confirmsSave(frame: ShellFrame): Promise<boolean> {
  let late: NodeJS.Timeout | undefined
  const silence = new Promise(resolve => {
    late = setTimeout(resolve, SAVING)
  })
  try {
    return (await Promise.race([frame.evaluate(CONFIRM_SAVE), silence])) === true
  } catch {
    return false
  } finally {
    clearTimeout(late)
  }
}
