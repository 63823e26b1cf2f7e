import type { CalculationReply, CalculationRequest, EditorStoreApi } from '@marlox/ventilation-core'

/**
 * Calculates in a worker of its own, and on the page where that fails; throws when both do. What was calculated
 * for a document that has been edited since is dropped.
 */
export async function runCalculation(editor: EditorStoreApi): Promise<void> {
  const { project, calculationRevision, applyCalculation, calculate } = editor.getState()
  // The pictures would be copied to the worker, by the megabyte, for nothing.
  const request = { project: { ...project, underlays: [] }, calculationRevision }
  const reply = await askWorker(request).catch(() => undefined)
  if (reply?.ok) applyCalculation(reply.result, reply.clashes, reply.calculationRevision)
  else if (editor.getState().calculationRevision === calculationRevision) calculate()
}

async function askWorker(request: CalculationRequest): Promise<CalculationReply> {
  const worker = new Worker(new URL('../../workers/calculation.worker.ts', import.meta.url), {
    type: 'module',
  })
  try {
    return await new Promise((resolve, reject) => {
      worker.onmessage = event => resolve(event.data)
      worker.onerror = reject
      worker.onmessageerror = reject
      worker.postMessage(request)
    })
  } finally {
    worker.terminate()
  }
}
