/*
 * Builds the settlement page into a temporary folder, serves it and starts a browser for tests to
 * open it with.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Browser } from 'playwright-core'
import { build, preview } from 'vite'
import { launchBrowser, projectRoot } from '../../../tests/support/browser.ts'

export interface BuiltPage {
  browser: Browser
  address: string
  close(): Promise<void>
}

/** Builds the page, which opens much faster than its sources do, and serves it. */
export async function serveBuiltPage(): Promise<BuiltPage> {
  const outDir = mkdtempSync(join(tmpdir(), 'reference-page-'))
  const settings = { root: `${projectRoot}apps/settlement-reference`, logLevel: 'error' } as const
  await build({ ...settings, build: { outDir, emptyOutDir: true } })
  // Port 0 lets the system choose a free one, so the address has to be read from the server
  // afterwards.
  const server = await preview({ ...settings, build: { outDir }, preview: { host: '127.0.0.1', port: 0 } })
  const browser = await launchBrowser()
  return {
    browser,
    address: server.resolvedUrls!.local[0]!,
    // The caller must call this. The server stops before the folder it serves from is removed.
    async close() {
      await browser.close()
      await server.close()
      rmSync(outDir, { recursive: true })
    },
  }
}
