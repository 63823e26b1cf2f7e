import { createHash, sign } from 'node:crypto'
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { gzip } from 'node:zlib'
import { zipSync } from 'fflate'
import { filesWithoutLinks } from '../../apps/marlox-desktop/src/updater/release-files.ts'
import {
  type ReleaseEnvelope,
  type ReleaseFile,
  type ReleaseManifest,
  type ReleaseObject,
  verifyEnvelope,
} from '../../apps/marlox-desktop/src/updater/release-manifest.ts'

const APPLICATION = 'resources/app/'
const REFERENCES = [`${APPLICATION}site/database/`, `${APPLICATION}site/reference/`]

interface Release {
  /** The complete release tree, with `Marlox.exe` at its top and the host in `resources/app`. */
  tree: string
  /** The folder for what a server must hold to offer the release. */
  output: string
  /** The private key (PEM) to sign it with. */
  key: string
  /** 1: one archive; 2: every file on its own, so that programs download only what has changed. */
  format: 1 | 2
}

/** Makes and signs a release. */
export async function makeRelease({ tree, output, key, format }: Release): Promise<ReleaseManifest> {
  const application = join(tree, APPLICATION)
  const configuration = readFileSync(join(application, 'desktop-config.json'), 'utf8')
  const { version, feed, sourceRelease } = JSON.parse(configuration)
  if (!feed) throw new Error('This program was built without the portal’s host and could never be updated')
  const paths = await filesWithoutLinks(tree, 'A release holds no links')
  mkdirSync(join(output, 'objects'), { recursive: true })

  const head = { version, platform: 'win32', arch: 'x64', launcher: 1 } as const
  const manifest: ReleaseManifest =
    format === 1
      ? { format, ...head, ...writeArchive(tree, paths, output, new URL(`Marlox-${version}.zip`, feed)) }
      : { format, ...head, sourceRelease, files: await writeObjects(tree, paths, output) }
  const envelope = signManifest(manifest, key)
  // The release itself must take the next one that this key signs.
  verifyEnvelope(envelope, readFileSync(join(application, 'public-key.pem'), 'utf8'))
  writeFileSync(join(output, 'latest.json'), JSON.stringify(envelope))
  return manifest
}

export function signManifest(manifest: unknown, key: string): ReleaseEnvelope {
  const payload = JSON.stringify(manifest)
  return { payload, signature: sign(null, Buffer.from(payload), key).toString('base64') }
}

/** Every file as a gzip object, named by the object's own digest. */
async function writeObjects(
  tree: string,
  paths: string[],
  output: string,
): Promise<Record<string, ReleaseObject>> {
  const entries = paths.map(async (path): Promise<[string, ReleaseObject]> => {
    const content = await readFile(join(tree, path))
    const object = await promisify(gzip)(content)
    const { bytes: compressedBytes, sha256: compressedSha256 } = describe(object)
    await writeFile(join(output, 'objects', `${compressedSha256}.gz`), object)
    return [path, { ...describe(content), group: groupOf(path), compressedBytes, compressedSha256 }]
  })
  return Object.fromEntries(await Promise.all(entries))
}

/** All files in one archive, which programs will ask for at `url`. */
function writeArchive(tree: string, paths: string[], output: string, url: URL) {
  const contents = Object.fromEntries(paths.map(path => [path, readFileSync(join(tree, path))]))
  const archive = zipSync(contents)
  writeFileSync(join(output, url.pathname.slice(url.pathname.lastIndexOf('/'))), archive)
  const files = Object.fromEntries(paths.map(path => [path, describe(contents[path]!)]))
  return { archive: { url: url.href, ...describe(archive) }, files }
}

function describe(content: Uint8Array): ReleaseFile {
  return { sha256: createHash('sha256').update(content).digest('hex'), bytes: content.length }
}

function groupOf(path: string): ReleaseObject['group'] {
  if (REFERENCES.some(folder => path.startsWith(folder))) return 'references'
  return path.startsWith(APPLICATION) ? 'application' : 'runtime'
}
