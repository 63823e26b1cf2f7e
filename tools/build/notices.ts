import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { basename, dirname, join, relative, resolve } from 'node:path'
import type { Plugin } from 'vite'
import { projectRoot } from '../project.ts'

const packages = join(projectRoot, 'node_modules')
const NOTICE_FILE = /^(licen[cs]e|copying|notice)[\w-]*(\.(txt|md))?$/i

interface SourceMap {
  sources: string[]
  sections?: { map: SourceMap }[]
}

/** The licences and notices that go with copies of the given files: all that lie in the folders above each. */
export function noticesOf(files: Iterable<string>): string {
  const folders = new Set<string>()
  for (const file of files) {
    let folder = dirname(file)
    while (folder.startsWith(projectRoot) && basename(folder) !== 'node_modules' && !folders.has(folder)) {
      folders.add(folder)
      folder = dirname(folder)
    }
  }
  return Array.from(folders)
    .sort()
    .flatMap(noticesIn)
    .join(`\n${'='.repeat(80)}\n\n`)
}

function noticesIn(folder: string): string[] {
  if (!existsSync(folder)) {
    const isPackage = basename(dirname(folder)) === 'node_modules'
    return isPackage ? [section(folder, 'Its code came within another package, without a licence file.')] : []
  }
  const names = readdirSync(folder)
  const notices = names.filter(name => NOTICE_FILE.test(name))
  if (notices.length > 0 || !names.includes('package.json'))
    return notices.map(name => section(join(folder, name), readFileSync(join(folder, name), 'utf8')))
  // A package without a text at least names its licence.
  const { license, author } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'))
  return license ? [section(folder, [license, author?.name ?? author].filter(Boolean).join(', '))] : []
}

/** A text under its place among the packages, or in the project. */
function section(file: string, text: string): string {
  const [place] = relative(projectRoot, file)
    .split(/.*node_modules[\\/]/)
    .slice(-1)
  return `${place}\n\n${text.trim()}\n`
}

/** The files of packages that went into a bundle, by its source map. */
export function packagedSources(map: string): string[] {
  const { sources, sections = [] }: SourceMap = JSON.parse(readFileSync(map, 'utf8'))
  return [...sources, ...sections.flatMap(section => section.map.sources)].flatMap(source => {
    const [, file] = decodeURIComponent(source).split(/.*\bnode_modules\//)
    return file ? [join(packages, file)] : []
  })
}

/**
 * A plugin for a build and for that of its workers: writes the notices of all that both bundle into `fileName`. The page
 * builder's own list leaves out the workers, the files that are no modules, and all but one licence of a package.
 */
export function bundledNotices(fileName = 'licenses.txt'): Plugin {
  const files = new Set<string>()
  return {
    name: 'marlox-notices',
    apply: 'build',
    generateBundle(_, bundle) {
      const { root, isWorker } = this.environment.getTopLevelConfig()
      for (const output of Object.values(bundle)) {
        for (const id of output.type === 'chunk' ? output.moduleIds : output.originalFileNames) {
          const file = resolve(root, id.split('?')[0]!)
          files.add(file)
          // Some packages hold others, bundled before.
          if (existsSync(`${file}.map`))
            for (const source of packagedSources(`${file}.map`)) files.add(source)
        }
      }
      if (isWorker) return
      const source = noticesOf(files)
      if (source) this.emitFile({ type: 'asset', fileName, source })
    },
  }
}
