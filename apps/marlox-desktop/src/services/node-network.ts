/**
 * Keeps a service process on the loopback interface. It must be loaded before anything else: whatever comes
 * after it can neither reach another machine nor start a program or a thread past it.
 */
import childProcess from 'node:child_process'
import dgram from 'node:dgram'
import dns from 'node:dns'
import { syncBuiltinESMExports } from 'node:module'
import net from 'node:net'
import workerThreads from 'node:worker_threads'

type Operation = (this: unknown, ...args: unknown[]) => unknown
type Facility = Record<string, unknown>

const LOOPBACK = new Set<unknown>(['127.0.0.1', '::1', 'localhost'])

/** Puts an operation that always fails in the place of the named ones. */
function refuse(facility: object, names: string[], message: string): void {
  for (const name of names) {
    ;(facility as Facility)[name] = function refused() {
      throw new Error(message)
    }
  }
}

/** The host that a connect call names, or null when it names a local socket or pipe. */
function connectTarget(args: unknown[]): unknown {
  // `net.connect` hands its own arguments over as one list.
  const [target, host] = Array.isArray(args[0]) ? args[0] : args
  if (typeof target === 'string') return null
  if (typeof target !== 'object' || target === null) return typeof host === 'string' ? host : 'localhost'
  return target.path ? null : (target.host ?? 'localhost')
}

const connect = net.Socket.prototype.connect as Operation
;(net.Socket.prototype as unknown as Facility).connect = function (this: unknown, ...args: unknown[]) {
  if (!LOOPBACK.has(connectTarget(args))) throw new Error('Local service internet access denied')
  return connect.apply(this, args)
}

const lookup = dns.lookup as unknown as Operation
const lookupPromise = dns.promises.lookup as unknown as Operation
for (const resolver of [dns, dns.promises, dns.Resolver.prototype, dns.promises.Resolver.prototype]) {
  const queries = Object.getOwnPropertyNames(resolver).filter(name =>
    /^(?:resolve|reverse|lookup)/.test(name),
  )
  refuse(resolver, queries, 'Local service DNS denied')
}
const denyLookup = dns.lookup as unknown as Operation
;(dns as unknown as Facility).lookup = function (this: unknown, ...args: unknown[]) {
  return (LOOPBACK.has(args[0]) ? lookup : denyLookup).apply(this, args)
}
;(dns.promises as unknown as Facility).lookup = async function (this: unknown, ...args: unknown[]) {
  return (LOOPBACK.has(args[0]) ? lookupPromise : denyLookup).apply(this, args)
}

refuse(dgram.Socket.prototype, ['send', 'connect'], 'Local service UDP denied')
refuse(dgram, ['createSocket', 'Socket'], 'Local service UDP denied')

refuse(
  childProcess,
  ['exec', 'execSync', 'execFile', 'execFileSync', 'spawn', 'spawnSync', 'fork'],
  'Local service child processes denied',
)
refuse(workerThreads, ['Worker'], 'Local service worker threads denied')

syncBuiltinESMExports()
