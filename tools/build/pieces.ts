import { generateKeyPairSync, hash } from 'node:crypto'
import { cpSync, existsSync, globSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { applications } from '@marlox/product-shell/applications'
import { writeDesktopAssets } from '@marlox/ui/desktop-assets'
import { UPDATE_FEED } from '../../apps/marlox-desktop/src/core.ts'
import { buildDataset } from '../../apps/settlement-api/src/dataset/build-dataset.ts'
import { copyRuntimeReference, isFrozen } from '../../apps/settlement-api/src/dataset/prepare-runtime.ts'
import { projectRoot, runPackage } from '../project.ts'
import { bundleModule, bundlePage, bundleScript } from './bundle.ts'
import { noticesOf, packagedSources } from './notices.ts'
import { pageSettings, portalHost, releaseKey } from './settings.ts'
import type { Step } from './stale.ts'

const RELEASE = 'dist/app'
const SITE = `${RELEASE}/site`
const pageBuild = JSON.stringify(pageSettings)

function page(name: string, folder: string, output: string): Step {
  return {
    name,
    inputs: [folder],
    settings: pageBuild,
    output: `${SITE}/${output}/index.html`,
    make: () => bundlePage(folder, `${SITE}/${output}`),
  }
}

export const referencePiece: Step = {
  name: 'settlement reference with its database',
  inputs: [
    'apps/settlement-reference',
    'apps/settlement-api',
    'data/settlements.json',
    'data/sp131-climate.json',
    'data/load-districts.json',
    'data/road-zones.json',
  ],
  // A frozen dataset is not that of the lists, whatever they hold.
  settings: JSON.stringify([pageSettings, isFrozen()]),
  output: `${SITE}/database/settlements.sqlite`,
  async make() {
    await buildDataset(join(projectRoot, SITE, 'database'))
    await bundlePage('apps/settlement-reference', `${SITE}/reference`)
    await copyRuntimeReference(join(projectRoot, SITE, 'reference'))
  },
}

/** The release tree, piece by piece; no piece needs another. */
export const pieces: Step[] = [
  {
    name: 'host',
    inputs: ['apps/marlox-desktop'],
    settings: portalHost,
    output: `${RELEASE}/main-chromium.js`,
    async make() {
      const external = ['electron', 'playwright-core']
      for (const entry of ['main', 'main-chromium', 'local-service', 'search-index-service']) {
        await bundleModule(`apps/marlox-desktop/src/${entry}.ts`, RELEASE, external)
      }
      await bundleModule('apps/marlox-desktop/src/preload.ts', RELEASE, external, 'cjs')
      // The launcher that is installed beside the release is made of it.
      const notices = noticesOf([join(projectRoot, 'node_modules/node/bin/node')])
      writeFileSync(join(projectRoot, RELEASE, 'node.licenses.txt'), notices)
    },
  },
  {
    name: 'settlement database modules',
    inputs: ['apps/settlement-api'],
    output: `${SITE}/api/repository.js`,
    async make() {
      for (const entry of ['repository', 'search/build-search-index']) {
        await bundleModule(`apps/settlement-api/src/${entry}.ts`, `${SITE}/api`)
      }
    },
  },
  referencePiece,
  {
    name: 'portal',
    inputs: ['apps/portal'],
    settings: pageBuild,
    output: `${SITE}/portal/package.json`,
    async make() {
      await runPackage('next', ['build'], {
        cwd: join(projectRoot, 'apps/portal'),
        stdio: ['ignore', 'ignore', 'inherit'],
      })
      const from = join(projectRoot, 'apps/portal/dist')
      const to = join(projectRoot, SITE, 'portal')
      const packages = join(from, 'standalone/node_modules')
      const filter = (file: string) => !file.endsWith('.map')
      rmSync(to, { recursive: true, force: true })
      cpSync(join(from, 'standalone/apps/portal'), to, { recursive: true, filter })
      cpSync(packages, join(to, 'node_modules'), { recursive: true })
      cpSync(join(from, 'static'), join(to, 'dist/static'), { recursive: true, filter })
      cpSync(join(projectRoot, 'apps/portal/public'), join(to, 'public'), { recursive: true })
      const maps = globSync('{server,static}/**/*.map', { cwd: from })
      const bundled = maps.flatMap(map => packagedSources(join(from, map)))
      const copied = globSync('**/*', { cwd: packages }).map(file => join(projectRoot, 'node_modules', file))
      writeFileSync(join(to, 'licenses.txt'), noticesOf([...bundled, ...copied]))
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
    output: `${SITE}/calculator-shell/product-header.js`,
    async make() {
      await bundleScript('packages/product-shell/src/header/product-header.ts', `${SITE}/calculator-shell`)
      const products = join(projectRoot, 'packages/product-shell/src/products.json')
      cpSync(products, join(projectRoot, SITE, 'calculator-shell/products.json'))
    },
  },
  {
    name: 'fonts',
    inputs: ['packages/ui/src/fonts'],
    output: `${SITE}/desktop-assets/fonts/fonts.css`,
    async make() {
      writeDesktopAssets(join(projectRoot, SITE, 'desktop-assets'))
    },
  },
]

/** Writes the small files that name the release and its parts. */
export function writeConfiguration(): void {
  const { version } = readObject('package.json')
  const database = readFileSync(join(projectRoot, SITE, 'database/settlements.sqlite'))
  writeObject(`${RELEASE}/desktop-config.json`, {
    version,
    feed: portalHost ? UPDATE_FEED : null,
    databaseHash: hash('sha256', database),
    sourceRelease: readObject(`${SITE}/database/dataset.json`).referenceVersion,
  })
  // Tells the window system what to start.
  const { name, productName, type, main } = readObject('apps/marlox-desktop/package.json')
  writeObject(`${RELEASE}/package.json`, { name, productName, version, type, main })
  writeObject(`${SITE}/applications.json`, applications())
  writeReleaseKey(join(projectRoot, RELEASE, 'public-key.pem'))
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
