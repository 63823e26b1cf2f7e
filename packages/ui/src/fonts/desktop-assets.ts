import { cpSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { basename, join } from 'node:path'
import { FALLBACK_FACES, FONT_FACES } from './font-faces.ts'

const { resolve } = createRequire(import.meta.url)

/** Where every page of the suite finds the fonts. */
const FONTS_PATH = '/desktop-assets/fonts/'

/** The style sheet that declares the suite's fonts; their files lie beside it. */
function fontsStyleSheet(): string {
  const faces = FONT_FACES.map(
    face => `@font-face {
  font-family: '${face.family}';
  font-style: normal;
  font-weight: ${face.weight};
  font-display: swap;
  src: url('./${basename(face.file)}') format('woff2');
  unicode-range: ${face.range};
}
`,
  )
  return faces.join('') + FALLBACK_FACES
}

/** Writes `fonts/fonts.css`, the font files and their licences into the folder served as `/desktop-assets/`. */
export function writeDesktopAssets(folder: string): void {
  const target = join(folder, 'fonts')
  mkdirSync(target, { recursive: true })
  writeFileSync(join(target, 'fonts.css'), fontsStyleSheet())
  for (const [name, file] of fontFiles()) cpSync(file, join(target, name))
  for (const packageFolder of new Set(FONT_FACES.map(face => packageOf(face.file)))) {
    const licence = packageFolder === 'inter-ui' ? 'LICENSE.txt' : 'LICENSE'
    cpSync(resolve(`${packageFolder}/${licence}`), join(target, `${basename(packageFolder)}-license.txt`))
  }
}

/** A plugin for the servers of the page builder: gives the fonts the address that they have in the program. */
export function serveDesktopAssets() {
  const files = fontFiles()
  const answer: Middleware = (request, response, next) => {
    const name = request.url?.startsWith(FONTS_PATH) && request.url.slice(FONTS_PATH.length).split('?')[0]
    const file = name && files.get(name)
    if (name === 'fonts.css') respond(response, 'text/css', fontsStyleSheet())
    else if (file) respond(response, 'font/woff2', readFileSync(file))
    else next()
  }
  const serve = (server: PageServer) => {
    server.middlewares.use(answer)
  }
  return { name: 'marlox-desktop-assets', configureServer: serve, configurePreviewServer: serve }
}

interface PageServer {
  middlewares: { use(handle: Middleware): void }
}

interface Response {
  setHeader(name: string, value: string): unknown
  end(body: string | Uint8Array): unknown
}

type Middleware = (request: { url?: string }, response: Response, next: () => void) => void

function respond(response: Response, type: string, body: string | Uint8Array): void {
  response.setHeader('content-type', type)
  response.end(body)
}

function fontFiles(): Map<string, string> {
  return new Map(FONT_FACES.map(face => [basename(face.file), resolve(face.file)]))
}

function packageOf(file: string): string {
  return file
    .split('/')
    .slice(0, file.startsWith('@') ? 2 : 1)
    .join('/')
}
