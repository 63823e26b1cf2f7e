import type { SectionReply, SectionRequest } from '@marlox/underfloor-core'
import { createSectionEngine } from '@marlox/underfloor-core/engine'

const engine = createSectionEngine()

async function onSectionRequest({ data }: MessageEvent<SectionRequest>): Promise<void> {
  const arrival = performance.now()
  const { key, input, targetSurfaceC, selection } = data
  try {
    const answer = await engine(input, targetSurfaceC, selection)
    postMessage({ key, ...answer, elapsedMs: performance.now() - arrival } satisfies SectionReply)
  } catch {
    postMessage({ key, issue: 'Не удалось рассчитать тепловой разрез' } satisfies SectionReply)
  }
}

addEventListener('message', onSectionRequest)
