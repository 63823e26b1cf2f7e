/*
 * Answers a `warm` request with `ready` once the PDF runtime is loaded, and an export request with
 * `progress` replies followed by `complete`. A failure of either becomes an `error` reply.
 */
import { switchLanguage } from '../language/switch-language.ts'
import { EXPORT_FAILURE, type PdfWorkerReply, type PdfWorkerRequest } from './export-messages.ts'
import { preloadPdfRuntime, renderReportParts } from './report-parts.ts'

const post = (reply: PdfWorkerReply) => self.postMessage(reply)

async function answer(request: PdfWorkerRequest): Promise<PdfWorkerReply> {
  if (request.type === 'warm') {
    await preloadPdfRuntime()
    return { type: 'ready' }
  }
  const { order, materials, options, language } = request
  // Must finish before rendering, which translates texts as it makes the blocks.
  await switchLanguage(language)
  const bundle = await renderReportParts(order, materials, options, progress =>
    post({ type: 'progress', progress }),
  )
  return { type: 'complete', bundle }
}

self.onmessage = ({ data }: MessageEvent<PdfWorkerRequest>) => {
  answer(data).then(post, error =>
    post({ type: 'error', message: error instanceof Error ? error.message : EXPORT_FAILURE }),
  )
}
