import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { chromiumShell } from '../shell/chromium.ts'
import { scriptedDialogs } from '../shell/dialogs.ts'
import { startHost } from './start-host.ts'

test('a failed start ends as a failure, also when its window is closed before its box', async () => {
  const root = mkdtempSync(join(tmpdir(), 'marlox-start-'))
  const release = join(root, 'versions/0.3.0')
  onTestFinished(() => {
    vi.restoreAllMocks()
    vi.unstubAllEnvs()
    rmSync(root, { recursive: true })
  })
  vi.stubEnv('MARLOX_DESKTOP_TEST_ROOT', '')
  vi.spyOn(console, 'error').mockReturnValue()
  // The signals that end this process are not the shell's to answer.
  vi.spyOn(process, 'on').mockReturnValue(process)

  const done: unknown[] = []
  let closeWindow = () => {}
  await startHost(
    {
      ...chromiumShell({ hidden: true, dialogs: scriptedDialogs([]), switches: [], reroute: String }),
      packaged: true,
      executable: join(release, 'Marlox.exe'),
      singleInstance: async () => true,
      async ready() {},
      onWindowsClosed(f) {
        closeWindow = f
      },
      async errorBox(title, text) {
        done.push(title, text)
        closeWindow()
      },
      quit: () => done.push('quit'),
      exit: code => done.push(code),
    },
    release,
  )
  const text = 'Не удалось запустить Marlox.\n\nMissing database release identity'
  expect(done).toEqual(['Marlox — ошибка запуска', text, 1])
})
