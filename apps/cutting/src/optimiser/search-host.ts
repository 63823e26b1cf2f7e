import type { SearchHost } from '@marlox/cutting-core/optimiser'

/**
 * Gives the event loop its turn through a message to itself: timers of no delay are held back for
 * milliseconds, which would leave the worker idle for a third of the time.
 */
export function createSearchHost(): SearchHost {
  const { port1, port2 } = new MessageChannel()
  let resume: (() => void) | undefined
  port1.onmessage = () => resume?.()
  return {
    now: () => performance.now(),
    turn: () =>
      new Promise(resolve => {
        resume = resolve
        port2.postMessage(null)
      }),
  }
}
