import { execFile } from 'node:child_process'
import { existsSync, mkdirSync, mkdtempSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { fileURLToPath } from 'node:url'
import { promisify } from 'node:util'

export const projectRoot = fileURLToPath(new URL('../../../', import.meta.url))

/** The test runner calls this before its first file, so that all files of the run share the built pages. */
export function setup(): void {
  const builds = mkdtempSync(join(tmpdir(), 'marlox-pages-'))
  process.env.MARLOX_TEST_PAGES = builds
  process.on('exit', () => rmSync(builds, { recursive: true, force: true }))
}

/** The folder with the built page. The first process that asks for it builds it, the others wait. */
export async function builtPage(folder: string): Promise<string> {
  if (!process.env.MARLOX_TEST_PAGES) setup()
  const claim = join(process.env.MARLOX_TEST_PAGES!, folder.replaceAll('/', '-'))
  const [page, failure, unfinished] = [join(claim, 'page'), join(claim, 'failure'), join(claim, 'unfinished')]
  if (claimed(claim)) {
    await build(folder, unfinished).then(
      () => renameSync(unfinished, page),
      error => writeFileSync(failure, error.message),
    )
  }
  while (!existsSync(page)) {
    if (existsSync(failure)) throw new Error(readFileSync(failure, 'utf8'))
    await setTimeout(50)
  }
  return page
}

function claimed(folder: string): boolean {
  try {
    mkdirSync(folder)
    return true
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'EEXIST') return false
    throw error
  }
}

/** In a process of its own: the test runner's environment would give the libraries' development builds. */
function build(folder: string, outDir: string): Promise<unknown> {
  const builder = join(projectRoot, 'node_modules/vite/bin/vite.js')
  return promisify(execFile)(process.execPath, [builder, 'build', '--logLevel=error', '--outDir', outDir], {
    cwd: join(projectRoot, folder),
    env: { ...process.env, NODE_ENV: 'production' },
  })
}
