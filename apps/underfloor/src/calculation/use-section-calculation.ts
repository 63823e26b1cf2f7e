import { useWorkerReply } from '@marlox/product-shell/use-worker-reply'
import {
  lowerBoundaryOf,
  type SectionInput,
  type SectionReply,
  type SectionRequest,
  type SelectionRequest,
} from '@marlox/underfloor-core'
import { useEffect, useEffectEvent, useState } from 'react'
import { ResultCache, type SectionAnswer } from './result-cache.ts'
import { sectionCacheKey } from './section-input.ts'
import { SECTION_WORKER } from './section-worker.ts'

/** While it is busy it has nothing else: an earlier floor's figures are not shown. */
export interface SectionCalculation extends SectionAnswer {
  busy: boolean
}

interface CalculationOptions {
  selection?: SelectionRequest
  /** Forbids calculating, and is shown instead. */
  blockedIssue?: string
  /** Told when the request for a key has been posted, and when it is clear that none will be. */
  onWorkerRequest(cacheKey: string, isPosted: boolean): void
}

/** What is done for one key: the request as it stood when the key came up, or an answer that needs no worker. */
interface Cycle extends SectionRequest {
  cacheKey: string
  known?: SectionAnswer
}

const REST_MS = 120

const sectionResultCache = new ResultCache()

export function useSectionCalculation(
  input: SectionInput,
  { selection, blockedIssue, onWorkerRequest }: CalculationOptions,
): SectionCalculation {
  const cacheKey = sectionCacheKey(input, selection)
  const blocking = blockedIssue ?? lowerBoundaryOf(input).issue
  const key = `standalone:${cacheKey}:${blocking ?? ''}`
  const startCycle = (): Cycle => ({
    key,
    cacheKey,
    input,
    selection,
    known: blocking ? { issue: blocking } : sectionResultCache.get(cacheKey),
  })
  const [latest, setLatest] = useState(startCycle)
  const cycle = latest.key === key ? latest : startCycle()
  if (cycle !== latest) setLatest(cycle)

  const outcome = useWorkerReply<Cycle, SectionReply>(SECTION_WORKER, cycle.known ? undefined : cycle, {
    restMs: REST_MS,
    onPosted: posted => onWorkerRequest(posted.cacheKey, true),
    onOutcome(ended) {
      const { question } = ended
      if ('error' in ended) return onWorkerRequest(question.cacheKey, false)
      // A selection that failed brings the figures of parameters that are no part of its key.
      if (!question.selection || ended.reply.selected) sectionResultCache.set(question.cacheKey, ended.reply)
    },
  })

  const reportUnposted = useEffectEvent((ended: Cycle) => onWorkerRequest(ended.cacheKey, false))
  useEffect(() => {
    if (cycle.known) reportUnposted(cycle)
    else return () => reportUnposted(cycle)
  }, [cycle])

  if (cycle.known) return viewOf(cycle.known)
  if (outcome?.question !== cycle) return { busy: true }
  return viewOf('error' in outcome ? { issue: outcome.error } : outcome.reply)
}

function viewOf({ result, issue, selected }: SectionAnswer): SectionCalculation {
  return { busy: false, result, issue, selected }
}
