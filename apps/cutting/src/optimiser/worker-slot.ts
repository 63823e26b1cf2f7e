/** A worker started ahead of need, so that a calculation does not wait for its start. */
let prewarmed: Worker | undefined

function createOptimizerWorker(): Worker {
  return new Worker(new URL('./cutting.worker.ts', import.meta.url), { type: 'module' })
}

/** Fills the slot. The returned function ends this worker, unless a run has taken it. */
export function prewarmOptimizerWorker(): () => void {
  if (prewarmed) return () => {}
  const worker = createOptimizerWorker()
  const release = () => {
    if (prewarmed !== worker) return
    worker.terminate()
    prewarmed = undefined
  }
  prewarmed = worker
  worker.onerror = release
  return release
}

/** A worker for one calculation; the taker sets its handlers and ends it. */
export function takeOptimizerWorker(): Worker {
  const worker = prewarmed ?? createOptimizerWorker()
  prewarmed = undefined
  worker.onerror = null
  return worker
}
