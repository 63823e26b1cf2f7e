import { useEffect, useEffectEvent, useState } from 'react'
import { WorkerClient, type WorkerProtocol } from './worker-client.ts'

/** How a request ended, with the very question that was asked. */
type WorkerOutcome<Question, Reply> = { question: Question } & ({ reply: Reply } | { error: string })

interface WorkerReplyOptions<Question, Reply> {
  /** A question is sent once it has stood this long, so that a burst of edits is one request. */
  restMs: number
  onPosted?: (question: Question) => void
  /** Never called for a question that another has replaced. */
  onOutcome?: (outcome: WorkerOutcome<Question, Reply>) => void
}

/**
 * Asks a worker each new question (told apart by identity; none asks nothing) and gives the last outcome. That
 * belongs to an older question until the current one is answered.
 */
export function useWorkerReply<Question, Reply>(
  protocol: WorkerProtocol<Question, Reply>,
  question: Question | undefined,
  { restMs, onPosted, onOutcome }: WorkerReplyOptions<Question, Reply>,
): WorkerOutcome<Question, Reply> | undefined {
  const [client] = useState(() => new WorkerClient(protocol))
  const [outcome, setOutcome] = useState<WorkerOutcome<Question, Reply>>()
  const posted = useEffectEvent((asked: Question) => onPosted?.(asked))
  const ended = useEffectEvent((next: WorkerOutcome<Question, Reply>) => {
    onOutcome?.(next)
    setOutcome(next)
  })
  const practises = protocol.practice !== undefined

  useEffect(() => {
    if (question === undefined) return
    if (practises) client.prepare(question)
    let current = true
    const timer = setTimeout(() => {
      client
        .request(question, () => posted(question))
        .then(
          reply => current && ended({ question, reply }),
          (failure: Error) => current && ended({ question, error: failure.message }),
        )
    }, restMs)
    return () => {
      current = false
      clearTimeout(timer)
      client.cancel()
    }
  }, [client, question, restMs, practises])

  useEffect(() => () => client.close(), [client])

  return outcome
}
