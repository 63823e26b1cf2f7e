import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { createInterface } from 'node:readline'
import { projectRoot } from './project.ts'

/** Serves a settlement database on loopback, at the latest until this process ends. */
export async function startSettlementApi(
  database: string,
  searchFolder?: string,
): Promise<{ origin: string; stop(): Promise<void> }> {
  const api = spawn(process.execPath, ['apps/settlement-api/src/web/server.ts', database], {
    cwd: projectRoot,
    env: { SETTLEMENT_SEARCH_DIR: searchFolder, ...process.env, PORT: '0' },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  const ended = once(api, 'exit')
  async function stop() {
    api.kill()
    await ended
  }
  process.on('exit', stop)
  for await (const line of createInterface(api.stdout)) {
    return { origin: `http://127.0.0.1:${line.split(' ').at(-1)}`, stop }
  }
  throw new Error('The settlement API did not start')
}
