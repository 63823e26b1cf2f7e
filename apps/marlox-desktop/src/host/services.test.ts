import { EventEmitter } from 'node:events'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

const disk = vi.hoisted(() => ({ freeBytes: 1e9 }))
vi.mock('node:fs', async importOriginal => ({
  ...(await importOriginal<typeof import('node:fs')>()),
  statSync: () => ({ size: 100e6 }),
  statfsSync: () => ({ blocks: 1, bavail: disk.freeBytes, bsize: 1 }),
}))

import type { Shell } from '../shell/shell.ts'
import { openServices } from './services.ts'

/** What each started process was given, and the last one of them. */
let given: { module: string; args: string[]; environment: unknown }[]
let service: EventEmitter
let logged: unknown[]
let services: ReturnType<typeof openServices>

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(process.stdout, 'write').mockReturnValue(true)
  given = []
  logged = []
  const shell: Partial<Shell> = {
    startService(module, args, { environment }) {
      given.push({ module, args, environment })
      const started = new EventEmitter()
      service = started
      return {
        onMessage: f => void started.on('message', f),
        onOutput: f => void started.on('output', f),
        onExit: f => void started.on('exit', f),
        kill: () => void started.emit('exit', null),
      }
    },
  }
  services = openServices(shell as Shell, '/host', message => logged.push(message))
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const startLocalData = () => services.startLocalData('/site', ['/a.sqlite'], '/index.sqlite', 'secret')

test('the token of the local data service stands in no list of processes', async () => {
  const port = startLocalData()
  service.emit('output', 'Local request: no')
  service.emit('message', { port: 4100 })
  expect(await port).toBe(4100)
  expect(given).toEqual([
    {
      module: '/host/local-service.js',
      args: ['/site', '["/a.sqlite"]', '/index.sqlite'],
      environment: { MARLOX_LOCAL_TOKEN: 'secret' },
    },
  ])
  expect(logged).toEqual(['Local request: no'])
})

test('a local data service has 40 seconds to start', async () => {
  const failure = expect(startLocalData()).rejects.toThrow('Local service timeout')
  await vi.advanceTimersByTimeAsync(40_000)
  await failure
})

test('only a local data service that ends by itself is reported as lost', async () => {
  const lost = vi.fn()
  services.onLocalDataLost(lost)
  for (const end of [() => service.emit('exit', 134), () => services.kill()]) {
    const port = startLocalData()
    service.emit('message', { port: 4100 })
    await port
    end()
  }
  expect(logged).toEqual(['Local service exited 134; pages are unavailable until a restart'])
  expect(lost).toHaveBeenCalledOnce()
})

test('no search index is made that would fill the disk', () => {
  disk.freeBytes = 300e6
  services.startIndexing('/site', '/a.sqlite', '/index.sqlite')
  disk.freeBytes = 1e9
  expect(given).toEqual([])
  expect(logged).toEqual(['No room for a search index; direct search remains available'])
})

test('the log tells how far the search index is, and why it stopped', () => {
  const startIndexing = () => services.startIndexing('/site', '/a.sqlite', '/index.sqlite')
  startIndexing()
  for (const rows of [1_000, 25_000, 26_000])
    service.emit('message', { status: 'building', rows, total: 26_500 })
  service.emit('message', { status: 'ready', rows: 26_500, total: 26_500 })
  service.emit('exit', 0)
  startIndexing()
  service.emit('exit', 7)
  startIndexing()
  services.kill()
  expect(logged).toEqual([
    'Search index {"status":"building","rows":25000,"total":26500}',
    'Search index {"status":"ready","rows":26500,"total":26500}',
    'Search indexing stopped 7; direct search remains available',
  ])
})
