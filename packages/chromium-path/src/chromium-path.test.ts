import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { chromiumPath } from './chromium-path.ts'

test('a browser of Windows is found where it installs itself, unless another is named', () => {
  const folder = mkdtempSync(join(tmpdir(), 'marlox-browsers-'))
  onTestFinished(() => {
    vi.unstubAllEnvs()
    rmSync(folder, { recursive: true })
  })
  vi.stubEnv('MARLOX_CHROMIUM', '')
  for (const name of ['PATH', 'ProgramFiles', 'ProgramFiles(x86)', 'LOCALAPPDATA']) {
    vi.stubEnv(name, join(folder, name))
  }
  expect(chromiumPath()).toBe(null)

  for (const browser of [
    join(folder, 'ProgramFiles(x86)/Microsoft/Edge/Application/msedge.exe'),
    join(folder, 'LOCALAPPDATA/Google/Chrome/Application/chrome.exe'),
  ]) {
    mkdirSync(dirname(browser), { recursive: true })
    writeFileSync(browser, '', { mode: 0o755 })
    expect(chromiumPath()).toBe(browser)
  }

  vi.stubEnv('MARLOX_CHROMIUM', 'named')
  expect(chromiumPath()).toBe('named')
})
