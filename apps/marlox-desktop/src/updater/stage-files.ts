import { lstatSync, mkdirSync, rmSync } from 'node:fs'
import { copyFile, link } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { inside, move } from '../core.ts'
import type { Line } from './download.ts'
import { checkFiles, filesWithoutLinks, isLink, matches, releaseFolder } from './release-files.ts'
import type { ObjectRelease } from './release-manifest.ts'
import { placeObject } from './release-object.ts'

interface Staging extends Line {
  root: string
  /** The running release. */
  version: string
  manifest: ObjectRelease
  /** Hears how many files are done. */
  progress?(files: number): void
}

/**
 * Makes the folder of a release, file by file, and gives its place. What an interrupted call has left is used
 * by the next one, and what the running release holds already is not downloaded.
 */
export async function stageFiles({ root, version, manifest, progress, ...line }: Staging): Promise<string> {
  const folder = releaseFolder(root, manifest.version)
  const running = releaseFolder(root, version)
  const staging = `${folder}.staging`
  const cache = join(root, 'user-data/updates/objects')
  mkdirSync(cache, { recursive: true })
  if (isLink(dirname(folder)) || isLink(cache)) throw new Error('Unsafe update directory')
  if (isLink(staging)) throw new Error('Unsafe staging directory')
  mkdirSync(staging, { recursive: true })
  await filesWithoutLinks(staging, 'Unsafe staging link')

  let done = 0
  for (const [path, file] of Object.entries(manifest.files)) {
    if (!line.permitted()) throw new Error('Access disabled')
    if (!(await matches(staging, path, file))) {
      const target = inside(staging, path)
      if (lstatSync(target, { throwIfNoEntry: false })?.isDirectory()) {
        throw new Error('Unexpected staging directory')
      }
      rmSync(target, { force: true })
      mkdirSync(dirname(target), { recursive: true })
      if (await matches(running, path, file)) {
        const source = inside(running, path)
        await link(source, target).catch(() => copyFile(source, target))
      } else {
        await placeObject(file, target, cache, line)
      }
    }
    progress?.(++done)
  }

  for (const path of await filesWithoutLinks(staging, 'Unexpected staging link')) {
    if (!Object.hasOwn(manifest.files, path)) rmSync(join(staging, path))
  }
  await checkFiles(staging, manifest)
  if (!line.permitted()) throw new Error('Access disabled')
  move(staging, folder)
  return folder
}
