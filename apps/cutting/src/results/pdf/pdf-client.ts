import {
  EXPORT_FAILURE,
  type PdfBundle,
  type PdfExportProgress,
  type PdfExportRequest,
  type PdfWorkerReply,
  type PdfWorkerRequest,
} from '../../report/export-messages.ts'

let warmWorker: Worker | undefined

function createWorker(): Worker {
  return new Worker(new URL('../../report/pdf.worker.ts', import.meta.url), { type: 'module' })
}

/** Starts the worker of the next export ahead. The result ends that worker, unless an export has taken it. */
export function warmPdfWorker(): () => void {
  const worker = warmWorker ?? createWorker()
  const release = () => {
    if (warmWorker !== worker) return
    warmWorker = undefined
    worker.terminate()
  }
  if (!warmWorker) {
    warmWorker = worker
    worker.onerror = release
    worker.onmessage = ({ data }: MessageEvent<PdfWorkerReply>) => {
      if (data.type === 'error') release()
    }
    worker.postMessage({ type: 'warm' } satisfies PdfWorkerRequest)
  }
  return release
}

/** Every export has a worker of its own, so that cancelling can end it in the middle of a page. */
export function exportPdf(
  request: PdfExportRequest,
  onProgress: (progress: PdfExportProgress) => void,
  signal: AbortSignal,
): Promise<PdfBundle> {
  const worker = warmWorker ?? createWorker()
  warmWorker = undefined
  return new Promise((resolve, reject) => {
    const finish = () => {
      worker.terminate()
      signal.removeEventListener('abort', cancel)
    }
    const fail = (error: Error) => {
      finish()
      reject(error)
    }
    const cancel = () => fail(new DOMException('Cancelled', 'AbortError'))
    if (signal.aborted) return cancel()
    signal.addEventListener('abort', cancel)
    worker.onerror = () => fail(new Error(EXPORT_FAILURE))
    worker.onmessage = ({ data }: MessageEvent<PdfWorkerReply>) => {
      if (data.type === 'progress') onProgress(data.progress)
      if (data.type === 'error') fail(new Error(data.message))
      if (data.type === 'complete') {
        finish()
        resolve(data.bundle)
      }
    }
    worker.postMessage(request)
  })
}
