import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { type Browser, type BrowserContextOptions, chromium, type Page } from 'playwright-core'
import { build, createServer, type InlineConfig, preview, type ViteDevServer } from 'vite'
import { chromiumPath } from '../../apps/marlox-desktop/src/shell/chromium-path.ts'

export const projectRoot = fileURLToPath(new URL('../../', import.meta.url))

export async function launchBrowser(): Promise<Browser> {
  const executablePath = chromiumPath()
  if (!executablePath) throw new Error('Chromium is not installed')
  return chromium.launch({
    executablePath,
    args: [
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-sync',
      '--no-first-run',
    ],
  })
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
    server: { host: '127.0.0.1', port: 0, hmr: false, fs: { allow: [projectRoot] }, ...options.vite?.server },
  })
  await server.listen()
  const browser = await launchBrowser()
  const context = await browser.newContext({ viewport: { width: 1440, height: 960 }, ...options.context })
  const page = await context.newPage()
  const address = server.resolvedUrls?.local[0] ?? server.resolvedUrls?.network[0] ?? ''
  await page.goto(new URL(options.path ?? '', address).href)
  return {
    page,
    server,
    address,
    async close() {
      await browser.close()
      await server.close()
      rmSync(cacheDir, { recursive: true })
    },
  }
}

export interface BuiltPage {
  browser: Browser
  /** Address of the page, with a trailing slash. */
  address: string
  close(): Promise<void>
}

/** Builds a tool's page, which opens much faster than its sources do, and serves it to a real browser. */
export async function serveBuiltPage(folder: string): Promise<BuiltPage> {
  const outDir = mkdtempSync(join(tmpdir(), 'marlox-page-'))
  const settings = { root: join(projectRoot, folder), logLevel: 'error' } as const
  await build({ ...settings, build: { outDir, emptyOutDir: true, chunkSizeWarningLimit: 4000 } })
  const server = await preview({ ...settings, build: { outDir }, preview: { host: '127.0.0.1', port: 0 } })
  const browser = await launchBrowser()
  return {
    browser,
    address: server.resolvedUrls!.local[0]!,
    async close() {
      await browser.close()
      await server.close()
      rmSync(outDir, { recursive: true })
    },
  }
}
