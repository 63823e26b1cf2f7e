import { mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'

const disk = vi.hoisted(() => ({ isFull: false }))
vi.mock('node:fs', async importOriginal => ({
  ...(await importOriginal<typeof import('node:fs')>()),
  statfsSync: () => ({ blocks: 1_000_000, bavail: disk.isFull ? 100 : 500_000, bsize: 4096 }),
}))

import { chromiumShell } from '../shell/chromium.ts'
import { scriptedDialogs } from '../shell/dialogs.ts'
import { lockInstance } from '../shell/instance-lock.ts'
import { startHost } from './start-host.ts'

const failed = (text: RegExp) => ['failed', 'Marlox — ошибка запуска', expect.stringMatching(text), 1]

test.each<[string, (root: string) => unknown, unknown[]]>([
  [
    'without its configuration fails with the reason and advice',
    () => {},
    failed(
      /^Не удалось запустить Marlox\.\n\nMissing database release identity\n\n.*установите Marlox заново/,
    ),
  ],
  [
    'that can’t write its data says what helps there',
    root => mkdirSync(join(root, 'user-data/userData/trial'), { recursive: true }),
    failed(/^Не удалось запустить Marlox\.\n\nВ папку .*Освободите место[^\n]*$/),
  ],
  [
    'on a full disk opens no page, whose storage would be lost, and is no failure of the release',
    () => {
      disk.isFull = true
    },
    ['works', 'Marlox', expect.stringContaining('На диске нет места'), 'quit'],
  ],
])('a start %s', async (_, prepare, expected) => {
  const root = mkdtempSync(join(tmpdir(), 'marlox-start-'))
  const release = join(root, 'versions/0.3.0')
  onTestFinished(() => {
    disk.isFull = false
    vi.restoreAllMocks()
    vi.unstubAllEnvs()
    rmSync(root, { recursive: true })
  })
  vi.stubEnv('MARLOX_DESKTOP_TEST_ROOT', '')
  vi.spyOn(console, 'error').mockReturnValue()
  // The signals that end this process are not the shell's to answer.
  vi.spyOn(process, 'on').mockReturnValue(process)
  prepare(root)

  const done: unknown[] = []
  const launcher = await lockInstance(release, word => done.push(word))
  onTestFinished(() => void launcher!.close())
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
        // A failure stays one when the window is closed before its box.
        if (!disk.isFull) closeWindow()
      },
      quit: () => done.push('quit'),
      exit: code => done.push(code),
    },
    release,
  )
  expect(done).toEqual(expected)
})
