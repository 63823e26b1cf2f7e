import { execFile, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { type AddressInfo, createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import { promisify } from 'node:util'
import { projectRoot } from '@marlox/testing'
import { expect, onTestFinished, test } from 'vitest'
import { startWebHost } from '../host.ts'
import { libraryClient, member, project, signInKey } from './testing/test-site.ts'

const SERVE = `import { run } from './tools/project.ts'
await run(process.execPath, ['web/serve.ts'])`

/** Does what `npm run web` does after its build, until `visit` is done. */
async function whileServed(settings: object, visit: (origin: string) => Promise<void>): Promise<void> {
  const server = spawn(process.execPath, ['--input-type=module', '--eval', SERVE], {
    cwd: projectRoot,
    env: { ...process.env, PORT: '0', ...settings },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  // The output closes when the last process that writes there has ended.
  const ended = once(server, 'close')
  try {
    const [line] = await once(createInterface(server.stdout), 'line')
    await visit(line.split(' ').at(-1))
  } finally {
    server.kill()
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

test('a port in use is told in one line', async () => {
  const other = createServer().listen(0, '127.0.0.1')
  await once(other, 'listening')
  onTestFinished(() => void other.close())
  const { port } = other.address() as AddressInfo
  const dataFolder = mkdtempSync(join(tmpdir(), 'marlox-web-'))
  onTestFinished(() => rmSync(dataFolder, { recursive: true }))
  const env = { ...process.env, PORT: String(port), MARLOX_WEB_DATA: dataFolder }
  const serving = promisify(execFile)(process.execPath, ['web/serve.ts'], { cwd: projectRoot, env })
  await expect(serving).rejects.toMatchObject({
    code: 1,
    stderr: `Port ${port} is in use: name another one in PORT\n`,
  })
})
