/*
 * Checks the network lockdown from outside, in a child process, because the lockdown replaces
 * functions of Node's built-in modules for the whole process and would otherwise cripple the test
 * runner. The child gets its script as text and the lockdown's address and a port through the
 * environment. It tries each case in turn, notes "ok" or the error's message under the case's name
 * and prints the collection as one line of JSON. The test offers a server for the permitted cases
 * and compares that output with the full list of expected results.
 */
import { execFile } from 'node:child_process'
import { createServer } from 'node:net'
import { promisify } from 'node:util'
import { expect, test } from 'vitest'

/** Tries everything in a process that is locked down, with named imports taken before the lockdown ran. */
const attempts = `
  import { exec, execFile, execFileSync, execSync, fork, spawn, spawnSync } from 'node:child_process'
  import { createSocket, Socket as Datagram } from 'node:dgram'
  import dns, { lookup, lookupService, Resolver, resolve4, reverse } from 'node:dns'
  import promises from 'node:dns/promises'
  import { get } from 'node:https'
  import { connect, Socket } from 'node:net'
  import { Worker } from 'node:worker_threads'
  await import(process.env.LOCKDOWN)

  const port = Number(process.env.PORT)
  const reached = socket => new Promise((resolve, reject) =>
    socket.on('connect', () => resolve('ok')).on('error', reject))
  const found = name => new Promise((resolve, reject) =>
    lookup(name, error => error ? reject(error) : resolve('ok')))
  const cases = {
    'connect by port': () => reached(connect(port)),
    'connect to 127.0.0.1': () => reached(new Socket().connect(port, '127.0.0.1')),
    'fetch from localhost': () => fetch('http://localhost:' + port).then(() => 'ok'),
    'look up localhost': () => found('localhost'),
    'promise to look up localhost': () => promises.lookup('localhost').then(() => 'ok'),

    'connect to 127.0.0.2': () => reached(connect(port, '127.0.0.2')),
    'connect to LOCALHOST': () => reached(connect({ port, host: 'LOCALHOST' })),
    'connect to a path': () => reached(connect('/run/service.sock')),
    'connect to a path by options': () => reached(connect({ path: '/run/service.sock' })),
    'get a web page': () => reached(get('https://198.51.100.1/')),
    'fetch a web page': () => fetch('http://198.51.100.1/').catch(error => { throw error.cause }),

    'look up a name': () => found('example.org'),
    'promise to look up a name': () => promises.lookup('example.org'),
    'resolve': () => resolve4('localhost', () => {}),
    'reverse': () => reverse('127.0.0.1', () => {}),
    'look up a service': () => lookupService('127.0.0.1', 80, () => {}),
    'promise to resolve': () => promises.resolveTxt('example.org'),
    'ask a resolver': () => new Resolver().resolveMx('example.org', () => {}),
    'ask a promising resolver': () => new dns.promises.Resolver().resolve('example.org'),

    'create a datagram socket': () => createSocket('udp4'),
    'construct a datagram socket': () => new Datagram('udp4'),

    exec: () => exec('true'),
    execSync: () => execSync('true'),
    execFile: () => execFile('true'),
    execFileSync: () => execFileSync('true'),
    spawn: () => spawn('true'),
    spawnSync: () => spawnSync('true'),
    fork: () => fork('x.js'),
    'start a thread': () => new Worker('', { eval: true }),
  }
  const results = {}
  for (const [name, attempt] of Object.entries(cases)) {
    try { results[name] = await attempt() } catch (error) { results[name] = error.message }
  }
  console.log(JSON.stringify(results))
  process.exit()
`

// The permitted cases matter as much as the refused ones: a lockdown that blocked everything would
// fail here too.
test('a locked process reaches nothing but the loopback interface', async () => {
  // The plain connect cases need no more than an accepted connection; the fixed 204 is there for
  // fetch, which waits for a valid response. Without a host the server listens on all interfaces,
  // so it can be reached under the address that localhost resolves to.
  const server = createServer(socket => socket.end('HTTP/1.1 204 No Content\r\n\r\n')).listen(0)
  // With no host name to look up, listen() binds at once, and the port can be read without waiting
  // for the "listening" event.
  const { port } = server.address() as { port: number }
  // The input type lets the script use import and top-level await. The promise rejects when the
  // child exits with an error, so a crash while loading the lockdown fails the test before any
  // result is compared.
  const { stdout } = await promisify(execFile)(
    process.execPath,
    ['--input-type=module', '--eval', attempts],
    {
      env: {
        ...process.env,
        LOCKDOWN: new URL('./node-network.ts', import.meta.url).href,
        PORT: String(port),
      },
    },
  )
  server.close()

  // Builds the expected entries for one kind of refusal: refused('UDP', 'create a datagram
  // socket') gives that name the value "Local service UDP denied".
  const refused = (message: string, ...names: string[]) =>
    Object.fromEntries(names.map(name => [name, `Local service ${message} denied`]))
  expect(JSON.parse(stdout)).toEqual({
    'connect by port': 'ok',
    'connect to 127.0.0.1': 'ok',
    'fetch from localhost': 'ok',
    'look up localhost': 'ok',
    'promise to look up localhost': 'ok',
    ...refused(
      'internet access',
      'connect to 127.0.0.2',
      'connect to LOCALHOST',
      'connect to a path',
      'connect to a path by options',
      'get a web page',
      'fetch a web page',
    ),
    ...refused(
      'DNS',
      'look up a name',
      'promise to look up a name',
      'resolve',
      'reverse',
      'look up a service',
      'promise to resolve',
      'ask a resolver',
      'ask a promising resolver',
    ),
    ...refused('UDP', 'create a datagram socket', 'construct a datagram socket'),
    ...refused(
      'child processes',
      'exec',
      'execSync',
      'execFile',
      'execFileSync',
      'spawn',
      'spawnSync',
      'fork',
    ),
    ...refused('worker threads', 'start a thread'),
  })
})
