// Opens one tool from its sources, with hot reload and the real settlement routes: `npm run dev thermal`.
import { spawn } from 'node:child_process'
import { globSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { createInterface } from 'node:readline'
import { createServer } from 'vite'
import { hasDisplay } from '../apps/marlox-desktop/src/shell/dialogs.ts'
import { runtimeDatabase, runtimeReference } from '../apps/settlement-api/src/dataset/runtime-paths.ts'
import { referencePiece } from './build/pieces.ts'
import { makeIfStale } from './build/stale.ts'
import { projectRoot } from './project.ts'

const tools = globSync('apps/*/index.html', { cwd: projectRoot }).map(page => basename(dirname(page)))
const [tool = ''] = process.argv.slice(2)
if (!tools.includes(tool)) {
  console.error(`Name one of the tools: ${tools.join(', ')}`)
  process.exit(1)
}

await makeIfStale(referencePiece)
const server = await createServer({
  root: join(projectRoot, 'apps', tool),
  // The reference reads its maps and documents from its own folder.
  ...(tool === 'settlement-reference' && { publicDir: runtimeReference }),
  server: { open: hasDisplay(), proxy: { '/api/settlements': await startSettlementApi() } },
})
await server.listen()
server.printUrls()

/** Gives its address; it ends with this process. */
async function startSettlementApi(): Promise<string> {
  const api = spawn(process.execPath, ['apps/settlement-api/src/web/server.ts', runtimeDatabase], {
    cwd: projectRoot,
    env: { ...process.env, PORT: '0' },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  process.on('exit', () => api.kill())
  for await (const line of createInterface(api.stdout)) return `http://127.0.0.1:${line.split(' ').at(-1)}`
  throw new Error('The settlement API did not start')
}
