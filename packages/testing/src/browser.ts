import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromiumPath } from '@marlox/chromium-path'
import {
  type Browser,
  type BrowserContext,
  type BrowserContextOptions,
  chromium,
  type LaunchOptions,
  type Page,
} from 'playwright-core'
import { type Connect, createServer, type InlineConfig, preview, type ViteDevServer } from 'vite'
import { builtPage, projectRoot } from './page-builds.ts'

function launchOptions(switches: string[]): LaunchOptions {
  const executablePath = chromiumPath()
  if (!executablePath) throw new Error('Chromium is not installed')
  return {
    executablePath,
    args: [
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-sync',
      '--no-first-run',
      ...switches,
    ],
  }
}

export async function launchBrowser(switches: string[] = []): Promise<Browser> {
  return chromium.launch(launchOptions(switches))
}

/** A browser that keeps what its pages store in the given folder, for the next one started on it. */
export async function launchProfile(folder: string): Promise<BrowserContext> {
  return chromium.launchPersistentContext(folder, launchOptions([]))
}

export interface ServedPage {
  page: Page
  server: ViteDevServer
  /** Address of the served folder, with a trailing slash. */
  address: string
  close(): Promise<void>
}

/**
 * Serves a folder of the project with the development server and opens a page of it in a real browser.
 * `folder` holds the page (and its `vite.config.ts`, if it has one); nothing needs to be built.
 */
export async function openServedPage(
  folder: string,
  options: { path?: string; context?: BrowserContextOptions; vite?: InlineConfig } = {},
): Promise<ServedPage> {
  // Servers that run side by side would spoil a shared cache of prepared packages.
  const cacheDir = mkdtempSync(join(tmpdir(), 'marlox-cache-'))
  const server = await createServer({
    root: `${projectRoot}${folder}`,
    cacheDir,
    logLevel: 'error',
    ...options.vite,
    server: {
      host: '127.0.0.1',
      port: 0,
      hmr: false,
      watch: null,
      fs: { allow: [projectRoot] },
      ...options.vite?.server,
    },
  })
  await server.listen()
  const browser = await launchBrowser()
  const context = await browser.newContext({ viewport: { width: 1440, height: 960 }, ...options.context })
  const page = await context.newPage()
  const address = server.resolvedUrls?.local[0] ?? server.resolvedUrls?.network[0] ?? ''
  // The first opening waits for the packages to be prepared; the test's own limit bounds it.
  await page.goto(new URL(options.path ?? '', address).href, { timeout: 0 })
  return {
    page,
    server,
    address,
    async close() {
      await browser.close()
      await server.close()
      // Packages that no page asked for may still be being written.
      rmSync(cacheDir, { recursive: true, force: true, maxRetries: 10 })
    },
  }
}

export interface BuiltPage {
  browser: Browser
  /** Address of the page, with a trailing slash. */
  address: string
  close(): Promise<void>
}

/**
 * Serves a tool's built page, which opens much faster than its sources do, to a real browser. Every request first
 * goes to the `service`, if there is one.
 */
export async function serveBuiltPage(
  folder: string,
  service?: Connect.NextHandleFunction,
): Promise<BuiltPage> {
  const server = await preview({
    root: join(projectRoot, folder),
    logLevel: 'error',
    plugins: service && [
      { name: 'service', configurePreviewServer: ({ middlewares }) => void middlewares.use(service) },
    ],
    build: { outDir: await builtPage(folder) },
    preview: { host: '127.0.0.1', port: 0 },
  })
  const browser = await launchBrowser()
  return {
    browser,
    address: server.resolvedUrls!.local[0]!,
    async close() {
      await browser.close()
      await server.close()
    },
  }
}
