import { createHash, generateKeyPairSync } from 'node:crypto'
import { cpSync, existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { applications } from '@marlox/product-shell/applications'
import { writeDesktopAssets } from '@marlox/ui/desktop-assets'
import { UPDATE_FEED } from '../../apps/marlox-desktop/src/core.ts'
import { buildDataset } from '../../apps/settlement-api/src/dataset/build-dataset.ts'
import { copyRuntimeReference } from '../../apps/settlement-api/src/dataset/prepare-runtime.ts'
import { projectRoot, runPackage } from '../project.ts'
import { bundleModule, bundlePage, bundleScript } from './bundle.ts'
import { pageSettings, portalHost, releaseKey } from './settings.ts'
import type { Step } from './stale.ts'

const release = 'dist/app'
const site = `${release}/site`
const pageBuild = JSON.stringify(pageSettings)

function page(name: string, folder: string, output: string): Step {
  return {
    name,
    inputs: [folder],
    settings: pageBuild,
    output: `${site}/${output}/index.html`,
    make: () => bundlePage(folder, `${site}/${output}`),
  }
}

export const referencePiece: Step = {
  name: 'settlement reference with its database',
  inputs: [
    'apps/settlement-reference',
    'apps/settlement-api',
    'data/settlements.json',
    'data/sp131-climate.json',
  ],
  settings: pageBuild,
  output: `${site}/database/settlements.sqlite`,
  async make() {
    await buildDataset(join(projectRoot, site, 'database'))
    await bundlePage('apps/settlement-reference', `${site}/reference`)
    await copyRuntimeReference(join(projectRoot, site, 'reference'))
  },
}

/** The release tree, piece by piece; no piece needs another. */
export const pieces: Step[] = [
  {
    name: 'host',
    inputs: ['apps/marlox-desktop'],
    settings: portalHost,
    output: `${release}/main-chromium.js`,
    async make() {
      const external = ['electron', 'playwright-core']
      for (const entry of ['main', 'main-chromium', 'local-service', 'search-index-service']) {
        await bundleModule(`apps/marlox-desktop/src/${entry}.ts`, release, external)
      }
      await bundleModule('apps/marlox-desktop/src/preload.ts', release, external, 'cjs')
    },
  },
  {
    name: 'settlement database modules',
    inputs: ['apps/settlement-api'],
    output: `${site}/api/repository.js`,
    async make() {
      for (const entry of ['repository', 'search/build-search-index']) {
        await bundleModule(`apps/settlement-api/src/${entry}.ts`, `${site}/api`)
      }
    },
  },
  referencePiece,
  {
    name: 'portal',
    inputs: ['apps/portal'],
    settings: pageBuild,
    output: `${site}/portal/package.json`,
    async make() {
      await runPackage('next', ['build'], {
        cwd: join(projectRoot, 'apps/portal'),
        stdio: ['ignore', 'ignore', 'inherit'],
      })
      const from = join(projectRoot, 'apps/portal')
      const to = join(projectRoot, site, 'portal')
      rmSync(to, { recursive: true, force: true })
      cpSync(join(from, 'dist/standalone/apps/portal'), to, { recursive: true })
      cpSync(join(from, 'dist/standalone/node_modules'), join(to, 'node_modules'), { recursive: true })
      cpSync(join(from, 'dist/static'), join(to, 'dist/static'), { recursive: true })
      cpSync(join(from, 'public'), join(to, 'public'), { recursive: true })
    },
  },
  page('thermal calculator', 'apps/thermal', 'thermal'),
  page('cutting calculator', 'apps/cutting', 'cutting'),
  page('underfloor heating calculator', 'apps/underfloor', 'underfloor'),
  page('ventilation studio', 'apps/ventilation', 'ventilation'),
  {
    name: 'header of the tools',
    inputs: ['packages/product-shell'],
    settings: pageBuild,
    output: `${site}/calculator-shell/product-header.js`,
    async make() {
      await bundleScript('packages/product-shell/src/product-header.ts', `${site}/calculator-shell`)
      const products = join(projectRoot, 'packages/product-shell/src/products.json')
      cpSync(products, join(projectRoot, site, 'calculator-shell/products.json'))
    },
  },
  {
    name: 'fonts',
    inputs: ['packages/ui/src/fonts'],
    output: `${site}/desktop-assets/fonts/fonts.css`,
    async make() {
      writeDesktopAssets(join(projectRoot, site, 'desktop-assets'))
    },
  },
]

/** Writes the small files that name the release and its parts. */
export function writeConfiguration(): void {
  const { version } = readObject('package.json')
  const database = readFileSync(join(projectRoot, site, 'database/settlements.sqlite'))
  writeObject(`${release}/desktop-config.json`, {
    version,
    feed: portalHost ? UPDATE_FEED : null,
    databaseHash: createHash('sha256').update(database).digest('hex'),
    sourceRelease: readObject(`${site}/database/dataset.json`).referenceVersion,
  })
  // Tells the window system what to start.
  const { name, productName, type, main } = readObject('apps/marlox-desktop/package.json')
  writeObject(`${release}/package.json`, { name, productName, version, type, main })
  writeObject(`${site}/applications.json`, applications())
  writeReleaseKey(join(projectRoot, release, 'public-key.pem'))
}

function readObject(file: string) {
  return JSON.parse(readFileSync(join(projectRoot, file), 'utf8'))
}

function writeObject(file: string, value: object): void {
  writeFileSync(join(projectRoot, file), `${JSON.stringify(value, null, 2)}\n`)
}

/** Without a key of the maker's a build trusts one whose private half was never kept: it takes no release. */
function writeReleaseKey(file: string): void {
  if (releaseKey) cpSync(releaseKey, file)
  else if (!existsSync(file)) {
    const { publicKey } = generateKeyPairSync('ed25519')
    writeFileSync(file, publicKey.export({ type: 'spki', format: 'pem' }))
  }
}
