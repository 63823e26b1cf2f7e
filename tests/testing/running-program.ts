import { type ChildProcess, spawn } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { projectRoot } from '@marlox/testing'
import { chromium, type Page } from 'playwright-core'

export const built = join(projectRoot, 'dist/app')

/** The limit of a wait for the whole program, whose start digests its database on a machine busy with other tests. */
export const SLOW = { timeout: 120_000 }

/**
 * The environment of a program whose window is hidden, and open to the tests. `answers` are given, one after the other,
 * to its own dialogs.
 */
export const testEnvironment = (root: string, answers: (number | string)[]) => ({
  ...process.env,
  MARLOX_DESKTOP_TEST_ROOT: root,
  MARLOX_TEST_ANSWERS: JSON.stringify(answers),
  MARLOX_CHROMIUM_SWITCHES: '--remote-debugging-port=0',
})

export function startProcess(host: string, root: string, answers: string[] = []): ChildProcess {
  const program = spawn(process.execPath, [join(host, 'main-chromium.js')], {
    env: testEnvironment(root, answers),
    stdio: ['ignore', 'pipe', 'ignore', 'ipc'],
  })
  // Nobody reads what it prints, which must not disturb it.
  program.stdout!.destroy()
  return program
}

export const exitOf = (program: ChildProcess) =>
  new Promise<number | null>(resolve => program.on('exit', code => resolve(code)))
export const logOf = (root: string) => readFileSync(join(root, 'user-data/logs/desktop.log'), 'utf8')

/** Starts the program and waits until its window shows the home page. */
export async function startProgram(
  root: string,
  answers?: string[],
): Promise<{ program: ChildProcess; page: Page }> {
  const program = startProcess(built, root, answers)
  await new Promise<void>((resolve, reject) => {
    program.on('message', () => resolve())
    program.on('exit', code => reject(new Error(`The program ended with ${code}`)))
  })
  return { program, page: await windowOf(root) }
}

/** The page in the window of the program that runs over `root`. */
export async function windowOf(root: string): Promise<Page> {
  const [port] = readFileSync(join(root, 'user-data/sessionData/DevToolsActivePort'), 'utf8').split('\n')
  // By default this second client would take the downloads away from the program.
  const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`, { noDefaults: true, ...SLOW })
  const page = browser.contexts()[0]!.pages()[0]!
  page.setDefaultTimeout(SLOW.timeout)
  return page
}
