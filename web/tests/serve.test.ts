import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import { projectRoot } from '@marlox/testing'
import { expect, onTestFinished, test } from 'vitest'
import { startWebHost } from '../host.ts'
import { libraryClient, member, project, signInKey } from './testing/test-site.ts'

/** Runs what `npm run web` runs after its build, until `visit` is done. */
async function whileServed(settings: object, visit: (origin: string) => Promise<void>): Promise<void> {
  const server = spawn(process.execPath, ['web/serve.ts'], {
    cwd: projectRoot,
    env: { ...process.env, PORT: '0', ...settings },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  const ended = once(server, 'close')
  try {
    const [line] = await once(createInterface(server.stdout), 'line')
    await visit(line.split(' ').at(-1))
  } finally {
    server.kill('SIGINT')
    await ended
  }
}

test('the served site keeps its data between runs, and has no key of its own', async () => {
  const dataFolder = mkdtempSync(join(tmpdir(), 'marlox-web-'))
  onTestFinished(() => rmSync(dataFolder, { recursive: true }))
  const site = await startWebHost({ dataFolder, signInKey })
  const { token, save } = await member(site)
  const document = project()
  await save(document)
  await site.close()

  await whileServed({ MARLOX_WEB_DATA: dataFolder, SIGN_IN_KEY: undefined }, async origin => {
    expect((await libraryClient(origin, token).ask('GET')).status).toBe(401)
  })
  await whileServed({ MARLOX_WEB_DATA: dataFolder, SIGN_IN_KEY: signInKey }, async origin => {
    expect(new URL(origin).hostname).toBe('127.0.0.1')
    expect((await libraryClient(origin, token).ask('GET', `/${document.id}`)).body.project).toEqual(document)
  })
})
