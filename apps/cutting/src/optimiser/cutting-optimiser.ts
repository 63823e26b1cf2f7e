/*
 * Runs cutting calculations for the page and reports on them through `post`. A calculate request
 * sends a quick plan, then lets `improvePlan` call back with candidates, progress and chances to
 * pause, and ends with a completed or an error reply. Pause and resume only change the shared
 * `active` run, which the search consults in `waitIfPaused`. They are ignored for any other id,
 * and so is a calculate request while a run is active.
 */
import { type CuttingResult, compareResults, packResult } from '@marlox/cutting-core'
import { improvePlan, quickPlan, type SearchHost } from '@marlox/cutting-core/optimiser'
import { failureText } from '../model/failure-text.ts'
import type { CuttingReply, CuttingRequest } from './cutting-messages.ts'

interface Run {
  requestId: string
  /** The result that the page has; only better ones are worth sending. */
  sent?: CuttingResult
  pausing: boolean
  pauseReported: boolean
  goOn?: () => void
}

/**
 * Marks a copy as stopped; the search goes on from its own result after a resume.
 */
function pausedResult(result: CuttingResult): CuttingResult {
  const { search } = result
  return {
    ...packResult(result),
    stopped: true,
    ...(search && { search: { ...search, termination: 'stopped' } }),
  }
}

/** Answers the page's requests, one run at a time: a quick plan first, then whatever is better. */
export function createCuttingOptimiser(
  post: (reply: CuttingReply) => void,
  host: SearchHost,
): (request: CuttingRequest) => Promise<void> {
  let active: Run | undefined

  async function calculate(run: Run, { requestId, input }: CuttingRequest & { type: 'calculate' }) {
    const quick = quickPlan(input, host.now)
    run.sent = quick
    post({ type: 'quick-result', requestId, result: quick })
    const result = await improvePlan(
      input,
      {
        budgetMs: Number.POSITIVE_INFINITY,
        onCandidate(candidate) {
          // `compareResults` is negative when its first argument is better, so an equal candidate
          // is dropped too.
          if (run.sent && compareResults(candidate, run.sent) >= 0) return
          run.sent = packResult(candidate)
          post({ type: 'candidate', requestId, result: run.sent })
        },
        onProgress: progress => post({ type: 'progress', requestId, progress }),
        async waitIfPaused(best) {
          if (!run.pausing) return
          if (!run.pauseReported) {
            run.pauseReported = true
            post({ type: 'paused', requestId, result: pausedResult(best) })
          }
          // The search stands still here until a resume calls `goOn`.
          await new Promise<void>(resolve => {
            run.goOn = resolve
          })
        },
      },
      host,
    )
    post({ type: 'completed', requestId, result: packResult(result) })
  }

  return async request => {
    const { requestId } = request
    if (request.type === 'pause') {
      if (active?.requestId === requestId) active.pausing = true
      return
    }
    if (request.type === 'resume') {
      if (active?.requestId !== requestId) return
      active.pausing = false
      // Lets the next pause of the same run be reported again.
      active.pauseReported = false
      active.goOn?.()
      return
    }
    if (active) return
    active = { requestId, pausing: false, pauseReported: false }
    try {
      await calculate(active, request)
    } catch (error) {
      post({ type: 'error', requestId, message: failureText(error, 'Не удалось выполнить расчёт.') })
    } finally {
      // Needed after a failure too, or every later calculation would be ignored.
      active = undefined
    }
  }
}
