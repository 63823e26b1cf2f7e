import { globSync, readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'
import type { Plugin } from 'vite'

const PACKAGE_FOLDER = dirname(createRequire(import.meta.url).resolve('pdfjs-dist/package.json'))

/**
 * A plugin of the page builder: puts the character maps, fonts and image decoders that scanned and foreign
 * documents need into the folder `pdf/` of a page.
 */
export function pdfResources(): Plugin {
  const files = new Map(
    globSync('{cmaps,iccs,standard_fonts,wasm}/*', { cwd: PACKAGE_FOLDER })
      // The engine for scripts in documents, which are never run.
      .filter(file => !/quickjs/i.test(file))
      .map(file => [`pdf/${file.replaceAll('\\', '/')}`, join(PACKAGE_FOLDER, file)]),
  )
  return {
    name: 'marlox-pdf-resources',
    configureServer({ config, middlewares }) {
      middlewares.use((request, response, next) => {
        const file = files.get(request.url!.slice(config.base.length))
        if (file) response.end(readFileSync(file))
        else next()
      })
    },
    generateBundle() {
      for (const [fileName, file] of files)
        this.emitFile({ type: 'asset', fileName, source: readFileSync(file) })
    },
  }
}
