import { generateKeyPairSync } from 'node:crypto'
import { existsSync, globSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import type { UpdateState } from '@marlox/product-shell/desktop-bridge'
// biome-ignore lint/style/noRestrictedImports: the updater is tested on releases as the maker really makes them
import { makeRelease } from '../../../../tools/release/release.ts'
import { AccessStore, UPDATE_BASE, UPDATE_FEED } from '../core.ts'
import { Updater } from '../updater/updater.ts'

export const { privateKey, publicKey } = generateKeyPairSync('ed25519', {
  privateKeyEncoding: { type: 'pkcs8', format: 'pem' },
  publicKeyEncoding: { type: 'spki', format: 'pem' },
})

/** A small release: two files hold the same, one is empty, one is an archive of the window system. */
export function releaseTree(version: string): Record<string, string> {
  return {
    'Marlox.exe': 'window system',
    'resources/electron.asar': 'archive',
    'resources/app/main.js': `host ${version}`,
    'resources/app/copy.js': `host ${version}`,
    'resources/app/empty.js': '',
    'resources/app/site/database/settlements.sqlite': 'settlements'.repeat(20_000),
    'resources/app/public-key.pem': publicKey,
    'resources/app/desktop-config.json': JSON.stringify({
      version,
      feed: UPDATE_FEED,
      sourceRelease: '2026',
    }),
  }
}

export function writeTree(root: string, files: Record<string, string>): void {
  for (const [path, content] of Object.entries(files)) {
    mkdirSync(dirname(join(root, path)), { recursive: true })
    writeFileSync(join(root, path), content)
  }
}

/** Every file under a folder with its content. */
export function readTree(root: string): Record<string, string> {
  const files = globSync('**/*', { cwd: root, withFileTypes: true }).filter(entry => entry.isFile())
  return Object.fromEntries(
    files.map(({ parentPath, name }) => {
      const file = join(parentPath, name)
      return [file.slice(root.length + 1), readFileSync(file, 'latin1')]
    }),
  )
}

/** An installation that runs release 0.2.0, and the maker's server that it asks. */
export class Installation {
  readonly folder = mkdtempSync(join(tmpdir(), 'marlox-updater-'))
  readonly root = join(this.folder, 'root')
  readonly server = join(this.folder, 'server')
  readonly access: AccessStore
  /** What the updater published, reported and asked for. */
  states: UpdateState[] = []
  errors: string[] = []
  requests: string[] = []

  constructor() {
    writeTree(this.root, { 'current.ini': '[release]\ncurrent=0.2.0\nprevious=0.1.0\npending=0\n' })
    writeTree(join(this.root, 'versions/0.2.0'), releaseTree('0.2.0'))
    this.access = new AccessStore(join(this.root, 'user-data'))
  }

  publish(version: string, format: 1 | 2 = 2, tree = releaseTree(version)) {
    const folder = join(this.folder, `tree-${version}`)
    rmSync(folder, { recursive: true, force: true })
    writeTree(folder, tree)
    return makeRelease({ tree: folder, output: this.server, key: privateKey, format })
  }

  /** The updater of a fresh start of the program. */
  async open(version = '0.2.0', feed: string | null = UPDATE_FEED): Promise<Updater> {
    const updater = new Updater({
      root: this.root,
      version,
      key: publicKey,
      feed,
      access: this.access,
      gateway: async url => this.answer(url),
      notify: state => this.states.push(state),
      onError: error => this.errors.push(error.message),
    })
    await updater.restoreOffer()
    return updater
  }

  /** Answers a request to the server, in pieces. */
  answer(url: string): Response {
    const path = url.slice(UPDATE_BASE.length)
    this.requests.push(path)
    const file = join(this.server, path)
    if (!existsSync(file)) return new Response('Not found', { status: 404 })
    const content = readFileSync(file)
    return new Response(
      new ReadableStream({
        start(body) {
          for (let at = 0; at < content.length; at += 200) body.enqueue(content.subarray(at, at + 200))
          body.close()
        },
      }),
    )
  }

  remove(): void {
    rmSync(this.folder, { recursive: true, force: true })
  }
}
