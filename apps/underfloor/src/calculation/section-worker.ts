import type { WorkerProtocol } from '@marlox/product-shell/worker-client'
import type { SectionReply, SectionRequest } from '@marlox/underfloor-core'

export const SECTION_WORKER: WorkerProtocol<SectionRequest, SectionReply> = {
  start: () => new Worker(new URL('./underfloor-section.worker.ts', import.meta.url), { type: 'module' }),
  message: ({ key, input, selection }): SectionRequest => ({ key, input, selection }),
  answers: (reply, _id, request) => reply.key === request.key,
  deadline: { ms: 120_000, text: 'Фоновый расчёт превысил время ожидания' },
  texts: {
    replaced: 'Расчёт заменён новым запросом',
    crashed: 'Ошибка фонового расчёта',
    unreadable: 'Не удалось прочитать результат фонового расчёта',
    unavailable: () => 'Фоновый расчёт разреза недоступен',
  },
}
