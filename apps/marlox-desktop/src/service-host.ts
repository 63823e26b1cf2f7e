/** How a service process speaks with the host that started it, under either window system. */

interface ParentPort {
  on(event: 'message', f: (event: { data: unknown }) => void): void
  postMessage(value: unknown): void
}

const { parentPort } = process as { parentPort?: ParentPort }

export function postToHost(value: unknown): void {
  if (parentPort) parentPort.postMessage(value)
  else process.send!(value)
}

export function onHostMessage(f: (message: unknown) => void): void {
  if (parentPort) {
    parentPort.on('message', event => f(event.data))
  } else {
    process.on('message', f)
    // A service must not outlive its host.
    process.on('disconnect', () => process.exit())
  }
}
