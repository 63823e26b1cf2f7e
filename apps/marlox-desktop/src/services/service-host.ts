/** How a service process speaks with the host that started it, under either window system. */

import { inspect } from 'node:util'

interface ParentPort {
  on(event: 'message', f: (event: { data: unknown }) => void): void
  postMessage(value: unknown): void
}

const { parentPort } = process as { parentPort?: ParentPort }

// A service must not outlive its host, not even one that is still about to start.
if (!parentPort) process.on('disconnect', () => process.exit())

/** Resolves once the message has left this process. */
export async function postToHost(value: unknown): Promise<void> {
  if (parentPort) parentPort.postMessage(value)
  else await new Promise(resolve => process.send!(value, resolve))
}

export function onHostMessage(f: (message: unknown) => void): void {
  if (parentPort) parentPort.on('message', event => f(event.data))
  else process.on('message', f)
}

/** Ends the process once its host could read why. */
export function endWithFailure(error: unknown): void {
  process.stderr.write(`${inspect(error)}\n`, () => process.exit(1))
}
