// The build step of the compiled solver. Whatever needs the module (the page's bundler, a test, the benchmark)
// calls it first, so a fresh clone needs no step of its own.
import { createHash, randomUUID } from 'node:crypto'
import { existsSync, globSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { join } from 'node:path'

const FOLDER = import.meta.dirname
const { resolve } = createRequire(import.meta.url)
const MODULE_FILE = join(FOLDER, 'dist/underfloor-section.wasm')
const DIGEST_FILE = `${MODULE_FILE}.sources`

const COMPILER_OPTIONS = [
  '-O3',
  '--noAssert',
  ...['--uncheckedBehavior', 'always'],
  // Without this the module would import a third function.
  ...['--use', 'abort='],
]

function sourcesDigest(): string {
  const hash = createHash('sha256').update(COMPILER_OPTIONS.join(' '))
  for (const file of globSync(['assembly/**/*.ts', 'compile-module.ts', 'package.json'], {
    cwd: FOLDER,
  }).sort()) {
    hash.update(file).update(readFileSync(join(FOLDER, file)))
  }
  return hash.digest('hex')
}

/** Several test processes may compile at once; none must see another's half-written file. */
function writeWhole(file: string, content: string | Uint8Array): void {
  const partial = `${file}.${randomUUID()}`
  writeFileSync(partial, content)
  renameSync(partial, file)
}

async function compile(): Promise<void> {
  const { main } = await import('assemblyscript/asc')
  const { error, stderr } = await main(
    ['assembly/index.ts', '--baseDir', FOLDER, '--outFile', MODULE_FILE, ...COMPILER_OPTIONS],
    { writeFile: (_name, content) => writeWhole(MODULE_FILE, content) },
  )
  if (error) throw new Error(`The section module does not compile:\n${stderr}`)
}

/** Compiles `assembly/` into `dist/` unless that is up to date, and gives the module's bytes. */
export async function compileSectionModule(): Promise<Uint8Array<ArrayBuffer>> {
  const digest = sourcesDigest()
  const isCurrent =
    existsSync(MODULE_FILE) && existsSync(DIGEST_FILE) && readFileSync(DIGEST_FILE, 'utf8') === digest
  if (!isCurrent) {
    mkdirSync(join(FOLDER, 'dist'), { recursive: true })
    await compile()
    // The module holds parts of the compiler's library, so its notices lie beside it for the page's build.
    for (const notice of ['LICENSE', 'NOTICE'])
      writeWhole(join(FOLDER, 'dist', notice), readFileSync(resolve(`assemblyscript/${notice}`)))
    writeWhole(DIGEST_FILE, digest)
  }
  return readFileSync(MODULE_FILE)
}
